/** What is taken from a gross salary for the social fund and the tax. */

import type { BaremePaieMensuel, FicheEmploye, ReglagesPaie } from "@/core/data/documents/personnel";
import { sommeDe } from "@/core/data/listes";
import { assietteCnps, salaireMensuel } from "./reglagesPaie";

/**
 * Each amount is rounded on its own before it gets here, so calculerPaie can subtract the four
 * from the gross without leaving decimals.
 */
export interface Cotisations {
  cnps: number;
  cfc: number;
  irpp: number;
  cac: number;
}

/** Halves go up, also those that decimals leave a hair short. */
export const arrondiPaie = (montant: number): number => Math.round(montant + 1e-6);

const pourcent = (montant: number, taux: number): number => (montant * taux) / 100;

/** `revenu` is a year's. */
function impotProgressif(revenu: number, tranches: ReglagesPaie["irpp"]["tranches"]): number {
  // Each bracket taxes only the slice between the previous ceiling and its own, so brackets must
  // come in ascending order. With 10% up to 100 and 20% above, 150 gives 10 + 10 = 20.
  let impot = 0;
  let plancher = 0;
  for (const { jusqua, taux } of tranches) {
    // Without this stop, a bracket that starts above the income would subtract tax.
    if (revenu <= plancher) break;
    const plafond = jusqua ?? Number.POSITIVE_INFINITY;
    impot += pourcent(Math.min(revenu, plafond) - plancher, taux);
    plancher = plafond;
  }
  return impot;
}

/** `revenu` is a month's. */
function impotBareme(revenu: number, { tranches }: BaremePaieMensuel, personnes: number): number {
  // The last match wins, which is the right row only while rows are sorted by ascending `des`.
  const tranche = tranches.filter(({ des }) => des <= revenu).at(-1);
  // The number of dependants picks the column: 2.5 reads column 2, a negative number column 0, and
  // one past the end the last column.
  const fixe = tranche?.fixes[Math.min(Math.max(0, Math.floor(personnes)), tranche.fixes.length - 1)];
  // Below the first row, or where the column holds no amount, nothing is due, not even the part by
  // rate.
  if (!tranche || fixe === undefined || fixe === null) return 0;
  return fixe + arrondiPaie(pourcent(revenu - tranche.base, tranche.taux));
}

function impotSalaire(brut: number, cnps: number, { irpp }: ReglagesPaie, personnes: number): number {
  const { actif, mensuel, seuil, abattement, abattementFixe, tranches } = irpp;
  if (!actif) return 0;
  if (mensuel) return impotBareme(mensuel.deduireCaisse ? brut - cnps : brut, mensuel, personnes);
  if (brut < seuil) return 0;
  // The month is taxed as a twelfth of a year. A gross of 100,000 with 4,000 of cnps, 30% off and
  // 500,000 fixed leaves 840,000 - 48,000 - 500,000 = 292,000.
  const imposable = pourcent(brut * 12, 100 - abattement) - cnps * 12 - abattementFixe;
  return imposable > 0 ? arrondiPaie(impotProgressif(imposable, tranches) / 12) : 0;
}

export function cotisations(brut: number, reglages: ReglagesPaie, personnesACharge = 0): Cotisations {
  const part = ({ actif, taux }: { actif: boolean; taux: number }, assiette: number) =>
    actif ? arrondiPaie(pourcent(assiette, taux)) : 0;
  // This comes first because the income tax may deduct it; the cac is then a percentage of the tax
  // already rounded.
  const cnps = part(reglages.cnps, assietteCnps(brut, reglages));
  const irpp = impotSalaire(brut, cnps, reglages, personnesACharge);
  return {
    cnps,
    cfc: part(reglages.cfc, brut),
    irpp,
    cac: arrondiPaie(pourcent(irpp, reglages.irpp.cac)),
  };
}

/** The employer's share, estimated. */
export const chargesPatronales = (brut: number, reglages: ReglagesPaie): number => {
  const { cnps, cfc, fne } = reglages.patronal;
  // Left unrounded: masseSalariale adds up everybody's share and rounds once, calculerPaie rounds
  // a single one.
  return pourcent(assietteCnps(brut, reglages), cnps) + pourcent(brut, cfc + fne);
};

/** What a team costs in a month, without absences nor overtime. */
export function masseSalariale(employes: readonly Pick<FicheEmploye, "salaire">[], reglages: ReglagesPaie) {
  const salaires = employes.map((employe) => salaireMensuel(employe, reglages));
  const total = sommeDe(salaires, (salaire) => salaire);
  const charges = sommeDe(salaires, (salaire) => chargesPatronales(salaire, reglages));
  return { salaires: total, cout: total + arrondiPaie(charges) };
}

/** Whether the settings know what the employer pays on top of the salaries. */
export const chargesConnues = ({ patronal: { cnps, cfc, fne } }: Pick<ReglagesPaie, "patronal">): boolean =>
  cnps + cfc + fne > 0;
