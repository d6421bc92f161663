/*
 * Sums up a month's lateness and absences for the payslip, then tells how many minutes of that
 * lateness remain unjustified.
 */
import type { Absence, PresencePaie } from "@/core/data/documents/personnel";
import { sommeChamp, sommeDe } from "@/core/data/listes";
import type { Periode } from "@/core/settings/jours";
import { joursAbsencePeriode } from "./employes";
import { estJustifie, type RetardJour } from "./retards";

/** What a payslip tells of a person's month, from their own absences. */
export function bilanPresences(
  joursTravailles: number,
  retards: readonly RetardJour[],
  absences: readonly Absence[],
  periode: Periode,
): PresencePaie {
  const comptes = retards.filter(({ minutes }) => minutes > 0);
  const justifies = comptes.filter(estJustifie);
  // Passing both `true` and `false` counts a kind whether it was paid or not; leave and
  // permissions are split by pay instead.
  const jours = (nature: Absence["nature"], ...payees: boolean[]) =>
    sommeDe(
      absences.filter((absence) => absence.nature === nature && payees.includes(absence.payee)),
      (absence) => joursAbsencePeriode(absence, periode),
    );
  // The justified fields are left out when there are none, hence the default of 0 in
  // `retardNonJustifie`. Delays of 30 and 20 minutes, the second justified, give 50 in all and 20
  // justified, so 30 remain.
  return {
    joursTravailles,
    retards: comptes.length,
    minutesRetard: sommeChamp(comptes, "minutes"),
    ...(justifies.length > 0 && {
      retardsJustifies: justifies.length,
      minutesJustifiees: sommeChamp(justifies, "minutes"),
    }),
    congesPayes: jours("conge", true),
    congesSansSolde: jours("conge", false),
    maladie: jours("maladie", true, false),
    permissionsPayees: jours("permission", true),
    permissionsNonPayees: jours("permission", false),
    absencesInjustifiees: jours("absence", true, false),
    formation: jours("formation", true, false),
  };
}

/** In minutes. */
export const retardNonJustifie = ({ minutesRetard, minutesJustifiees = 0 }: PresencePaie): number =>
  Math.max(0, minutesRetard - minutesJustifiees);
