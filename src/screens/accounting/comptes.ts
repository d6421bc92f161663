import type { Jour } from "@/core/data/documents/formes";
import { type PlanComptable, planComptablePays } from "@/core/settings/devises";
import { creerJourDe } from "@/core/settings/fuseaux";
import { joursChoisis, type Periode, type PeriodeChoisie, periodePrecedente } from "@/core/settings/jours";
import { paysParCode } from "@/core/settings/pays";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { balanceParTiers, type LigneBalance, type PeriodeComptable } from "@/domain/accounting/balance";
import type { RubriqueChiffree } from "@/domain/accounting/statements/etat";
import { type Bilan, bilan, compteResultat } from "@/domain/accounting/statements/etats";
import { nommerTiers } from "@/domain/accounting/tiers";
import { type PointAVerifier, pointsAVerifier } from "@/domain/accounting/verifications";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import type { LivreTenu } from "./useLivre";

/** The period that somebody chose, and what it is compared with. */
export interface Comparaison {
  periode: PeriodeComptable;
  precedente: Periode;
}

export function comparaison(choisie: PeriodeChoisie, aujourdhui: Jour): Comparaison {
  const periode = joursChoisis(choisie, aujourdhui);
  return {
    periode: { ...periode, exercice: `${periode.au.slice(0, 4)}-01-01` as Jour },
    precedente: periodePrecedente(choisie.raccourci, periode),
  };
}

/** What the books say of a period; every tab reads the same. */
export interface Comptes extends Comparaison, LivreTenu {
  aujourdhui: Jour;
  plan: PlanComptable;
  /** Nothing of the earlier period was forgotten: what changed since can be told. */
  comparable: boolean;
  /** Balance of the period. */
  lignes: readonly LigneBalance[];
  bilan: Bilan;
  /** In SYSCOHADA, whose references the key figures go by: the period, then the one before. */
  resultat: readonly RubriqueChiffree[];
  /** Cash outside of the drawers, while the period goes on. */
  horsTiroirs: number | undefined;
  points: readonly PointAVerifier[];
  nomTiers: (tiers: string) => string;
}

export function lireComptes(
  livre: LivreTenu,
  compares: Comparaison,
  reglages: Reglages,
  aujourdhui: Jour,
): Comptes {
  const { donnees, ecritures, stock, premier } = livre;
  const { periode, precedente } = compares;
  const plan = planComptablePays(paysParCode(reglages.pays));
  const lignes = balanceParTiers(ecritures, periode);
  const nomTiers = nommerTiers(donnees, aujourdhui);
  const horsTiroirs = periode.au >= aujourdhui ? especesHorsTiroirs(donnees).solde : undefined;
  const points = pointsAVerifier({
    ...periode,
    ecritures,
    lignes,
    stock,
    plan,
    nomTiers,
    horsTiroirs: horsTiroirs ?? 0,
    mouvementsCaisse: donnees.mouvementsCaisse,
    tresorerie: reglages.tresorerie,
    tva: reglages.fiscalite.tva,
    jourDe: creerJourDe(reglages),
  });
  return {
    ...livre,
    ...compares,
    aujourdhui,
    plan,
    comparable: !premier || precedente.du >= premier,
    lignes,
    bilan: bilan(plan, ecritures, periode),
    resultat: compteResultat("syscohada", ecritures, periode, precedente),
    horsTiroirs,
    points,
    nomTiers,
  };
}
