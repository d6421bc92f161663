/*
 * Lists the windows the stock screen can open, what each is opened with, and how its component is
 * loaded. `Ouvertures` is the one list of names: both the type of an opening request and the table
 * of loaders are built from it, so a name and its data are declared in one place. A caller gives
 * the name as `genre` with that entry's fields beside it. The matching loader then imports the
 * module and picks the window's component out of it.
 */
import type { PartLot } from "@/core/data/documents/commun";
import type { Inventaire, MotifPerte, Mouvement, TransfertStock } from "@/core/data/documents/stock";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  fiche: { articleId: string };
  reception: { articleId?: string };
  /** With the reason, the quantity and the lot of what leaves, where they are known. */
  ajuster: {
    articleId?: string;
    /**
     * Independent of `articleId`: a caller may preset the kind of adjustment and leave the article
     * to be chosen, or the reverse.
     */
    mode?: "entree" | "sortie" | "comptage";
    motif?: MotifPerte;
    quantite?: number;
    duLot?: PartLot;
  };
  /** It begins with what a filter lets through: `toutes` or the key of a group. */
  inventaire: { categorie?: string };
  transfert: object;
  /**
   * Carries the whole document, as `mouvement` and `comptage` do, where `fiche` or `modifier`
   * carry an id.
   */
  receptionTransfert: { transfert: TransfertStock };
  /** Without a product or an article: a new one, in this category. */
  produit: { articleId?: string; produitId?: string; categorieId?: string };
  suivre: object;
  importer: object;
  nouvelArticle: object;
  nouvelEmballage: object;
  modifier: { articleId: string };
  /** Without a lot, the person names it. */
  rappelLot: { articleId?: string; lot?: string };
  acheteursLot: { articleId: string; lot: string };
  ouvrirBalle: object;
  cloturerBalle: { balleId: string };
  vides: object;
  serie: { numero: string };
  mouvement: { mouvement: Mouvement };
  comptage: { inventaire: Inventaire };
}

/**
 * A request reads like `{ genre: "ajuster", articleId }`.
 */
export type FenetreStock = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetreStock>;

/**
 * `as const` keeps the literal name `fiche` in the type instead of widening it to `string`.
 */
export const FICHES = ["fiche"] as const;

/**
 * Each value is a function, so nothing is imported until it is called. `import()` resolves to the
 * module's namespace, hence the `then` that takes one named export.
 */
export const FENETRES: TableFenetres<Ouvertures> = {
  importer: () => import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImportArticles),
  reception: () =>
    import("@/dialogs/purchasing/FenetreSaisieReception").then((m) => m.FenetreSaisieReception),
  ajuster: () => import("./operations/FenetreAjustement").then((m) => m.FenetreAjustement),
  inventaire: () => import("./operations/FenetreInventaire").then((m) => m.FenetreInventaire),
  transfert: () => import("./operations/FenetreTransfert").then((m) => m.FenetreTransfert),
  receptionTransfert: () =>
    import("./operations/FenetreReceptionTransfert").then((m) => m.FenetreReceptionTransfert),
  rappelLot: () => import("./tracking/FenetreRappelerLot").then((m) => m.FenetreRappelerLot),
  acheteursLot: () => import("./tracking/FenetreAcheteursLot").then((m) => m.FenetreAcheteursLot),
  ouvrirBalle: () => import("./tracking/FenetreOuvrirBalle").then((m) => m.FenetreOuvrirBalle),
  cloturerBalle: () => import("./tracking/FenetreCloturerBalle").then((m) => m.FenetreCloturerBalle),
  serie: () => import("./tracking/FenetreSerie").then((m) => m.FenetreSerie),
  vides: () => import("./tracking/FenetreRendreVides").then((m) => m.FenetreRendreVides),
  fiche: () => import("./article/FenetreArticle").then((m) => m.FenetreArticle),
  // Shares its module with `nouvelArticle`, `nouvelEmballage` and `modifier`: once one of them has
  // loaded, the others need no further download.
  produit: () => import("./product/FenetresArticles").then((m) => m.FenetreProduitStock),
  suivre: () => import("./product/FenetreSuivreProduits").then((m) => m.FenetreSuivreProduits),
  nouvelArticle: () => import("./product/FenetresArticles").then((m) => m.FenetreNouvelArticle),
  nouvelEmballage: () => import("./product/FenetresArticles").then((m) => m.FenetreNouvelEmballage),
  modifier: () => import("./product/FenetresArticles").then((m) => m.FenetreModifierArticle),
  mouvement: () => import("./log/FenetresJournal").then((m) => m.FenetreMouvement),
  comptage: () => import("./log/FenetresJournal").then((m) => m.FenetreComptage),
};
