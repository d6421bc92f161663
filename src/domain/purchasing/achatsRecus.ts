import type { Article } from "@/core/data/documents/catalogue";
import type { Mouvement } from "@/core/data/documents/stock";
import { sommeDe } from "@/core/data/listes";
import { estConsigne } from "@/domain/stock/emballages";
import { estStockInitial } from "@/domain/stock/stockInitial";

/**
 * What the goods that a movement brought were bought for, each line whole as on its delivery: neither the stock that
 * articles start with nor returnable packaging is a purchase. A line without a cost is worth `cout`.
 */
export function valeurAchats(
  mouvement: Mouvement,
  articles: ReadonlyMap<string, Article>,
  cout: (articleId: string, instant: string) => number,
): number {
  if (mouvement.nature !== "reception" || estStockInitial(mouvement)) return 0;
  return sommeDe(
    mouvement.lignes,
    ({ articleId, quantite, cout: paye = cout(articleId, mouvement.creeLe) }) => {
      const article = articles.get(articleId);
      return article && estConsigne(article) ? 0 : Math.round(quantite * paye);
    },
  );
}
