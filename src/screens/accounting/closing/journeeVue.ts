import { useMemo } from "react";
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { useListes } from "@/core/data/useListes";
import { debutJourneeCommerciale, finJourneeCommerciale } from "@/core/settings/journeeCommerciale";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { type PointVigilance, pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import { type FluxStock, fluxStockPeriode } from "@/domain/stock/fluxStock";
import { stockCourant } from "@/domain/stock/niveaux";
import { type BilanSession, bilanSession } from "@/domain/till/bilanSession";
import { type ChiffresJournee, chiffresJournee } from "@/domain/till/clotureJournee";
import { mouvementsTresorerieDuJour } from "@/domain/till/mouvementsTresorerie";

/** All that is known of a business day when it is closed. */
export interface JourneeVue {
  jour: string;
  /** This device still has its operations: without them, what it computes would be invented. */
  gardee: boolean;
  cloture: ClotureJournee | undefined;
  chiffres: ChiffresJournee;
  bilans: readonly BilanSession[];
  stock: FluxStock;
  /** Those that someone should be asked about. */
  points: readonly PointVigilance[];
  mouvements: readonly MouvementTresorerie[];
}

/** From its first instant to the first one after it. */
const bornes = (jour: string) =>
  [debutJourneeCommerciale(jour).toISOString(), finJourneeCommerciale(jour).toISOString()] as const;

export const chiffresDuJour = (donnees: Collections, jour: string): ChiffresJournee =>
  chiffresJournee(donnees, ...bornes(jour), moyensPaiement(reglagesEtablissement().tresorerie));

export const stockDuJour = (donnees: Collections, jour: string): FluxStock =>
  fluxStockPeriode(donnees, ...bornes(jour), stockCourant(donnees));

export function useJourneeVue(
  jour: string,
  cloture: ClotureJournee | undefined,
  premier: string | undefined,
): JourneeVue {
  const donnees = useListes();
  return useMemo(() => {
    const chiffres = chiffresDuJour(donnees, jour);
    const gardeDepuis = premier && debutJourneeCommerciale(premier).toISOString();
    const { monnaie } = reglagesEtablissement();
    return {
      jour,
      gardee: !premier || jour >= premier,
      cloture,
      chiffres,
      bilans: chiffres.sessions.map((session) => bilanSession(donnees, session)),
      stock: stockDuJour(donnees, jour),
      points: pointsAControler(pointsVigilance(donnees, ...bornes(jour), monnaie, gardeDepuis)),
      mouvements: mouvementsTresorerieDuJour(donnees.mouvementsTresorerie, jour),
    };
  }, [donnees, jour, cloture, premier]);
}
