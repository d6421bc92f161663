import { createContext, useContext, useEffect, useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { joursEcoules } from "@/core/settings/jours";
import {
  fuseauEtablissement,
  type Reglages,
  reglagesEtablissement,
} from "@/core/settings/reglagesEtablissement";
import { type AnalyseStock, analyseStockPeriode } from "@/domain/stock/analyseStock";
import type { LotEnStock } from "@/domain/stock/lots";
import { seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";
import { auRepos } from "@/ui/blocks/apresAffichage";

/** In percent; 0 for who charges no VAT. */
export const tauxTva = ({ fiscalite }: Pick<Reglages, "fiscalite">): number =>
  fiscalite.tva ? fiscalite.taux : 0;

const analyser = (jours: number): AnalyseStock =>
  analyseStockPeriode(
    donneesLocales.getState(),
    maintenantServeur(),
    fuseauEtablissement(),
    tauxTva(reglagesEtablissement()),
    jours,
  );

/** In ms. Sales come one after the other, and each changes the analysis by little. */
const ATTENTE_VENTES = 10_000;

/**
 * The analysis of the last `jours` days, made when the device is at rest: levels show without waiting for it, and it
 * follows them.
 */
export function useAnalyseStock(jours = 30): AnalyseStock | undefined {
  const [analyse, setAnalyse] = useState<AnalyseStock>();
  useEffect(() => {
    let suivie = true;
    let attente: ReturnType<typeof setTimeout> | undefined;
    const refaire = () =>
      auRepos(() => {
        attente = undefined;
        if (suivie) setAnalyse(analyser(jours));
      });
    refaire();
    const arreter = donneesLocales.subscribe((donnees, avant) => {
      const vente = donnees.lignes !== avant.lignes && donnees.mouvements === avant.mouvements;
      if (vente) {
        attente ??= setTimeout(refaire, ATTENTE_VENTES);
        return;
      }
      clearTimeout(attente);
      attente = setTimeout(refaire);
    });
    return () => {
      suivie = false;
      clearTimeout(attente);
      arreter();
    };
  }, [jours]);
  return analyse;
}

const AnalyseCourante = createContext<AnalyseStock | undefined>(undefined);
export const FournirAnalyse = AnalyseCourante.Provider;

/** The first lot of each article that is to be sold within days, or has expired. */
const lotsProches = memoriser(({ lots, aujourdhui }: AnalyseStock): ReadonlyMap<string, LotEnStock> => {
  const proches = new Map<string, LotEnStock>();
  for (const lot of lots)
    if (
      !proches.has(lot.articleId) &&
      joursEcoules(aujourdhui, lot.peremption) <= seuilsAnalyseStock.peremptionJours
    )
      proches.set(lot.articleId, lot);
  return proches;
});

/** What the analysis says of an article, for a cell that is drawn again alone. */
export function useAnalyseArticle(articleId: string) {
  const analyse = useContext(AnalyseCourante);
  const lot = analyse && lotsProches(analyse).get(articleId);
  return {
    couverture: analyse?.parArticle.get(articleId)?.couverture ?? null,
    lot: lot && { quantite: lot.quantite, jours: joursEcoules(analyse.aujourdhui, lot.peremption) },
  };
}
