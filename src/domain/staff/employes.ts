import type { Collections } from "@/core/data/documents/collections";
import type { Jour, Mois } from "@/core/data/documents/formes";
import type { Absence, AnnulationAbsence, FicheEmploye } from "@/core/data/documents/personnel";
import { indexer, memoriser } from "@/core/data/listes";
import { joursOuvres, moisEntier, type Periode } from "@/core/settings/jours";
import { comparerTextes } from "@/core/settings/textes";

/** Whether the person is under contract on that day. A record that came without its contract is of nobody. */
export const employeActif = (
  { contrat, sortie }: Pick<FicheEmploye, "contrat" | "sortie">,
  jour: Jour,
): boolean => contrat?.debut <= jour && (!sortie || sortie.date >= jour);

/** Whether the person is under contract on at least one of these days. */
export const sousContrat = (
  { contrat, sortie }: Pick<FicheEmploye, "contrat" | "sortie">,
  { du, au }: Periode,
): boolean => contrat.debut <= au && (!sortie || sortie.date >= du);

/** Latest first. */
export const absencesActives = memoriser(
  (absences: readonly Absence[], annulations: readonly AnnulationAbsence[]): Absence[] => {
    const annulees = new Set(annulations.map(({ absenceId }) => absenceId));
    return absences.filter(({ _id }) => !annulees.has(_id)).sort((a, b) => comparerTextes(b.du, a.du));
  },
);

export const absencesEmploye = (
  { absences, annulationsAbsences }: Collections,
  employeId: string,
): readonly Absence[] =>
  indexer(absencesActives(absences, annulationsAbsences), "employeId").get(employeId) ?? [];

export const absenceDuJour = (donnees: Collections, employeId: string, jour: Jour): Absence | undefined =>
  absencesEmploye(donnees, employeId).find(({ du, au }) => du <= jour && jour <= au);

/** The days that two periods share; the end comes before the start when there are none. */
export function joursCommuns({ du, au }: Periode, { du: debut, au: fin }: Periode): Periode {
  return { du: du > debut ? du : debut, au: au < fin ? au : fin };
}

/** A month, up to today while it runs. */
export const moisJusqua = (mois: Mois, aujourdhui: Jour): Periode =>
  joursCommuns(moisEntier(mois), { du: `${mois}-01`, au: aujourdhui });

/** Working days of the absence that fall in the period, Sundays left out. */
export function joursAbsencePeriode(absence: Periode, periode: Periode): number {
  const { du, au } = joursCommuns(absence, periode);
  return joursOuvres(du, au);
}
