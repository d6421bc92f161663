/*
 * Declares the windows of the customers screen, what each is opened with and how its code is
 * loaded. The types are derived from one table of openings, so ouvrir calls and the loaders are
 * checked against the same names.
 */
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  fiche: { clientId: string };
  /** Without a client: a new one. */
  formulaire: { clientId?: string };
  importer: object;
  campagne: object;
}

export type FenetreClients = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetreClients>;

export const FICHES = ["fiche"] as const;

/**
 * The imports are dynamic, so the code of a window is fetched when its loader is called. The then
 * step picks the named component out of the module.
 */
export const FENETRES: TableFenetres<Ouvertures> = {
  fiche: () => import("./card/FenetreClient").then((m) => m.FenetreClient),
  formulaire: () => import("./form/FenetreSaisieClient").then((m) => m.FenetreSaisieClient),
  importer: () => import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImportClients),
  campagne: () => import("./campaign/FenetreSaisieCampagne").then((m) => m.FenetreSaisieCampagne),
};
