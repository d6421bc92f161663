import type { Inventaire, Mouvement, TransfertStock } from "@/core/data/documents/stock";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  fiche: { articleId: string };
  reception: { articleId?: string };
  ajuster: { articleId?: string; mode?: "entree" | "sortie" | "comptage" };
  /** It begins with what a filter lets through: `toutes` or the key of a group. */
  inventaire: { categorie?: string };
  transfert: object;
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

export type FenetreStock = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetreStock>;

export const FICHES = ["fiche"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  importer: () => import("@/dialogs/import/FenetreImport").then((m) => m.ImporterArticles),
  reception: () => import("@/dialogs/purchasing/ReceptionMarchandise").then((m) => m.ReceptionMarchandise),
  ajuster: () => import("./operations/AjustementStock").then((m) => m.AjustementStock),
  inventaire: () => import("./operations/SaisieInventaire").then((m) => m.SaisieInventaire),
  transfert: () => import("./operations/FenetreTransfert").then((m) => m.FenetreTransfert),
  receptionTransfert: () => import("./operations/ReceptionTransfert").then((m) => m.ReceptionTransfert),
  rappelLot: () => import("./tracking/RappelerLot").then((m) => m.RappelerLot),
  acheteursLot: () => import("./tracking/AcheteursLot").then((m) => m.AcheteursLot),
  ouvrirBalle: () => import("./tracking/OuvrirBalle").then((m) => m.OuvrirBalle),
  cloturerBalle: () => import("./tracking/CloturerBalle").then((m) => m.CloturerBalle),
  serie: () => import("./tracking/PanneauSerie").then((m) => m.PanneauSerie),
  vides: () => import("./tracking/RendreVides").then((m) => m.RendreVides),
  fiche: () => import("./article/FicheArticleStock").then((m) => m.FicheArticleStock),
  produit: () => import("./product/FenetresArticles").then((m) => m.ProduitStock),
  suivre: () => import("./product/SuivreProduitsMenu").then((m) => m.SuivreProduitsMenu),
  nouvelArticle: () => import("./product/FenetresArticles").then((m) => m.NouvelArticle),
  nouvelEmballage: () => import("./product/FenetresArticles").then((m) => m.NouvelEmballage),
  modifier: () => import("./product/FenetresArticles").then((m) => m.ModifierArticle),
  mouvement: () => import("./log/PanneauxJournal").then((m) => m.PanneauMouvement),
  comptage: () => import("./log/PanneauxJournal").then((m) => m.PanneauComptage),
};
