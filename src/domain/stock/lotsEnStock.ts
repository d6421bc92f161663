import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle, PartLot } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { indexerParId, memoriser } from "@/core/data/listes";
import { ordreLots, seVend } from "./lots";
import { type EtatStockArticle, type EtatsStock, stockCourant } from "./niveaux";
import { prendreLots } from "./suiviLots";

const tous = memoriser((etats: EtatsStock): readonly PartLot[] =>
  [...etats.values()]
    .flatMap(({ article, lots }) => (article.actif ? lots : []))
    .filter(({ lot, peremption }) => lot || peremption)
    .sort(ordreLots),
);

/** The lots that the stock is made of, the first to expire first: a selector of the store. */
export const lotsEnStock = (donnees: Collections): readonly PartLot[] => tous(stockCourant(donnees));

/** What may be sold, in the order in which it goes, and the rest. */
function trierRayon(etat: EtatStockArticle, { rappelsLots }: Collections, aujourdhui: Jour) {
  const lots = etat.lots.map((lot) => ({ ...lot }));
  const vendables = lots.filter((lot) => seVend(lot, aujourdhui, rappelsLots));
  return { vendables, bloques: lots.filter((lot) => !vendables.includes(lot)) };
}

/**
 * Tells which lots goods take with them, as far as this device knows: the first to expire, then what is undated. What has
 * expired or was recalled is never sold; what leaves otherwise takes it before the rest or after it (`ecartes`). What was told
 * once is gone for the next.
 */
export function servirLots(donnees: Collections, aujourdhui: Jour) {
  const rayons = new Map<string, ReturnType<typeof trierRayon>>();
  return (sorties: readonly ConsommationArticle[] = [], ecartes?: "avant" | "apres"): PartLot[] =>
    sorties.flatMap(({ articleId, quantite }) => {
      // Most houses sell nothing that expires: nobody waits there for the levels.
      if (!indexerParId(donnees.articles).get(articleId)?.perissable) return [];
      const rayon =
        rayons.get(articleId) ?? trierRayon(stockCourant(donnees).get(articleId)!, donnees, aujourdhui);
      rayons.set(articleId, rayon);
      const { vendables, bloques } = rayon;
      const ordre = { avant: [...bloques, ...vendables], apres: [...vendables, ...bloques] };
      return prendreLots(articleId, quantite, ecartes ? ordre[ecartes] : vendables);
    });
}

/** Which lots a count found: what is missing was sold. */
export function lotsComptes(
  etat: EtatStockArticle,
  compte: number,
  donnees: Collections,
  aujourdhui: Jour,
): PartLot[] | undefined {
  if (!etat.article.perissable) return;
  const { vendables, bloques } = trierRayon(etat, donnees, aujourdhui);
  return prendreLots(etat.article._id, compte, [...vendables, ...bloques].reverse());
}
