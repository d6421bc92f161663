/** Instants and days in a given time zone. */
import { localeCourante } from "@/core/i18n/traduire";
import { dateAMidi, JOUR_MS, jourNumero } from "./jours";
import { espacesSimples } from "./montants";
import { deuxChiffres } from "./nombres";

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

export const jourDansFuseau = (instant: Instant, fuseau: string): string =>
  jourNumero(Math.floor(horlogeLocale(instant, fuseau) / JOUR_MS));

/** Day, and minutes since midnight, that a zone's clock shows. */
export function dateFuseau(instant: Instant, fuseau: string): { jour: string; minutes: number } {
  const local = horlogeLocale(instant, fuseau);
  const numero = Math.floor(local / JOUR_MS);
  return { jour: jourNumero(numero), minutes: Math.floor((local - numero * JOUR_MS) / 60_000) };
}

/** Minutes of the day as `HH:MM`. */
export const heureMinutes = (minutes: number): string =>
  `${deuxChiffres(Math.floor(minutes / 60))}:${deuxChiffres(minutes % 60)}`;

export function jourHeureFuseau(instant: Instant, fuseau: string): { jour: string; heure: string } {
  const { jour, minutes } = dateFuseau(instant, fuseau);
  return { jour, heure: heureMinutes(minutes) };
}

/** `jour` is the weekday, 0 for a Sunday. */
export function momentFuseau(
  instant: Instant,
  fuseau: string,
): { jour: number; minutes: number; date: string } {
  const { jour: date, minutes } = dateFuseau(instant, fuseau);
  return { jour: dateAMidi(date).getUTCDay(), minutes, date };
}

/** The instant at which a zone's clock shows a day and a time `HH:MM`. */
export function heureLocaleVersIso(jour: string, heure: string, fuseau: string): string {
  const voulu = Date.parse(`${jour}T${heure}:00Z`);
  const approche = voulu - decalageFuseau(fuseau, voulu);
  return new Date(voulu - decalageFuseau(fuseau, approche)).toISOString();
}

const formateurs = new Map<string, Intl.DateTimeFormat>();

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
  return espacesSimples(formateur.format(enMs(instant)));
}

/** `HH:MM`, the same in the four languages. */
export const heureDansFuseau = (instant: Instant, fuseau: string): string =>
  heureMinutes(dateFuseau(instant, fuseau).minutes);

/** A calendar day is the same in every zone. */
export const formaterJour = (jour: string, options: Intl.DateTimeFormatOptions): string =>
  formaterDansFuseau(dateAMidi(jour), "UTC", options);

export const dateLongue = (jour: string): string =>
  formaterJour(jour, { day: "numeric", month: "long", year: "numeric" });

export const dateLongueCloture = (jour: string): string =>
  formaterJour(jour, { weekday: "long", day: "numeric", month: "long", year: "numeric" });

export const dateCourteCloture = (jour: string): string =>
  formaterJour(jour, { weekday: "short", day: "numeric", month: "short" });

/** Of a month `YYYY-MM`. */
export const nomMois = (mois: string): string =>
  formaterJour(`${mois}-15`, { month: "long", year: "numeric" });

export const dateCourte = (jour: string): string => formaterJour(jour, { day: "numeric", month: "short" });
