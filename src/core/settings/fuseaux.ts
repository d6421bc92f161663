/** Instants and days in a given time zone. */

import type { Jour, Mois } from "@/core/data/documents/formes";
import { localeCourante, traduirePluriel } from "@/core/i18n/traduire";
import { dateAMidi, JOUR_MS, jourNumero, numeroJour } from "./jours";
import { espacesSimples } from "./montants";
import { deuxChiffres } from "./nombres";
import type { Reglages } from "./reglagesEtablissement";
import { valeurLe } from "./valeursDatees";

/** ISO 8601 text, milliseconds or a date value. */
export type Instant = string | number | Date;

export const enMs = (instant: Instant): number =>
  typeof instant === "number"
    ? instant
    : typeof instant === "string"
      ? Date.parse(instant)
      : instant.getTime();

const lecteursFuseau = new Map<string, Intl.DateTimeFormat>();

/** Offset of a zone at an instant, read from the platform's own calendar. */
function lireDecalage(fuseau: string, ms: number): number {
  let lecteur = lecteursFuseau.get(fuseau);
  if (!lecteur) {
    lecteur = new Intl.DateTimeFormat("en-US", {
      timeZone: fuseau,
      hourCycle: "h23",
      year: "numeric",
      month: "numeric",
      day: "numeric",
      hour: "numeric",
      minute: "numeric",
      second: "numeric",
    });
    lecteursFuseau.set(fuseau, lecteur);
  }
  const lu: Record<string, number> = {};
  for (const { type, value } of lecteur.formatToParts(ms)) lu[type] = Number(value);
  const { year = 0, month = 1, day, hour, minute, second } = lu;
  return Date.UTC(year, month - 1, day, hour, minute, second) - Math.floor(ms / 1000) * 1000;
}

/** Offsets of each zone at the start of each UTC day. */
const debutsJours = new Map<string, Map<number, number>>();

function decalageDebutJour(fuseau: string, jours: Map<number, number>, numero: number): number {
  let decalage = jours.get(numero);
  if (decalage === undefined) {
    decalage = lireDecalage(fuseau, numero * JOUR_MS);
    jours.set(numero, decalage);
  }
  return decalage;
}

/** Milliseconds that a zone is ahead of UTC at an instant. The platform is asked only on days when the clocks change. */
export function decalageFuseau(fuseau: string, instant: Instant): number {
  const ms = enMs(instant);
  let jours = debutsJours.get(fuseau);
  if (!jours) {
    jours = new Map();
    debutsJours.set(fuseau, jours);
  }
  const numero = Math.floor(ms / JOUR_MS);
  const debut = decalageDebutJour(fuseau, jours, numero);
  return debut === decalageDebutJour(fuseau, jours, numero + 1) ? debut : lireDecalage(fuseau, ms);
}

/** An instant moved so that its UTC fields read as the zone's clock. */
const horlogeLocale = (instant: Instant, fuseau: string): number => {
  const ms = enMs(instant);
  return ms + decalageFuseau(fuseau, ms);
};

export const jourDansFuseau = (instant: Instant, fuseau: string): Jour =>
  jourNumero(Math.floor(horlogeLocale(instant, fuseau) / JOUR_MS));

/** Day, and minutes since midnight, that a zone's clock shows. */
export function dateFuseau(instant: Instant, fuseau: string): { jour: Jour; minutes: number } {
  const local = horlogeLocale(instant, fuseau);
  const numero = Math.floor(local / JOUR_MS);
  return { jour: jourNumero(numero), minutes: Math.floor((local - numero * JOUR_MS) / 60_000) };
}

/** Minutes of the day as `HH:MM`. */
export const heureMinutes = (minutes: number): string =>
  `${deuxChiffres(Math.floor(minutes / 60))}:${deuxChiffres(minutes % 60)}`;

export function jourHeureFuseau(instant: Instant, fuseau: string): { jour: Jour; heure: string } {
  const { jour, minutes } = dateFuseau(instant, fuseau);
  return { jour, heure: heureMinutes(minutes) };
}

/** `jour` is the weekday, 0 for a Sunday. */
export function momentFuseau(
  instant: Instant,
  fuseau: string,
): { jour: number; minutes: number; date: Jour } {
  const { jour: date, minutes } = dateFuseau(instant, fuseau);
  return { jour: dateAMidi(date).getUTCDay(), minutes, date };
}

/** The instant at which a zone's clock shows a day and a time `HH:MM`; "24:30" is half an hour into the next day. */
export function heureLocaleVersIso(jour: Jour, heure: string, fuseau: string): string {
  const voulu = Date.parse(jour) + horaireEnMinutes(heure) * MINUTE_MS;
  const approche = voulu - decalageFuseau(fuseau, voulu);
  return new Date(voulu - decalageFuseau(fuseau, approche)).toISOString();
}

const formateurs = new Map<string, Intl.DateTimeFormat>();
/** The one day of which French says the rank. */
const PREMIER_DU_MOIS = /\b1 (?=\p{L})/u;

export function formaterDansFuseau(
  instant: Instant,
  timeZone: string,
  options: Intl.DateTimeFormatOptions = {},
): string {
  const locale = localeCourante();
  const cle = `${locale} ${timeZone} ${JSON.stringify(options)}`;
  let formateur = formateurs.get(cle);
  if (!formateur) {
    formateur = new Intl.DateTimeFormat(locale, { hourCycle: "h23", ...options, timeZone });
    formateurs.set(cle, formateur);
  }
  const texte = espacesSimples(formateur.format(enMs(instant)));
  return locale === "fr-FR" ? texte.replace(PREMIER_DU_MOIS, "1er ") : texte;
}

/** `HH:MM`, the same in the four languages. */
export const heureDansFuseau = (instant: Instant, fuseau: string): string =>
  heureMinutes(dateFuseau(instant, fuseau).minutes);

/** A calendar day is the same in every zone. */
export const formaterJour = (jour: Jour, options: Intl.DateTimeFormatOptions): string =>
  formaterDansFuseau(dateAMidi(jour), "UTC", options);

export const dateLongue = (jour: Jour): string =>
  formaterJour(jour, { day: "numeric", month: "long", year: "numeric" });

export const dateLongueCloture = (jour: Jour): string =>
  formaterJour(jour, { weekday: "long", day: "numeric", month: "long", year: "numeric" });

export const dateCourteCloture = (jour: Jour): string =>
  formaterJour(jour, { weekday: "short", day: "numeric", month: "short" });

/** Of a month `YYYY-MM`. */
export const nomMois = (mois: Mois): string => formaterJour(`${mois}-15`, { month: "long", year: "numeric" });

export const dateCourte = (jour: Jour): string => formaterJour(jour, { day: "numeric", month: "short" });

/** The same for a day that may be years away. */
export const dateCourteAnnee = (jour: Jour): string =>
  formaterJour(jour, { day: "numeric", month: "short", year: "numeric" });

const MINUTE_MS = 60_000;

/** With fractions, never negative. */
export const minutesEntre = (du: Instant, au: Instant): number =>
  Math.max(0, (enMs(au) - enMs(du)) / MINUTE_MS);

export const minutesDepuis = (instant: Instant, maintenant: Instant): number =>
  Math.floor(minutesEntre(instant, maintenant));

/** Hours × 60 + minutes of an `HH:MM` known to be valid. */
const horaireEnMinutes = (horaire: string): number =>
  Number(horaire.slice(0, 2)) * 60 + Number(horaire.slice(3, 5));

/** The same for a typed time; null when it is none. */
export const minutesHoraire = (horaire: string | undefined): number | null =>
  horaire && /^([01]\d|2[0-3]):[0-5]\d$/.test(horaire) ? horaireEnMinutes(horaire) : null;

export const ajouterMinutes = (instant: Instant, minutes: number): string =>
  new Date(enMs(instant) + minutes * MINUTE_MS).toISOString();

/** "45 min", "2 h 05". */
export const formatDuree = (minutes: number): string =>
  minutes < 60 ? `${minutes} min` : `${Math.floor(minutes / 60)} h ${deuxChiffres(minutes % 60)}`;

/** The same, whole hours without their minutes: "2 h". */
export const libelleDuree = (minutes: number): string =>
  minutes >= 60 && minutes % 60 === 0 ? `${minutes / 60} h` : formatDuree(minutes);

/** A duration in its largest telling unit, sign ignored. */
export function dureeLisible(ms: number): string {
  const minutes = Math.round(Math.abs(ms) / MINUTE_MS);
  if (minutes < 120) return traduirePluriel(minutes, "{n} minute", "{n} minutes");
  const heures = Math.round(minutes / 60);
  if (heures < 48) return traduirePluriel(heures, "{n} heure", "{n} heures");
  return traduirePluriel(Math.round(heures / 24), "{n} jour", "{n} jours");
}

const HEURE_MS = 3_600_000;

/** What tells the business days of an establishment. */
export type Journees = Pick<Reglages, "finJournee" | "anciennesFins" | "fuseau">;

/**
 * The instant at which a business day begins, by its number: where the one before it ended. So nobody moves the nights of
 * days that are over by changing the hour.
 */
export function debutJournee(numero: number, { finJournee, anciennesFins, fuseau }: Journees): number {
  const fin = anciennesFins
    ? valeurLe({ finJournee, avant: anciennesFins }, jourNumero(numero - 1)).finJournee
    : finJournee;
  const commeUtc = numero * JOUR_MS + fin * HEURE_MS;
  return commeUtc - decalageFuseau(fuseau, commeUtc);
}

export const debutJourneeIso = (jour: Jour, journees: Journees): string =>
  new Date(debutJournee(numeroJour(jour), journees)).toISOString();

/** Number of the business day that holds an instant. */
export function numeroJournee(instant: Instant, journees: Journees): number {
  const ms = enMs(instant);
  const numero = Math.floor((ms + decalageFuseau(journees.fuseau, ms)) / JOUR_MS);
  return ms < debutJournee(numero, journees) ? numero - 1 : numero;
}

/**
 * Gives the business day of instants, for whole lists: neighbours in time, which are mostly of the same day, are only
 * compared with its ends.
 */
export function creerJourDe(journees: Journees): (instant: string) => Jour {
  const debutIso = (numero: number) => new Date(debutJournee(numero, journees)).toISOString();
  let jour: Jour = "1970-01-01";
  let [debut, fin] = ["", ""];
  return (instant) => {
    if (instant < debut || instant >= fin) {
      const numero = numeroJournee(instant, journees);
      [jour, debut, fin] = [jourNumero(numero), debutIso(numero), debutIso(numero + 1)];
    }
    return jour;
  };
}

/** The later of two ISO instants; the second when the first is missing. */
export const plusTardif = (a: string | undefined, b: string): string => (a && a > b ? a : b);
