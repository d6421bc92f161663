/** A payslip's figures in their order, as the screen and the paper show them. */

import type { LignePaie, PresencePaie } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import { retardNonJustifie } from "./bilanPresences";
import { libellesPaie } from "./reglagesPaie";

/**
 * The sign of `montant` depends on the list: `gainsPaie` negates what it takes off, while
 * `retenuesPaie` passes the deductions on as the payslip holds them.
 */
export interface RangBulletin {
  libelle: string;
  /** Missing where the row only explains the next one. */
  montant?: number;
}

/**
 * Rows without `montant` stay, since undefined differs from 0. The `-0` that comes from negating
 * an empty deduction equals 0, so that row is dropped.
 */
const aCompter = ({ montant }: RangBulletin): boolean => montant !== 0;

/** What makes the gross salary; what is taken off before it is below 0. `duree`: how minutes of lateness are written. */
export function gainsPaie(ligne: LignePaie, duree: (minutes: number) => string): RangBulletin[] {
  const { base, joursAbsence, retenueAbsence, retenueRetards = 0, presence, heuresSup, primes } = ligne;
  // Only fills the label: the row is kept or dropped by its amount, so lateness that cost nothing
  // doesn't appear, however many minutes there were.
  const minutes = presence ? retardNonJustifie(presence) : 0;
  // The base salary stands outside the filter and shows even at 0. Each overtime tier is a row
  // without an amount, explained by the total after it: 8 h at 20 % and 2 h at 30 % give two such
  // rows, then one sum.
  return [
    { libelle: traduire("Salaire de base"), montant: base },
    ...[
      {
        libelle: traduire("Absences non payées ({n} j)", { n: joursAbsence }),
        montant: -retenueAbsence,
      },
      { libelle: traduire("Retards ({duree})", { duree: duree(minutes) }), montant: -retenueRetards },
      ...heuresSup.map(({ heures, majoration }) => ({
        libelle: traduire("Heures supplémentaires : {heures} h à +{taux} %", {
          heures: formaterNombre(heures),
          taux: formaterNombre(majoration),
        }),
      })),
      { libelle: traduire("Total des heures supplémentaires"), montant: ligne.montantHeuresSup },
      ...primes.map(({ libelle, montant }) => ({ libelle: libelle || traduire("Prime"), montant })),
    ].filter(aCompter),
  ];
}

/** What is taken from the gross salary. */
export function retenuesPaie(ligne: LignePaie): RangBulletin[] {
  // The names of the fund, of the second contribution and of the tax are asked for this payslip,
  // not fixed here.
  const { caisse, autre, impot } = libellesPaie(ligne);
  return [
    { libelle: traduire("{caisse} (pension vieillesse)", { caisse }), montant: ligne.cnps },
    { libelle: autre, montant: ligne.cfc },
    { libelle: impot, montant: ligne.irpp },
    { libelle: traduire("Centimes additionnels communaux (CAC)"), montant: ligne.cac },
    ...ligne.retenues.map(({ libelle, montant }) => ({
      libelle: libelle || traduire("Retenue¦paie"),
      montant,
    })),
    { libelle: traduire("Avances sur salaire"), montant: ligne.avances },
  ].filter(aCompter);
}

/**
 * `joursDAbsence` returns every kind, those with 0 days too, so whoever shows the list has to
 * apply `facultatif`.
 */
interface JoursAbsence {
  libelle: string;
  jours: number;
  nonPayes?: boolean;
  /** Seldom: told only when there are some. */
  facultatif?: boolean;
}

/** Working days of absence, by kind. */
export const joursDAbsence = (presence: PresencePaie): JoursAbsence[] => [
  { libelle: traduire("Congés payés"), jours: presence.congesPayes },
  { libelle: traduire("Congés sans solde"), jours: presence.congesSansSolde, nonPayes: true },
  { libelle: traduire("Maladie"), jours: presence.maladie },
  { libelle: traduire("Permissions payées"), jours: presence.permissionsPayees },
  { libelle: traduire("Permissions non payées"), jours: presence.permissionsNonPayees, nonPayes: true },
  { libelle: traduire("Absences injustifiées"), jours: presence.absencesInjustifiees, nonPayes: true },
  { libelle: traduire("Formation"), jours: presence.formation, facultatif: true },
];

/**
 * The caller's `montant` writes the amounts, so the sentence holds no rule about currency or
 * decimals. These figures are the employer's and are not among the rows of `retenuesPaie`.
 */
export const texteCharges = (
  { chargesPatronales, coutEmployeur }: LignePaie,
  montant: (montant: number) => string,
): string =>
  traduire("Charges patronales estimées : {charges} · coût pour l’employeur : {cout}.", {
    charges: montant(chargesPatronales),
    cout: montant(coutEmployeur),
  });
