import { ListPlus, PackagePlus, Plus, Upload } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { Icone } from "@/ui/theme/classes";
import type { FenetreStock, SuiteFenetre } from "./fenetres";

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  /** May create products. */
  gere: boolean;
  /** There are products to follow. */
  carte: boolean;
}

export function StockVide({ gere, carte, ouvrir }: Proprietes) {
  const actions: { libelle: string; icone: Icone; ouvre: FenetreStock; si?: boolean }[] = [
    { libelle: traduire("Nouveau produit"), icone: Plus, ouvre: { genre: "produit" } },
    {
      libelle: traduire("Suivre des produits existants"),
      icone: ListPlus,
      ouvre: { genre: "suivre" },
      si: carte,
    },
    { libelle: traduire("Importer un fichier"), icone: Upload, ouvre: { genre: "importer" } },
  ];
  const permises = actions.filter(({ si = true }) => gere && si);
  return (
    <CadreCarte>
      <EtatVide
        icone={PackagePlus}
        titre={traduire("Créez vos produits et suivez leur stock")}
        description={
          gere
            ? traduire(
                "Pour chaque produit : prix d’achat, prix de vente et stock de départ. La caisse le vend aussitôt, chaque vente retire du stock, la marge se calcule toute seule et les ruptures sont signalées.",
              )
            : traduire("Le propriétaire ou un gérant crée les produits et leur stock depuis cette page.")
        }
        action={
          permises.length > 0 && (
            <div className="flex flex-wrap justify-center gap-2">
              {permises.map(({ libelle, icone, ouvre }, rang) => (
                <Bouton
                  key={libelle}
                  icone={icone}
                  variante={rang ? "secondaire" : "principal"}
                  onClick={() => ouvrir(ouvre)}
                >
                  {libelle}
                </Bouton>
              ))}
            </div>
          )
        }
      />
    </CadreCarte>
  );
}
