import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  devis: { devisId: string };
  /** The quote to change, or one to begin another with; without any, a new one. */
  saisie: { devisId?: string; modeleId?: string };
  presentation: object;
}

export type FenetreDevis = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetreDevis>;

export const FICHES = ["devis"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  devis: () => import("./FicheDevis").then((m) => m.FicheDevis),
  saisie: () => import("./EditeurDevis").then((m) => m.EditeurDevis),
  presentation: () =>
    import("@/dialogs/documents/FenetrePresentationDocuments").then((m) => m.FenetrePresentationDocuments),
};
