/*
 * Ties each window over the list of articles to what it is opened with and to the import that
 * loads it. A `FenetreMenu` value names one of these keys, and `FenetreOuverte` uses the table to
 * find its component.
 */
import type { Modele, Produit } from "@/core/data/documents/catalogue";
import type { FenetreParmi, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window over the list of articles is opened with. */
interface Ouvertures {
  /**
   * Partial, since a new article starts from an empty object or with just its category.
   */
  produit: { produit: Partial<Produit> };
  /** Without a model: a new one, in this category. */
  modele: { modele?: Modele; categorieId?: string };
  /**
   * The windows typed `object` need nothing but their name to open.
   */
  categories: object;
  prix: object;
  importer: object;
  etiquettes: object;
}

export type FenetreMenu = FenetreParmi<Ouvertures>;

export const FENETRES: TableFenetres<Ouvertures> = {
  produit: () => import("./products/FenetreSaisieProduit").then((m) => m.FenetreSaisieProduit),
  modele: () => import("./models/FenetreSaisieModele").then((m) => m.FenetreSaisieModele),
  categories: () => import("@/dialogs/categories/GestionCategories").then((m) => m.FenetreCategories),
  prix: () => import("./prices/FenetrePrixEnMasse").then((m) => m.FenetrePrixEnMasse),
  importer: () => import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImportArticles),
  etiquettes: () =>
    import("@/dialogs/articles/etiquettes/FenetreEtiquettesPrix").then((m) => m.FenetreEtiquettesPrix),
};
