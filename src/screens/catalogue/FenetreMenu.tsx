/*
 * Picks the window to show over the list of articles from the `genre` of the opening it receives,
 * and hands `onFermer` to whichever it shows. The editors, categories and bulk prices are imported
 * with this module, while import and labels are fetched when first shown, through `EcranDiffere`.
 */
import type { Modele, Produit } from "@/core/data/documents/catalogue";
import { PanneauCategories } from "@/dialogs/categories/GestionCategories";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { EditeurModele } from "./models/EditeurModele";
import { FenetrePrixEnMasse } from "./prices/FenetrePrixEnMasse";
import { EditeurProduit } from "./products/EditeurProduit";

/**
 * Both loaders stand outside the component, so `EcranDiffere` gets the same function at each
 * render.
 */
const chargerImport = () => import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImport);

const chargerEtiquettes = () =>
  import("@/dialogs/articles/etiquettes/EtiquettesPrix").then((m) => m.EtiquettesPrix);

/** A window over the list of articles, and what it opens with. */
export type OuvertureMenu =
  | { genre: "produit"; produit: Partial<Produit> }
  | { genre: "modele"; modele?: Modele; categorieId?: string }
  | { genre: "categories" | "prix" | "import" | "etiquettes" };

interface Proprietes {
  fenetre: OuvertureMenu;
  onFermer: () => void;
}

export function FenetreMenu({ fenetre, onFermer }: Proprietes) {
  // The switch narrows the type, which gives each case its own fields. A new `genre` needs a case
  // here, or nothing is returned for it.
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
