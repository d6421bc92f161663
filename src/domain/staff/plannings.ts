import type { Jour } from "@/core/data/documents/formes";
import type { Creneau, Planning } from "@/core/data/documents/personnel";
import { indexer, memoriser, trierParDate } from "@/core/data/listes";
import { minutesHoraire } from "@/core/settings/fuseaux";
import { decalerJour, lundiSemaine } from "@/core/settings/jours";

/** The latest planning of each week stands for it. */
const parSemaine = memoriser(
  (plannings: readonly Planning[]) =>
    new Map(trierParDate(plannings).map(({ semaine, creneaux }) => [semaine, creneaux])),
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
    ?.find((creneau) => creneau.jour === jour);

const JOUR_MINUTES = 1440;

/** In minutes. */
export function dureeCreneau({ debut, fin }: Pick<Creneau, "debut" | "fin">): number {
  const duree = (minutesHoraire(fin) ?? 0) - (minutesHoraire(debut) ?? 0);
  return duree > 0 ? duree : duree + JOUR_MINUTES;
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
