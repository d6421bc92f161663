import type { Creneau, Planning } from "@/core/data/documents/personnel";
import { indexer, memoriser, trierParDate } from "@/core/data/listes";
import { minutesHoraire } from "@/core/settings/durees";
import { lundiSemaine } from "@/core/settings/jours";

/** The latest planning of each week stands for it. */
const parSemaine = memoriser(
  (plannings: readonly Planning[]) =>
    new Map(trierParDate(plannings).map(({ semaine, creneaux }) => [semaine, creneaux])),
);

const VIDE: readonly Creneau[] = [];

export const planningSemaine = (plannings: readonly Planning[], lundi: string): readonly Creneau[] =>
  parSemaine(plannings).get(lundi) ?? VIDE;

/** When a person is expected on a day. */
export const creneauDuJour = (
  plannings: readonly Planning[],
  employeId: string,
  jour: string,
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
