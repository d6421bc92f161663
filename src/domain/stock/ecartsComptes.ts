import type { Inventaire } from "@/core/data/documents/stock";
import { memoriser } from "@/core/data/listes";
import { estStockInitial } from "./stockInitial";

export interface EcartCompte {
  articleId: string;
  /** When the count was recorded. */
  creeLe: string;
  /** Counted less expected. */
  quantite: number;
  valeur: number;
}

/** What counts found missing or beyond, the first stock of new articles apart. */
export const ecartsComptes = memoriser((inventaires: readonly Inventaire[]): readonly EcartCompte[] =>
  inventaires
    .filter((inventaire) => !estStockInitial(inventaire))
    .flatMap(({ creeLe, lignes }) =>
      lignes.map(({ articleId, compte, theorique, cout }) => {
        const quantite = compte - theorique;
        return { articleId, creeLe, quantite, valeur: quantite * cout };
      }),
    ),
);
