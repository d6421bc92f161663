import type { Jour } from "@/core/data/documents/formes";
import { grouper, sommeChamp } from "@/core/data/listes";
import type { PlanComptable } from "@/core/settings/devises";
import type { Periode } from "@/core/settings/jours";
import { comparerTextes } from "@/core/settings/textes";
import { type Compte, comparerNumerosComptes, compteDuPlan, estCompteResultat } from "./comptes";
import type { Ecriture, LigneEcriture } from "./ecriture";

export interface PeriodeComptable extends Periode {
  /** First day of the financial year. */
  exercice: Jour;
}

interface Montants {
  /** Balance before the period; a debit is positive, here as everywhere. */
  ouverture: number;
  debit: number;
  credit: number;
  /** Balance at its end. */
  solde: number;
}

export interface LigneBalance extends Montants {
  compte: Compte;
  tiers?: string;
}

/** What a line adds to the opening of a period, and where: the results of earlier years are carried forward. */
const avantPeriode = (compte: Compte, date: string, exercice: string): Compte =>
  date < exercice && estCompteResultat(compte) ? "12" : compte;

/** Every account, each client and supplier apart, so that none makes up for another. */
export function balanceParTiers(
  ecritures: readonly Ecriture[],
  { du, au, exercice }: PeriodeComptable,
): readonly LigneBalance[] {
  const lignes = new Map<string, LigneBalance>();
  const ligneDe = (compte: Compte, tiers?: string) => {
    const cle = tiers ? `${compte} ${tiers}` : compte;
    const connue = lignes.get(cle) ?? { compte, tiers, ouverture: 0, debit: 0, credit: 0, solde: 0 };
    lignes.set(cle, connue);
    return connue;
  };
  for (const { date, lignes: passees } of ecritures) {
    if (date > au) continue;
    for (const { compte, tiers, debit, credit } of passees) {
      const avant = date < du;
      const ligne = ligneDe(avant ? avantPeriode(compte, date, exercice) : compte, tiers);
      if (avant) ligne.ouverture += debit - credit;
      else {
        ligne.debit += debit;
        ligne.credit += credit;
      }
      ligne.solde += debit - credit;
    }
  }
  return [...lignes.values()].filter(({ ouverture, debit, credit }) => ouverture || debit || credit);
}

/** A client, a supplier or another establishment on an account; without a name for what concerns nobody. */
export interface TiersBalance extends Montants {
  tiers: string;
}

/** An account as the chart in force shows it: some charts have one for several of ours. */
export interface CompteBalance extends Montants {
  numero: string;
  intitule: string;
  comptes: readonly Compte[];
  /** Of clients, suppliers and establishments alone, when some are named. */
  tiers: readonly TiersBalance[];
}

const DETAILLES: readonly Compte[] = ["401", "408", "411", "181"];

const cumuler = (lignes: readonly Montants[]): Montants => ({
  ouverture: sommeChamp(lignes, "ouverture"),
  debit: sommeChamp(lignes, "debit"),
  credit: sommeChamp(lignes, "credit"),
  solde: sommeChamp(lignes, "solde"),
});

function detaillerTiers(lignes: readonly LigneBalance[]): TiersBalance[] {
  if (!lignes.some(({ compte, tiers }) => tiers && DETAILLES.includes(compte))) return [];
  return Array.from(
    grouper(lignes, ({ tiers = "" }) => tiers),
    ([tiers, siennes]) => ({ tiers, ...cumuler(siennes) }),
  ).sort((a, b) => comparerTextes(a.tiers, b.tiers));
}

/** The accounts of a balance in the order of the chart in force. */
export function comptesBalance(lignes: readonly LigneBalance[], plan: PlanComptable): CompteBalance[] {
  return Array.from(
    grouper(lignes, ({ compte }) => compteDuPlan(compte, plan).numero),
    ([numero, siennes]) => ({
      numero,
      intitule: compteDuPlan((siennes[0] as LigneBalance).compte, plan).intitule,
      comptes: [...new Set(siennes.map(({ compte }) => compte))],
      tiers: detaillerTiers(siennes),
      ...cumuler(siennes),
    }),
  ).sort((a, b) => comparerNumerosComptes(a.numero, b.numero));
}

/** A line of a ledger, with the balance that it leaves. */
export interface LigneLivre extends LigneEcriture {
  ecriture: Ecriture;
  solde: number;
}

/** What moved some accounts over a period, or what one third party did there; an empty name for nobody. */
export function grandLivre(
  ecritures: readonly Ecriture[],
  comptes: readonly Compte[],
  { du, au, exercice }: PeriodeComptable,
  tiers?: string,
): { ouverture: number; lignes: readonly LigneLivre[] } {
  const lignes: LigneLivre[] = [];
  let [ouverture, solde] = [0, 0];
  for (const ecriture of ecritures) {
    const { date } = ecriture;
    if (date > au) continue;
    for (const ligne of ecriture.lignes) {
      if (!comptes.includes(ligne.compte) || (tiers ?? ligne.tiers ?? "") !== (ligne.tiers ?? "")) continue;
      if (date < du && avantPeriode(ligne.compte, date, exercice) !== ligne.compte) continue;
      solde += ligne.debit - ligne.credit;
      if (date < du) ouverture = solde;
      else lignes.push({ ...ligne, ecriture, solde });
    }
  }
  return { ouverture, lignes };
}
