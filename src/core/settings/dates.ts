import { maintenantServeur } from "@/core/device/horloge";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { dateAMidi, JOUR_MS, jourNumero, plusMois } from "./jours";
import { espacesSimples } from "./montants";
import { deuxChiffres } from "./nombres";
import { fuseauEtablissement } from "./reglagesEtablissement";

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

/** The calendar day of an instant where the establishment is. */
export const jourLocal = (instant: Instant): string => jourDansFuseau(instant, fuseauEtablissement());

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

/** Minutes since midnight where the establishment is. */
export const minutesDuJour = (instant: Instant): number => dateFuseau(instant, fuseauEtablissement()).minutes;

/** Today's date n months later, where the establishment is. */
export const ajouterMois = (n: number): string => plusMois(jourLocal(maintenantServeur()), n);

/** The day n months after an instant, such as the end of a warranty counted from the day of the sale. */
export const ajouterMoisDate = (instant: Instant, n: number): string => plusMois(jourLocal(instant), n);

const formateurs = new Map<string, Intl.DateTimeFormat>();

function formater(instant: Instant, options: Intl.DateTimeFormatOptions): string {
  const [locale, timeZone] = [localeCourante(), fuseauEtablissement()];
  const cle = `${locale} ${timeZone} ${JSON.stringify(options)}`;
  let formateur = formateurs.get(cle);
  if (!formateur) {
    formateur = new Intl.DateTimeFormat(locale, { hourCycle: "h23", ...options, timeZone });
    formateurs.set(cle, formateur);
  }
  return espacesSimples(formateur.format(enMs(instant)));
}

/** `HH:MM`, the same in the four languages. */
export const formaterHeure = (instant: Instant): string => heureMinutes(minutesDuJour(instant));

export const formaterDateHeure = (instant: Instant): string =>
  formater(instant, { dateStyle: "short", timeStyle: "short" });

/** A calendar day is passed as its noon, `dateAMidi`. */
export const formaterDate = (instant: Instant, options: Intl.DateTimeFormatOptions = {}): string =>
  formater(instant, options);

export function dateDuJourLongue(instant: Instant = maintenantServeur()): string {
  const texte = formater(instant, { weekday: "long", day: "numeric", month: "long" });
  return texte.charAt(0).toLocaleUpperCase(localeCourante()) + texte.slice(1);
}

export const dateLongue = (jour: string): string =>
  formater(dateAMidi(jour), { day: "numeric", month: "long", year: "numeric" });

export const dateLongueCloture = (jour: string): string =>
  formater(dateAMidi(jour), { weekday: "long", day: "numeric", month: "long", year: "numeric" });

export const dateCourteCloture = (jour: string): string =>
  formater(dateAMidi(jour), { weekday: "short", day: "numeric", month: "short" });

export const dateCourte = (jour: string): string =>
  formater(dateAMidi(jour), { day: "numeric", month: "short" });

/** The time; the day as well unless it is today. */
export function formaterMoment(instant: Instant, maintenant: Instant = maintenantServeur()): string {
  const jour = jourLocal(instant);
  const heure = formaterHeure(instant);
  return jour === jourLocal(maintenant) ? heure : `${dateCourte(jour)} ${heure}`;
}

export function ilYA(instant: Instant, maintenant: Instant): string {
  const jours = Math.floor((enMs(maintenant) - enMs(instant)) / JOUR_MS);
  if (jours <= 0) return traduire("Aujourd'hui");
  if (jours === 1) return traduire("Hier");
  if (jours < 30) return traduire("Il y a {n} jours", { n: jours });
  return formater(instant, { day: "numeric", month: "short", year: "numeric" });
}
