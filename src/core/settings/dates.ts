/** Dates and times where the establishment is, and now: for screens, papers and writers. */
import { maintenantServeur } from "@/core/device/horloge";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import {
  dateCourte,
  dateFuseau,
  enMs,
  formaterDansFuseau,
  heureDansFuseau,
  type Instant,
  jourDansFuseau,
} from "./fuseaux";
import { JOUR_MS, moisDe, plusMois } from "./jours";
import { fuseauEtablissement } from "./reglagesEtablissement";

export * from "./fuseaux";

/** The calendar day of an instant where the establishment is. */
export const jourLocal = (instant: Instant): string => jourDansFuseau(instant, fuseauEtablissement());

/** Minutes since midnight where the establishment is. */
export const minutesDuJour = (instant: Instant): number => dateFuseau(instant, fuseauEtablissement()).minutes;

/** The month `YYYY-MM` that it is there. */
export const moisCourant = (): string => moisDe(jourLocal(maintenantServeur()));

/** Today's date n months later, where the establishment is. */
export const ajouterMois = (n: number): string => plusMois(jourLocal(maintenantServeur()), n);

/** The day n months after an instant, such as the end of a warranty counted from the day of the sale. */
export const ajouterMoisDate = (instant: Instant, n: number): string => plusMois(jourLocal(instant), n);

const formater = (instant: Instant, options: Intl.DateTimeFormatOptions): string =>
  formaterDansFuseau(instant, fuseauEtablissement(), options);

export const formaterHeure = (instant: Instant): string => heureDansFuseau(instant, fuseauEtablissement());

export const formaterDateHeure = (instant: Instant): string =>
  formater(instant, { dateStyle: "short", timeStyle: "short" });

/** A calendar day is passed as its noon, `dateAMidi`. */
export const formaterDate = (instant: Instant, options: Intl.DateTimeFormatOptions = {}): string =>
  formater(instant, options);

export function dateDuJourLongue(instant: Instant = maintenantServeur()): string {
  const texte = formater(instant, { weekday: "long", day: "numeric", month: "long" });
  return texte.charAt(0).toLocaleUpperCase(localeCourante()) + texte.slice(1);
}

export const formaterDateSerie = (instant: Instant): string =>
  formater(instant, { day: "numeric", month: "short", year: "numeric" });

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
  return formaterDateSerie(instant);
}
