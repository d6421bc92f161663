import { traduirePluriel } from "@/core/i18n/traduire";
import { enMs, type Instant } from "./fuseaux";
import { deuxChiffres } from "./nombres";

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
