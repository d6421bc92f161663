/*
 * Computes what one business day amounts to, both for showing it and for freezing it. The day is
 * first turned into a start and an end, between which sales, tills and stock flows are worked out.
 * One plain function does this from whatever lists it is handed, so a closing can recompute from
 * the current store; the hook takes the same path for rendering and adds till balances, points to
 * check and treasury movements.
 */
import { useMemo } from "react";
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { debutGarde, debutJourneeCommerciale } from "@/core/settings/dates";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { type PointVigilance, pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import { type FluxStock, fluxStockPeriode } from "@/domain/stock/fluxStock";
import { stockCourant } from "@/domain/stock/niveaux";
import { type BilanSession, bilanSession } from "@/domain/till/bilanSession";
import { type ChiffresJournee, chiffresJournee } from "@/domain/till/clotureJournee";
import { bornesJournee, canauxTardifs } from "@/domain/till/journeesCloture";
import { mouvementsTresorerieDuJour } from "@/domain/till/mouvementsTresorerie";

/** All that is known of a business day when it is closed. */
export interface JourneeVue {
  jour: Jour;
  /** This device still has its operations: without them, what it computes would be invented. */
  gardee: boolean;
  /**
   * Handed in by the caller, not looked up in the lists; undefined when there is none.
   */
  cloture: ClotureJournee | undefined;
  chiffres: ChiffresJournee;
  bilans: readonly BilanSession[];
  stock: FluxStock;
  /** Those that someone should be asked about. */
  points: readonly PointVigilance[];
  mouvements: readonly MouvementTresorerie[];
}

/**
 * Depends on the stored closings as well as on the settings, so a day has to be measured with the
 * same lists throughout.
 */
const bornesDuJour = ({ cloturesJournee }: Collections, jour: Jour) =>
  bornesJournee(cloturesJournee, jour, reglagesEtablissement());

/**
 * Settings are read at the time of the call: an earlier day is computed with the means of payment
 * set now.
 */
const chiffresDuJour = (donnees: Collections, jour: Jour): ChiffresJournee =>
  chiffresJournee(
    donnees,
    ...bornesDuJour(donnees, jour),
    moyensPaiement(reglagesEtablissement().tresorerie),
  );

/** Whether money of a closed day arrived since. */
export const aOperationsTardives = (donnees: Collections, cloture: ClotureJournee): boolean =>
  canauxTardifs(chiffresDuJour(donnees, cloture.jour), cloture).length > 0;

/** What a closing freezes, as the lists stand. */
export function chiffresAFiger(
  donnees: Collections,
  jour: Jour,
): { bornes: [debut: string, fin: string]; chiffres: ChiffresJournee; stock: FluxStock } {
  // Returned along with the figures so that the closing can store the end they were computed with:
  // `cloturerCommeSaisi` writes the second bound as `fin`.
  const bornes = bornesDuJour(donnees, jour);
  const [debut, fin] = bornes;
  return {
    bornes,
    chiffres: chiffresDuJour(donnees, jour),
    stock: fluxStockPeriode(donnees, { debut, fin }, stockCourant(donnees), debutGarde()),
  };
}

export function useJourneeVue(
  jour: Jour,
  cloture: ClotureJournee | undefined,
  premier: Jour | undefined,
): JourneeVue {
  const donnees = useListes();
  return useMemo(() => {
    const {
      bornes: [debut, fin],
      chiffres,
      stock,
    } = chiffresAFiger(donnees, jour);
    const gardeDepuis = premier && debutJourneeCommerciale(premier).toISOString();
    const { monnaie } = reglagesEtablissement();
    // Days are written year first, so comparing them as text follows the calendar: with `premier`
    // at 2027-03-10, the day 2027-03-12 is kept and 2027-03-09 is not. Without `premier`, every
    // day counts as kept.
    return {
      jour,
      gardee: !premier || jour >= premier,
      cloture,
      chiffres,
      bilans: chiffres.sessions.map((session) => bilanSession(donnees, session)),
      stock,
      points: pointsAControler(pointsVigilance(donnees, { debut, fin, gardeDepuis }, monnaie)),
      mouvements: mouvementsTresorerieDuJour(donnees.mouvementsTresorerie, jour),
    };
  }, [donnees, jour, cloture, premier]);
}
