import { Percent, Printer, Shirt, Tags, Upload } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { Bouton } from "@/ui/blocks/Bouton";
import { Defileur } from "@/ui/blocks/Defileur";
import type { OuvertureMenu } from "./FenetreMenu";

interface ProprietesOutils {
  /** Where new articles go; empty for none. */
  categorieId: string;
  onOuvrir: (fenetre: OuvertureMenu) => void;
}

/** What changes more than one article: a line of buttons, which scrolls where it is narrow. */
export function OutilsMenu({ categorieId, onOuvrir }: ProprietesOutils) {
  const { produits } = useListes("produits");
  const { modules } = useReglagesCourants();
  const sansProduit = !produits.length;
  return (
    <Defileur className="basis-full" classeBande="gap-2 *:shrink-0">
      <Bouton icone={Tags} onClick={() => onOuvrir({ genre: "categories" })}>
        {traduire("Catégories")}
      </Bouton>
      <Bouton icone={Percent} disabled={sansProduit} onClick={() => onOuvrir({ genre: "prix" })}>
        {traduire("Modifier les prix")}
      </Bouton>
      <Bouton icone={Upload} onClick={() => onOuvrir({ genre: "import" })}>
        {traduire("Importer")}
      </Bouton>
      {modules.includes("epicerie") && (
        <>
          <Bouton icone={Printer} disabled={sansProduit} onClick={() => onOuvrir({ genre: "etiquettes" })}>
            {traduire("Étiquettes de prix")}
          </Bouton>
          <Bouton icone={Shirt} onClick={() => onOuvrir({ genre: "modele", categorieId })}>
            {traduire("Tailles et couleurs")}
          </Bouton>
        </>
      )}
    </Defileur>
  );
}
