import { memoriser } from "@/core/data/listes";
import type { EtatStockArticle, EtatsStock } from "./niveaux";

/**
 * From when on this device has every sale that moved the stock: it has them all since `gardeDepuis`, and keeps older ones as
 * long as the last count of some active article comes before them. Empty when it forgets nothing.
 */
export const debutVentesGardees = memoriser((etats: EtatsStock, gardeDepuis?: string): string => {
  let debut: string = gardeDepuis ?? "";
  for (const { article, reference } of etats.values())
    if (article.actif && reference.date < debut) debut = reference.date;
  return debut;
});

/**
 * Whether an article is worth what its level says. No one counts what was archived: once its sales are forgotten, its level
 * means nothing, and what was entered and never moved was seldom there.
 */
export const niveauConnu = (
  { article, reference, departSeul }: EtatStockArticle,
  debutVentes: string,
): boolean => article.actif || (!departSeul && reference.date >= debutVentes);
