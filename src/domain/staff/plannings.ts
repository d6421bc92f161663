import type { Jour } from "@/core/data/documents/formes";
import type { Creneau, Planning } from "@/core/data/documents/personnel";
import { indexer, memoriser, trierChangements } from "@/core/data/listes";
import { minutesHoraire } from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules, lundiSemaine, veille } from "@/core/settings/jours";

/** The latest planning of each week stands for it. */
const parSemaine = memoriser(
  (plannings: readonly Planning[]) =>
    new Map(trierChangements(plannings).map(({ semaine, creneaux }) => [semaine, creneaux])),
);

const VIDE: readonly Creneau[] = [];

export const planningSemaine = (plannings: readonly Planning[], lundi: Jour): readonly Creneau[] =>
  parSemaine(plannings).get(lundi) ?? VIDE;

/** When a person is expected on a day. */
export const creneauDuJour = (
  plannings: readonly Planning[],
  employeId: string,
  jour: Jour,
): Creneau | undefined =>
  indexer(planningSemaine(plannings, lundiSemaine(jour)), "employeId")
    .get(employeId)
    ?.find((creneau) => creneau.jour === jour && minutesHoraire(creneau.debut) !== null);

const JOUR_MINUTES = 1440;

/** In minutes. */
export function dureeCreneau({ debut, fin }: Pick<Creneau, "debut" | "fin">): number {
  const duree = (minutesHoraire(fin) ?? 0) - (minutesHoraire(debut) ?? 0);
  return duree > 0 ? duree : duree + JOUR_MINUTES;
}

interface Moment {
  jour: Jour;
  /** Since midnight. */
  minutes: number;
}

/** From the start of a slot to a moment; below 0 before it. */
export const minutesApresDebut = ({ jour, debut }: Creneau, moment: Moment): number =>
  joursEcoules(jour, moment.jour) * JOUR_MINUTES + moment.minutes - (minutesHoraire(debut) ?? 0);

/** The earliest that somebody comes for a slot of the next day. */
const AVANCE_MAX = 180;

/**
 * The day that an arrival counts for: that of the slot which starts closest to it, be it the night shift of the day
 * before, as long as it lasts, or one that begins right after midnight.
 */
export function jourDeService(plannings: readonly Planning[], employeId: string, arrivee: Moment): Jour {
  const { jour } = arrivee;
  const possibles = [jour, veille(jour), decalerJour(jour)].flatMap((autre) => {
    const creneau = creneauDuJour(plannings, employeId, autre);
    const apres = creneau ? minutesApresDebut(creneau, arrivee) : 0;
    const concerne = creneau && (autre === jour || (apres >= -AVANCE_MAX && apres < dureeCreneau(creneau)));
    return concerne ? { jour: autre, ecart: Math.abs(apres) } : [];
  });
  return possibles.sort((a, b) => a.ecart - b.ecart)[0]?.jour ?? jour;
}

/** How late somebody is who comes at a time of a slot's day, or of the next morning when it passes midnight. */
export function minutesDeRetard(creneau: Creneau, heure: number): number {
  const { jour, debut, fin } = creneau;
  const lendemain = fin <= debut && heure < (minutesHoraire(fin) ?? 0);
  const arrivee = { jour: lendemain ? decalerJour(jour) : jour, minutes: heure };
  return Math.max(0, minutesApresDebut(creneau, arrivee));
}

/** The day of a person, which holds one slot. */
export const cleCreneau = ({ employeId, jour }: Pick<Creneau, "employeId" | "jour">): string =>
  `${employeId} ${jour}`;

/** What is planned or taken away by somebody who hasn't saved yet: null for a day that becomes free. */
export type ChangementsPlanning = ReadonlyMap<string, Creneau | null>;

/** The week as it stands with these changes, whatever was saved elsewhere meanwhile. */
export const avecChangements = (
  creneaux: readonly Creneau[],
  changements: ChangementsPlanning,
): readonly Creneau[] => [
  ...creneaux.filter((creneau) => !changements.has(cleCreneau(creneau))),
  ...[...changements.values()].filter((creneau) => creneau !== null),
];

/** Whether the changes say anything else than what is saved. */
export function changePlanning(creneaux: readonly Creneau[], changements: ChangementsPlanning): boolean {
  const connus = new Map(creneaux.map((creneau) => [cleCreneau(creneau), creneau]));
  return [...changements].some(([cle, voulu]) => {
    const connu = connus.get(cle);
    if (!connu || !voulu) return Boolean(connu) !== Boolean(voulu);
    return connu.debut !== voulu.debut || connu.fin !== voulu.fin || connu.poste !== voulu.poste;
  });
}

/** What makes a week the same as the one before it. */
export const copierSemaine = (
  creneaux: readonly Creneau[],
  precedente: readonly Creneau[],
): ChangementsPlanning =>
  new Map([
    ...creneaux.map((creneau) => [cleCreneau(creneau), null] as const),
    ...precedente.map((creneau) => {
      const copie = { ...creneau, jour: decalerJour(creneau.jour, 7) };
      return [cleCreneau(copie), copie] as const;
    }),
  ]);
