import { Percent, Printer, Shirt, Tags, Upload } from "lucide-react";
import type { Modele, Produit } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { PanneauCategories } from "@/dialogs/categories/GestionCategories";
import { Bouton } from "@/ui/blocks/Bouton";
import { Defileur } from "@/ui/blocks/Defileur";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { EditeurModele } from "./models/EditeurModele";
import { FenetrePrixEnMasse } from "./prices/FenetrePrixEnMasse";
import { EditeurProduit } from "./products/EditeurProduit";

const chargerImport = () => import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImport);

const chargerEtiquettes = () =>
  import("@/dialogs/articles/etiquettes/EtiquettesPrix").then((m) => m.EtiquettesPrix);

/** A window over the list of articles. */
export type FenetreMenu =
  | { genre: "produit"; produit: Partial<Produit> }
  | { genre: "modele"; modele?: Modele; categorieId?: string }
  | { genre: "categories" | "prix" | "import" | "etiquettes" };

interface Proprietes {
  fenetre: FenetreMenu;
  onFermer: () => void;
}

export function FenetreOuverte({ fenetre, onFermer }: Proprietes) {
  switch (fenetre.genre) {
    case "produit":
      return <EditeurProduit produit={fenetre.produit} onFermer={onFermer} />;
    case "modele":
      return <EditeurModele modele={fenetre.modele} categorieId={fenetre.categorieId} onFermer={onFermer} />;
    case "categories":
      return <PanneauCategories onFermer={onFermer} />;
    case "prix":
      return <FenetrePrixEnMasse onFermer={onFermer} />;
    case "import":
      return <EcranDiffere charger={chargerImport} avec={{ genre: "articles", onFermer }} />;
    case "etiquettes":
      return <EcranDiffere charger={chargerEtiquettes} avec={{ onFermer }} />;
  }
}

interface ProprietesOutils {
  /** Where new articles go; empty for none. */
  categorieId: string;
  onOuvrir: (fenetre: FenetreMenu) => void;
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
