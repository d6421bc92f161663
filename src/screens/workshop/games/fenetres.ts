import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

interface Ouvertures {
  /** On a free game. */
  debut: { jeuId: string };
  seance: { seanceId: string };
  changement: { seanceId: string };
  /** How a game that ends is paid. `instant`: when it was ended. */
  fin: { seanceId: string; instant: number };
  /** Ended by mistake, or offered. */
  offrir: { seanceId: string };
  /** The table that pays a game. */
  addition: { commandeId: string };
  /** Of time sold ahead, with its title, or of a whole bill. */
  encaissement: { commandeId: string; avance?: string };
}

export type FenetreJeux = FenetreParmi<Ouvertures>;
export type SuiteJeux = Suite<FenetreJeux>;

export const FICHES = ["seance"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  debut: () => import("./FenetreDebutJeu").then((m) => m.FenetreDebutJeu),
  seance: () => import("./FenetreSeance").then((m) => m.FenetreSeance),
  changement: () => import("./FenetreChangerJeu").then((m) => m.FenetreChangerJeu),
  fin: () => import("./FenetreFinSeance").then((m) => m.FenetreFinSeance),
  offrir: () => import("./FenetreOffrirSeance").then((m) => m.FenetreOffrirSeance),
  addition: () => import("./FenetreAdditionJeu").then((m) => m.FenetreAdditionJeu),
  encaissement: () => import("./FenetreEncaisserJeu").then((m) => m.FenetreEncaisserJeu),
};
