import { createContext, useContext } from "react";
import { memoriser } from "@/core/data/listes";
import { joursEcoules } from "@/core/settings/jours";
import type { AnalyseStock } from "@/domain/purchasing/analyseStock";
import type { LotEnStock } from "@/domain/stock/lots";
import { seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";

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
