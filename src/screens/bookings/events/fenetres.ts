/*
 * Ties each kind of event window to the data it needs and to the code that draws it, so that
 * opening one with the wrong data is a type error.
 */
import type { Jour } from "@/core/data/documents/formes";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";
import type { Versement } from "../FenetreVersement";

interface Ouvertures {
  evenement: { evenementId: string };
  /** Without an event: a new one, on a day if one was pressed. */
  saisie: { evenementId?: string; jour?: Jour };
  versement: Versement;
  caution: { evenementId: string };
  etatLieux: { evenementId: string };
  annulation: { evenementId: string };
}

export type FenetreEvenements = FenetreParmi<Ouvertures>;
export type SuiteEvenements = Suite<FenetreEvenements>;

export const FICHES = ["evenement"] as const;

/**
 * Each entry is a function around a dynamic import, so a window's code is loaded when its entry is
 * called. The type demands one entry for each kind declared above.
 */
export const FENETRES: TableFenetres<Ouvertures> = {
  evenement: () => import("./FenetreEvenement").then((m) => m.FenetreEvenement),
  saisie: () => import("./FenetreSaisieEvenement").then((m) => m.FenetreSaisieEvenement),
  versement: () => import("../FenetreVersement").then((m) => m.FenetreVersement),
  caution: () => import("./FenetresCaution").then((m) => m.FenetreEncaisserCaution),
  etatLieux: () => import("./FenetresCaution").then((m) => m.FenetreEtatLieux),
  annulation: () => import("./FenetreAnnulerEvenement").then((m) => m.FenetreAnnulerEvenement),
};
