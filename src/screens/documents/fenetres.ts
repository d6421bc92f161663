import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  devis: { devisId: string };
  /** The quote to change, or one to begin another with; without any, a new one. */
  saisie: { devisId?: string; modeleId?: string };
  presentation: object;
}

export type FenetreDocuments = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetreDocuments>;

export const FICHES = ["devis"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  devis: () => import("./FenetreDevis").then((m) => m.FenetreDevis),
  saisie: () => import("./FenetreSaisieDevis").then((m) => m.FenetreSaisieDevis),
  presentation: () =>
    import("@/dialogs/documents/FenetrePresentationDocuments").then((m) => m.FenetrePresentationDocuments),
};
