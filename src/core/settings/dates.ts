/** Dates and times where the establishment is, and now: for screens, papers and writers. */

import type { Jour, Mois } from "@/core/data/documents/formes";
import { passeConnu } from "@/core/data/passeConnu";
import { maintenantServeur } from "@/core/device/horloge";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import {
  dateCourte,
  dateFuseau,
  debutJournee,
  enMs,
  formaterDansFuseau,
  heureDansFuseau,
  type Instant,
  jourDansFuseau,
  numeroJournee,
} from "./fuseaux";
import {
  debutJourUtc,
  decalerJour,
  JOUR_MS,
  jourNumero,
  joursEcoules,
  moisDe,
  numeroJour,
  plusMois,
} from "./jours";
import { fuseauEtablissement, joursHistorique, reglagesEtablissement } from "./reglagesEtablissement";

/** The calendar day of an instant where the establishment is. */
export const jourLocal = (instant: Instant): Jour => jourDansFuseau(instant, fuseauEtablissement());

/** The day and the month that it is there. */
export const jourCourant = (): Jour => jourLocal(maintenantServeur());
export const moisCourant = (): Mois => moisDe(jourCourant());

/** The day n months after an instant, such as the end of a warranty counted from the day of the sale. */
export const ajouterMoisDate = (instant: Instant, n: number): Jour => plusMois(jourLocal(instant), n);

const formater = (instant: Instant, options: Intl.DateTimeFormatOptions): string =>
  formaterDansFuseau(instant, fuseauEtablissement(), options);

export const formaterHeure = (instant: Instant): string => heureDansFuseau(instant, fuseauEtablissement());

/** The whole hour that the establishment's clock shows. */
export const heureLocale = (instant: Instant): number =>
  Math.floor(dateFuseau(instant, fuseauEtablissement()).minutes / 60);

/** As papers and spreadsheets have it. */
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

/** "lun. 8 mars, 14:00": when somebody comes or goes. */
export const formaterArriveeDepart = (instant: Instant): string =>
  formater(instant, {
    weekday: "short",
    day: "numeric",
    month: "short",
    hour: "2-digit",
    minute: "2-digit",
  });

/** "11 mars 14:35", as screens date what happened; with its year when that isn't this one. */
export function dateHeureCourte(instant: Instant, maintenant: Instant = maintenantServeur()): string {
  const jour = jourLocal(instant);
  const recent = jour.slice(0, 4) === jourLocal(maintenant).slice(0, 4);
  return `${recent ? dateCourte(jour) : formaterDateSerie(instant)} ${formaterHeure(instant)}`;
}

/** The time; the day as well unless it is today. */
export const formaterMoment = (instant: Instant, maintenant: Instant = maintenantServeur()): string =>
  jourLocal(instant) === jourLocal(maintenant)
    ? formaterHeure(instant)
    : dateHeureCourte(instant, maintenant);

/** By calendar days: what happened last evening was yesterday, also this morning. */
export function ilYA(instant: Instant, maintenant: Instant): string {
  const jours = joursEcoules(jourLocal(instant), jourLocal(maintenant));
  if (jours <= 0) return traduire("Aujourd'hui");
  if (jours === 1) return traduire("Hier");
  if (jours < 30) return traduire("Il y a {n} jours", { n: jours });
  return formaterDateSerie(instant);
}

/** A business day is named by the calendar day on which it starts. */
export const debutJourneeCommerciale = (jour: Jour): Date =>
  new Date(debutJournee(numeroJour(jour), reglagesEtablissement()));

/** The first instant that no longer belongs to the day: 23 or 25 hours after its start when the clocks change. */
export const finJourneeCommerciale = (jour: Jour): Date => debutJourneeCommerciale(decalerJour(jour, 1));

export function debutJourneeCourante(moment: Instant = maintenantServeur()): Date {
  const reglages = reglagesEtablissement();
  return new Date(debutJournee(numeroJournee(moment, reglages), reglages));
}

/** The business day of an instant, now by default. */
export const jourCommercial = (moment: Instant = maintenantServeur()): Jour =>
  jourNumero(numeroJournee(moment, reglagesEtablissement()));

/**
 * The first day all of whose operations this device still has: what it keeps begins with a day of UTC. Undefined when it
 * keeps them all. While the past is on its way, the days to come are left out.
 */
export function premierJourGarde(moment: Instant = maintenantServeur()): Jour | undefined {
  const jours = joursHistorique();
  const garde = jours !== null && debutJourUtc(enMs(moment) - jours * JOUR_MS);
  const debut = [garde || "", passeConnu.getState().depuis ?? ""].sort()[1];
  return debut ? decalerJour(jourCommercial(Date.parse(debut) - 1), 1) : undefined;
}

/** When that day begins. */
export function debutGarde(moment?: Instant): string | undefined {
  const premier = premierJourGarde(moment);
  return premier && debutJourneeCommerciale(premier).toISOString();
}
