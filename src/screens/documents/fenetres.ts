import type { FenetreParmi, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  presentation: object;
}

export type FenetreDevis = FenetreParmi<Ouvertures>;

export const FENETRES: TableFenetres<Ouvertures> = {
  presentation: () =>
    import("@/dialogs/documents/FenetrePresentationDocuments").then((m) => m.FenetrePresentationDocuments),
};
