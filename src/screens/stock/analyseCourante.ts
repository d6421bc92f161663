import { createContext, useContext } from "react";
import { memoriser } from "@/core/data/listes";
import { joursEcoules } from "@/core/settings/jours";
import type { AnalyseStock } from "@/domain/purchasing/analyseStock";
import { estRappele } from "@/domain/stock/lots";
import { seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";

const AnalyseCourante = createContext<AnalyseStock | undefined>(undefined);
export const FournirAnalyse = AnalyseCourante.Provider;

interface LotASortir {
  quantite: number;
  /** Before its last day. */
  jours: number;
  rappele: boolean;
}

/** The lot of each article to look at first: one that is recalled, else one to be sold within days, or expired. */
const lotsASortir = memoriser(
  ({ lots, aujourdhui, rappels }: AnalyseStock): ReadonlyMap<string, LotASortir> => {
    const premiers = new Map<string, LotASortir>();
    for (const lot of lots) {
      const { articleId, qte: quantite, peremption } = lot;
      const jours = peremption ? joursEcoules(aujourdhui, peremption) : Number.POSITIVE_INFINITY;
      const rappele = estRappele(lot, rappels);
      const connu = premiers.get(articleId);
      if (rappele ? !connu?.rappele : !connu && jours <= seuilsAnalyseStock.peremptionJours)
        premiers.set(articleId, { quantite, jours, rappele });
    }
    return premiers;
  },
);

/** What the analysis says of an article, for a cell that is drawn again alone. */
export function useAnalyseArticle(articleId: string) {
  const analyse = useContext(AnalyseCourante);
  return {
    couverture: analyse?.parArticle.get(articleId)?.couverture ?? null,
    lot: analyse && lotsASortir(analyse).get(articleId),
  };
}
