import { createStore } from "zustand/vanilla";
import { maintenantServeur } from "@/core/device/horloge";
import { garderBientot, garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";
import type { BonAImprimer } from "./imprimantes";

/** A slip that a station waits for. */
export interface BonGarde extends BonAImprimer {
  table: string;
  /** When it was sent, in ms. */
  le: number;
}

type Gardes = readonly BonGarde[];

const CLE = CLES_TRAVAIL.bons;
/** By then it was cooked, or the guests left. */
const PEREMPTION_MS = 2 * 3_600_000;

export const bonsAttendus = (bons: Gardes, instant: number): Gardes =>
  bons.filter(({ le }) => instant - le < PEREMPTION_MS);

/** What was on its way when the power went may not have been printed. */
function lire(): Gardes {
  const lu = lireJson(lireCle(CLE));
  const bons: Gardes = Array.isArray(lu) ? lu.filter((bon) => Array.isArray(bon?.contenu?.lignes)) : [];
  return bonsAttendus(bons, maintenantServeur());
}

/** Hook: slips that no printer took. A kitchen that works from paper would never hear of them. */
export const bonsNonImprimes = createStore<Gardes>()(lire);
/** Their printer hasn't answered yet. */
let enRoute: Gardes = [];

const texte = (): string | null => {
  const bons = [...bonsNonImprimes.getState(), ...enRoute];
  return bons.length ? JSON.stringify(bons) : null;
};

/** To call before they are sent to their printer. */
export function garderBons(table: string, bons: readonly BonAImprimer[]): Gardes {
  const gardes = bons.map((bon) => ({ ...bon, table, le: maintenantServeur() }));
  enRoute = [...enRoute, ...gardes];
  void garderCle(CLE, texte());
  return gardes;
}

/** Printed, or in somebody's hands. */
export function oublierBons(bons: readonly BonAImprimer[]): void {
  if (!enRoute.length && !bonsNonImprimes.getState().length) return;
  const sans = (gardes: Gardes) => gardes.filter((garde) => !bons.includes(garde));
  enRoute = sans(enRoute);
  bonsNonImprimes.setState(sans(bonsNonImprimes.getState()), true);
  garderBientot(CLE, texte());
}

/** Takes those that a station still waits for off the bell, without what was served or cancelled since. */
export function reprendreBons(seFait: (ligneId: string) => boolean): Gardes {
  const repris = bonsAttendus(bonsNonImprimes.getState(), maintenantServeur()).flatMap((bon): Gardes => {
    const lignes = bon.contenu.lignes.filter(({ _id }) => !_id || seFait(_id));
    return lignes.length ? [{ ...bon, contenu: { ...bon.contenu, lignes, reimpression: true } }] : [];
  });
  bonsNonImprimes.setState([], true);
  enRoute = [...enRoute, ...repris];
  void garderCle(CLE, texte());
  return repris;
}

/** Whether the bell offers them. */
export const attendus = (bons: readonly BonAImprimer[]): Gardes =>
  bonsNonImprimes.getState().filter((garde) => bons.includes(garde));

/** Their printer didn't take them. */
export function signalerNonImprimes(bons: readonly BonAImprimer[]): void {
  const manques = enRoute.filter((garde) => bons.includes(garde));
  enRoute = enRoute.filter((garde) => !manques.includes(garde));
  bonsNonImprimes.setState([...bonsNonImprimes.getState(), ...manques], true);
}

/** Their printer was off, with all that drives it: whoever is there may ask for them. */
export const proposerBons = (table: string, bons: readonly BonAImprimer[]): void =>
  signalerNonImprimes(garderBons(table, bons));
