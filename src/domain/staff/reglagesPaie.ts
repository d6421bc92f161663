import type { FicheEmploye, LibellesPaie, ReglagesPaie } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { paysParCode } from "@/core/settings/pays";

/** Cameroon's rules, from which the proposals of the other countries start. */
export const REGLAGES_PAIE_DEFAUT: ReglagesPaie = {
  dureeLegale: 40,
  congesParMois: 1.5,
  majorations: [20, 30, 40],
  cnps: { actif: true, taux: 4.2, plafond: 750_000 },
  cfc: { actif: true, taux: 1 },
  irpp: {
    actif: true,
    abattement: 30,
    abattementFixe: 500_000,
    seuil: 62_000,
    tranches: [
      { jusqua: 2_000_000, taux: 10 },
      { jusqua: 3_000_000, taux: 15 },
      { jusqua: 5_000_000, taux: 25 },
      { jusqua: null, taux: 35 },
    ],
    cac: 10,
  },
  patronal: { cnps: 12.95, cfc: 1.5, fne: 1 },
  retards: { tolerance: 10, retenir: false },
};

const JOURS_PAYES_PAR_MOIS = 26;

/** Settings saved before lateness was followed have no such group. */
export const reglesRetards = ({ retards }: ReglagesPaie): { tolerance: number; retenir: boolean } =>
  retards ?? { tolerance: 10, retenir: false };

/** What the pension contribution is taken on. */
export const assietteCnps = (brut: number, { cnps }: ReglagesPaie): number =>
  cnps.plafond > 0 ? Math.min(brut, cnps.plafond) : brut;

export function salaireMensuel(
  { salaire: { montant, periode } }: Pick<FicheEmploye, "salaire">,
  { dureeLegale } = REGLAGES_PAIE_DEFAUT,
): number {
  if (periode === "jour") return Math.round(montant * JOURS_PAYES_PAR_MOIS);
  if (periode === "heure") return Math.round((montant * dureeLegale * 52) / 12);
  return montant;
}

export function libellesCotisations({ libelles }: ReglagesPaie, codePays: string): LibellesPaie {
  const pays = paysParCode(codePays);
  return {
    caisse: libelles?.caisse || pays.caisse,
    autre: libelles?.autre || pays.autre?.libelle || traduire("Autre cotisation"),
    impot: libelles?.impot || pays.impot,
  };
}

/** Names under which a payslip was computed; those that keep none are Cameroonian. */
export const libellesPaie = (ligne: { libelles?: LibellesPaie }): LibellesPaie =>
  ligne.libelles ?? { caisse: "CNPS", autre: traduire("Crédit foncier (CFC)"), impot: "IRPP" };

/** Whether the income tax depends on the number of dependants. */
export const baremeParPersonnes = ({ irpp }: ReglagesPaie): boolean =>
  irpp.mensuel?.tranches.some(({ fixes }) => fixes.length > 1) ?? false;
