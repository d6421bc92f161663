import type { Jour } from "@/core/data/documents/formes";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** Where somebody pressed, or the day that the screen shows. */
export interface PlaceAgenda {
  jour: Jour;
  heure?: string;
  ressourceId?: string;
}

/** Has the screen show the day on which an appointment ends up. */
export type Montrer = (jour: Jour) => void;

interface Ouvertures {
  rendezVous: { rdvId: string; montrer?: Montrer };
  /** Without an appointment: a new one. */
  saisie: { rdvId?: string; place: PlaceAgenda; montrer?: Montrer };
  /** Who serves a client whom nobody was booked for. */
  arrivee: { rdvId: string };
  /** Whoever won't come: what becomes of the deposit. */
  annulation: { rdvId: string; etape: "absent" | "annule" };
  /** With an amount, a deposit; without, the visit. */
  encaissement: { rdvId: string; acompte?: number };
  /** A client without an appointment, who waits. */
  inscription: object;
  priseEnCharge: { attenteId: string; ressourceId?: string };
}

export type FenetreAgenda = FenetreParmi<Ouvertures>;
export type SuiteAgenda = Suite<FenetreAgenda>;

export const FENETRES: TableFenetres<Ouvertures> = {
  rendezVous: () => import("./FenetreRendezVous").then((m) => m.FenetreRendezVous),
  saisie: () => import("./FenetreSaisieRendezVous").then((m) => m.FenetreSaisieRendezVous),
  arrivee: () => import("./FenetreArrivee").then((m) => m.FenetreArrivee),
  annulation: () => import("./FenetreAnnulerRendezVous").then((m) => m.FenetreAnnulerRendezVous),
  encaissement: () => import("./FenetreEncaisserRendezVous").then((m) => m.FenetreEncaisserRendezVous),
  inscription: () => import("./FenetreInscription").then((m) => m.FenetreInscription),
  priseEnCharge: () => import("./FenetrePriseEnCharge").then((m) => m.FenetrePriseEnCharge),
};
