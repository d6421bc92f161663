import { createStore } from "zustand/vanilla";
import { maintenantServeur } from "@/core/device/horloge";
import { garderBientot, garderCle, lireCle, lireJson } from "@/core/device/stockage";
import type { BonAImprimer } from "./imprimantes";

/** A preparation slip that a station waits for. */
export interface FicheGardee extends BonAImprimer {
  table: string;
  /** When it was sent, in ms. */
  le: number;
}

type Fiches = readonly FicheGardee[];

const CLE = "mavek_fiches_non_imprimees";
/** By then it was cooked, or the guests left. */
const PEREMPTION_MS = 2 * 3_600_000;

export const fichesAttendues = (fiches: Fiches, instant: number): Fiches =>
  fiches.filter(({ le }) => instant - le < PEREMPTION_MS);

/** What was on its way when the power went may not have been printed. */
function lire(): Fiches {
  const lu = lireJson(lireCle(CLE));
  const fiches: Fiches = Array.isArray(lu) ? lu.filter((fiche) => Array.isArray(fiche?.blocs)) : [];
  return fichesAttendues(fiches, maintenantServeur());
}

/** Hook: slips that no printer took. A kitchen that works from paper would never hear of them. */
export const fichesNonImprimees = createStore<Fiches>()(lire);
/** Their printer hasn't answered yet. */
let enRoute: Fiches = [];

const texte = (): string | null => {
  const fiches = [...fichesNonImprimees.getState(), ...enRoute];
  return fiches.length ? JSON.stringify(fiches) : null;
};

/** To call before they are sent to their printer. */
export function garderFiches(table: string, bons: readonly BonAImprimer[]): Fiches {
  const fiches = bons.map((bon) => ({ ...bon, table, le: maintenantServeur() }));
  enRoute = [...enRoute, ...fiches];
  void garderCle(CLE, texte());
  return fiches;
}

/** Printed, or in somebody's hands. */
export function oublierFiches(fiches: readonly BonAImprimer[]): void {
  const sans = (gardees: Fiches) => gardees.filter((gardee) => !fiches.includes(gardee));
  enRoute = sans(enRoute);
  fichesNonImprimees.setState(sans(fichesNonImprimees.getState()), true);
  garderBientot(CLE, texte());
}

/** Their printer didn't take them. */
export function signalerNonImprimees(fiches: readonly BonAImprimer[]): void {
  const manquees = enRoute.filter((gardee) => fiches.includes(gardee));
  enRoute = enRoute.filter((gardee) => !manquees.includes(gardee));
  fichesNonImprimees.setState([...fichesNonImprimees.getState(), ...manquees], true);
}
