/** Calendar days as `YYYY-MM-DD` text and months as `YYYY-MM`: counted in UTC, so that no time zone bends them. */

import type { Jour, Mois } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { deuxChiffres } from "./nombres";

export const JOUR_MS = 86_400_000;

/** Days since 1970 of a day, and back. */
export const numeroJour = (jour: Jour): number => Date.parse(`${jour}T00:00:00Z`) / JOUR_MS;
export const jourNumero = (numero: number): Jour => jourIso(numero * JOUR_MS);

/** Start of the UTC day of an instant in ms. */
export const debutJourUtc = (instant: number): string =>
  new Date(Math.floor(instant / JOUR_MS) * JOUR_MS).toISOString();

export const jourIso = (instantMs: number): Jour => new Date(instantMs).toISOString().slice(0, 10) as Jour;

/** Noon in UTC stays on the same day in every zone of the system: what a day is formatted from. */
export const dateAMidi = (jour: Jour): Date => new Date(`${jour}T12:00:00Z`);

export const decalerJour = (jour: Jour, n = 1): Jour => jourNumero(numeroJour(jour) + n);
export const veille = (jour: Jour): Jour => decalerJour(jour, -1);

/** Whole days from the first day to the second; negative when the second is earlier. */
export const joursEcoules = (du: Jour, au: Jour): number => numeroJour(au) - numeroJour(du);

/** 0 for a Monday to 6 for a Sunday; day 0 was a Thursday. */
const rangSemaine = (numero: number): number => (((numero + 3) % 7) + 7) % 7;

export const lundiSemaine = (jour: Jour): Jour => {
  const numero = numeroJour(jour);
  return jourNumero(numero - rangSemaine(numero));
};

/** Every day from the first to the last, both included, at most 400. */
export function listeJours(du: Jour, au: Jour): Jour[] {
  const premier = numeroJour(du);
  const nombre = Math.min(numeroJour(au) - premier + 1, 400);
  return Array.from({ length: Math.max(nombre, 0) }, (_, i) => jourNumero(premier + i));
}

/** Days other than Sundays, both ends included. */
export function joursOuvres(du: Jour, au: Jour): number {
  const [premier, dernier] = [numeroJour(du), numeroJour(au)];
  if (dernier < premier) return 0;
  const dimanches = Math.floor((dernier + 4) / 7) - Math.floor((premier + 3) / 7);
  return dernier - premier + 1 - dimanches;
}

export const moisDe = (jourOuInstant: string): Mois => jourOuInstant.slice(0, 7) as Mois;

const rangMois = (mois: Mois | Jour): number => Number(mois.slice(0, 4)) * 12 + Number(mois.slice(5, 7)) - 1;

export function decalerMois(mois: Mois, n: number): Mois {
  const rang = rangMois(mois) + n;
  return `${String(Math.floor(rang / 12)).padStart(4, "0")}-${deuxChiffres((((rang % 12) + 12) % 12) + 1)}` as Mois;
}

/** First day of the next month. */
export const moisSuivant = (mois: Mois): Jour => `${decalerMois(mois, 1)}-01`;
export const finDeMois = (mois: Mois): Jour => veille(moisSuivant(mois));

/** The same day n months later, or the last day of a shorter month. */
export function plusMois(jour: Jour, n: number): Jour {
  const mois = decalerMois(moisDe(jour), n);
  const fin = finDeMois(mois);
  const voulu = `${mois}-${jour.slice(8, 10)}` as Jour;
  if (voulu > fin) return fin;
  return voulu;
}

/** Whole months from one day to the other; 0 when the second is earlier. */
export function moisEcoules(du: Jour, au: Jour): number {
  if (au < du) return 0;
  return rangMois(au) - rangMois(du) - (au.slice(8, 10) < du.slice(8, 10) ? 1 : 0);
}

/** Latest anniversary of a day on or before another; 29 February falls on the 28th of a common year. */
export function dernierAnniversaire(origine: Jour, jour: Jour): Jour {
  const annees = Math.floor(moisEcoules(origine, jour) / 12);
  return annees <= 0 ? origine : plusMois(origine, annees * 12);
}

/** Days `YYYY-MM-DD`, both included. */
export interface Periode {
  du: Jour;
  au: Jour;
}

const debutMois = (jour: Jour): Jour => `${moisDe(jour)}-01`;
export const moisEntier = (mois: Mois): Periode => ({ du: `${mois}-01`, au: finDeMois(mois) });
const trimestre = (jour: Jour): Jour =>
  `${annee(jour)}-${deuxChiffres(Math.floor((Number(jour.slice(5, 7)) - 1) / 3) * 3 + 1)}-01`;
const annee = (jour: Jour) => Number(jour.slice(0, 4));

/** Usual periods, from today's business day: those under way end today. */
const RACCOURCIS = {
  jour: { libelle: traduire("Aujourd’hui"), jours: (au: Jour) => ({ du: au, au }) },
  hier: { libelle: traduire("Hier"), jours: (jour: Jour) => ({ du: veille(jour), au: veille(jour) }) },
  "7": { libelle: traduire("7 jours"), jours: (au: Jour) => ({ du: decalerJour(au, -6), au }) },
  "30": { libelle: traduire("30 jours"), jours: (au: Jour) => ({ du: decalerJour(au, -29), au }) },
  semaine: { libelle: traduire("Cette semaine"), jours: (au: Jour) => ({ du: lundiSemaine(au), au }) },
  semaineDerniere: {
    libelle: traduire("Semaine dernière"),
    jours: (jour: Jour) => ({ du: decalerJour(lundiSemaine(jour), -7), au: veille(lundiSemaine(jour)) }),
  },
  mois: { libelle: traduire("Ce mois"), jours: (au: Jour) => ({ du: debutMois(au), au }) },
  moisDernier: {
    libelle: traduire("Mois dernier"),
    jours: (jour: Jour) => moisEntier(decalerMois(moisDe(jour), -1)),
  },
  trimestre: { libelle: traduire("Ce trimestre"), jours: (au: Jour) => ({ du: trimestre(au), au }) },
  annee: { libelle: traduire("Cette année"), jours: (au: Jour) => ({ du: `${annee(au)}-01-01`, au }) },
  anneeDerniere: {
    libelle: traduire("Année dernière"),
    jours: (jour: Jour) => ({ du: `${annee(jour) - 1}-01-01`, au: `${annee(jour) - 1}-12-31` }),
  },
} as const satisfies Record<string, { libelle: string; jours: (aujourdhui: Jour) => Periode }>;

export type RaccourciPeriode = keyof typeof RACCOURCIS;

/** What a screen keeps: a period under way moves on with the days. */
export interface PeriodeChoisie extends Periode {
  raccourci: RaccourciPeriode | "libre";
}

export const libelleRaccourci = (raccourci: RaccourciPeriode): string => RACCOURCIS[raccourci].libelle;

export const periodeRaccourci = (raccourci: RaccourciPeriode, aujourdhui: Jour): Periode =>
  RACCOURCIS[raccourci].jours(aujourdhui);

/** The days that a choice means today; free ones are put in order. */
export function joursChoisis({ raccourci, du, au }: PeriodeChoisie, aujourdhui: Jour): Periode {
  if (raccourci !== "libre") return periodeRaccourci(raccourci, aujourdhui);
  return du <= au ? { du, au } : { du: au, au: du };
}

/** What a period is compared with: the whole one before it, or as many days. */
export function periodePrecedente(raccourci: PeriodeChoisie["raccourci"], { du, au }: Periode): Periode {
  const fin = veille(du);
  switch (raccourci) {
    case "semaine":
      return { du: decalerJour(du, -7), au: fin };
    case "mois":
    case "moisDernier":
      return moisEntier(moisDe(fin));
    case "trimestre":
      return { du: `${decalerMois(moisDe(du), -3)}-01`, au: fin };
    case "annee":
    case "anneeDerniere":
      return { du: `${annee(fin)}-01-01`, au: fin };
    default:
      return { du: decalerJour(du, -listeJours(du, au).length), au: fin };
  }
}

/** Two digits of a year, up to ten years ahead; the others belong to the century before. */
const anneeEntiere = (annee: string, courante: number): number => {
  if (annee.length === 4) return Number(annee);
  const siecle = courante - (courante % 100);
  const proche = siecle + Number(annee);
  return proche > courante + 10 ? proche - 100 : proche;
};

/**
 * The day `YYYY-MM-DD` that a text means, written as people do: 1/8/27, 01.08.2027, 010827; without a year, of the
 * current one. Nothing when there is no such day.
 */
export function lireJour(texte: string, aujourdhui: Jour): Jour | undefined {
  const propre = texte.trim();
  const ecrit =
    /^(?<jour>\d{1,2})[\s/.-]+(?<mois>\d{1,2})(?:[\s/.-]+(?<annee>\d{4}|\d{2}))?[\s/.-]*$/.exec(propre) ??
    /^(?<jour>\d\d)(?<mois>\d\d)(?<annee>\d{4}|\d{2})?$/.exec(propre) ??
    /^(?<annee>\d{4})-(?<mois>\d{1,2})-(?<jour>\d{1,2})$/.exec(propre);
  const { jour, mois, annee = aujourdhui.slice(0, 4) } = ecrit?.groups ?? {};
  if (!jour || !mois) return;
  const lu = `${anneeEntiere(annee, Number(aujourdhui.slice(0, 4)))}-${deuxChiffres(Number(mois))}-${deuxChiffres(Number(jour))}`;
  const instant = Date.parse(`${lu}T00:00:00Z`);
  return Number.isNaN(instant) || new Date(instant).toISOString().slice(0, 10) !== lu
    ? undefined
    : (lu as Jour);
}

/** The day that the address of a screen names, unless it is still to come. */
export function jourAdresse(adresse: URLSearchParams, aujourdhui: Jour): Jour | undefined {
  const jour = lireJour(adresse.get("jour") ?? "", aujourdhui);
  return jour && jour <= aujourdhui ? jour : undefined;
}

/** A day as fields show it, the same in the four languages. */
export const texteJour = (jour: Jour | ""): string => jour.split("-").reverse().join("/");

/** The time `HH:MM` that a text means: 8, 8h30, 20:15, 2015. */
export function lireHeure(texte: string): string | undefined {
  const [, heures = "", minutes = "0"] =
    /^(\d{1,2})(?:\s*[h:.]?\s*(\d\d)|\s*[h:.])?$/i.exec(texte.trim()) ?? [];
  if (!heures || Number(heures) > 23 || Number(minutes) > 59) return;
  return `${deuxChiffres(Number(heures))}:${deuxChiffres(Number(minutes))}`;
}

/**
 * Puts the separators that a phone's numeric keypad doesn't have: after each pair of digits that ends at the caret, as
 * long as the text grows.
 */
export function completerSeparateurs(texte: string, avant: string, separateur: string): string {
  const paires = separateur === "/" ? /^(\d\d|\d\d\/\d\d)$/ : /^\d\d$/;
  return texte.length > avant.length && paires.test(texte) ? texte + separateur : texte;
}
