/*
 * Fills the stock screen while it has no products, with a card that invites the first ones. What
 * somebody may do arrives as two flags, and each button hands `ouvrir` the description of a
 * window, so nothing is opened or stored here.
 */
import { ListPlus, PackagePlus, Plus, Upload } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { type ActionMenu, PremieresActions } from "@/ui/blocks/ActionsPage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { SuiteFenetre } from "./fenetres";

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  /** May create products. */
  gere: boolean;
  /** There are products to follow. */
  carte: boolean;
}

/**
 * Without `gere` the text names who can create products and `action` is `false`, which React draws
 * as nothing.
 */
export function StockVide({ gere, carte, ouvrir }: Proprietes) {
  const suivre = {
    libelle: traduire("Suivre des produits existants"),
    icone: ListPlus,
    agir: () => ouvrir({ genre: "suivre" }),
  };
  // `carte` slips the follow button between the other two: three buttons with it, two without, in
  // a fixed order.
  const actions: ActionMenu[] = [
    { libelle: traduire("Nouveau produit"), icone: Plus, agir: () => ouvrir({ genre: "produit" }) },
    ...(carte ? [suivre] : []),
    { libelle: traduire("Importer un fichier"), icone: Upload, agir: () => ouvrir({ genre: "importer" }) },
  ];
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
        action={gere && <PremieresActions actions={actions} />}
      />
    </CadreCarte>
  );
}
