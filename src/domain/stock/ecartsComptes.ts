import type { Inventaire } from "@/core/data/documents/stock";
import { dateLigneInventaire, grouper, memoriser } from "@/core/data/listes";
import { comparerTextes } from "@/core/settings/textes";
import { estStockInitial } from "./stockInitial";

export interface EcartCompte {
  articleId: string;
  /** When the count was recorded. */
  creeLe: string;
  /** Counted less expected. */
  quantite: number;
  valeur: number;
}

/**
 * What counts found missing or beyond, the first stock of new articles apart. Two people at one shelf find the same lack:
 * the one who began before the other had finished replaces the other.
 */
export const ecartsComptes = memoriser((inventaires: readonly Inventaire[]): readonly EcartCompte[] => {
  const comptes = inventaires
    .filter((inventaire) => !estStockInitial(inventaire))
    .flatMap((inventaire) =>
      inventaire.lignes.map((ligne) => {
        const { articleId, compte, theorique, cout } = ligne;
        const quantite = compte - theorique;
        const ecart = { articleId, creeLe: inventaire.creeLe, quantite, valeur: quantite * cout };
        return { le: dateLigneInventaire(inventaire, ligne), ecart };
      }),
    )
    .sort((a, b) => comparerTextes(a.le, b.le));
  return [...grouper(comptes, ({ ecart }) => ecart.articleId).values()].flatMap((siens) =>
    siens.flatMap(({ ecart }, rang) => {
      const suivant = siens[rang + 1];
      return suivant && suivant.le < ecart.creeLe ? [] : ecart;
    }),
  );
});
