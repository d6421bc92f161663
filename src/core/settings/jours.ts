/** Calendar days as `YYYY-MM-DD` text and months as `YYYY-MM`: counted in UTC, so that no time zone bends them. */

export const JOUR_MS = 86_400_000;

/** Days since 1970 of a day, and back. */
export const numeroJour = (jour: string): number => Date.parse(`${jour}T00:00:00Z`) / JOUR_MS;
export const jourNumero = (numero: number): string => jourIso(numero * JOUR_MS);

/** Start of the UTC day of an instant in ms. */
export const debutJourUtc = (instant: number): string =>
  new Date(Math.floor(instant / JOUR_MS) * JOUR_MS).toISOString();

export const jourIso = (instantMs: number): string => new Date(instantMs).toISOString().slice(0, 10);

/** Noon in UTC stays on the same day in every zone of the system: what a day is formatted from. */
export const dateAMidi = (jour: string): Date => new Date(`${jour}T12:00:00Z`);

export const decalerJour = (jour: string, n = 1): string => jourNumero(numeroJour(jour) + n);
export const veille = (jour: string): string => decalerJour(jour, -1);

/** Whole days from the first day to the second; negative when the second is earlier. */
export const joursEcoules = (du: string, au: string): number => numeroJour(au) - numeroJour(du);

/** 0 for a Monday to 6 for a Sunday; day 0 was a Thursday. */
const rangSemaine = (numero: number): number => (((numero + 3) % 7) + 7) % 7;

export const lundiSemaine = (jour: string): string => {
  const numero = numeroJour(jour);
  return jourNumero(numero - rangSemaine(numero));
};

/** Every day from the first to the last, both included, at most 400. */
export function listeJours(du: string, au: string): string[] {
  const premier = numeroJour(du);
  const nombre = Math.min(numeroJour(au) - premier + 1, 400);
  return Array.from({ length: Math.max(nombre, 0) }, (_, i) => jourNumero(premier + i));
}

/** Days other than Sundays, both ends included. */
export function joursOuvres(du: string, au: string): number {
  const [premier, dernier] = [numeroJour(du), numeroJour(au)];
  if (dernier < premier) return 0;
  const dimanches = Math.floor((dernier + 4) / 7) - Math.floor((premier + 3) / 7);
  return dernier - premier + 1 - dimanches;
}

export const moisDe = (jourOuInstant: string): string => jourOuInstant.slice(0, 7);

const rangMois = (mois: string): number => Number(mois.slice(0, 4)) * 12 + Number(mois.slice(5, 7)) - 1;

export function decalerMois(mois: string, n: number): string {
  const rang = rangMois(mois) + n;
  return `${String(Math.floor(rang / 12)).padStart(4, "0")}-${String((((rang % 12) + 12) % 12) + 1).padStart(2, "0")}`;
}

/** First day of the next month. */
export const moisSuivant = (mois: string): string => `${decalerMois(mois, 1)}-01`;
export const finDeMois = (mois: string): string => veille(moisSuivant(mois));
export const joursDuMois = (mois: string): string[] => listeJours(`${mois}-01`, finDeMois(mois));

/** The same day n months later, or the last day of a shorter month. */
export function plusMois(jour: string, n: number): string {
  const mois = decalerMois(moisDe(jour), n);
  const fin = finDeMois(mois);
  const voulu = `${mois}-${jour.slice(8, 10)}`;
  return voulu < fin ? voulu : fin;
}

/** Whole months from one day to the other; 0 when the second is earlier. */
export function moisEcoules(du: string, au: string): number {
  if (au < du) return 0;
  return rangMois(au) - rangMois(du) - (au.slice(8, 10) < du.slice(8, 10) ? 1 : 0);
}

/** Latest anniversary of a day on or before another; 29 February falls on the 28th of a common year. */
export function dernierAnniversaire(origine: string, jour: string): string {
  const annees = Math.floor(moisEcoules(origine, jour) / 12);
  return annees <= 0 ? origine : plusMois(origine, annees * 12);
}
