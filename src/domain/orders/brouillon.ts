import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { memoriser } from "@/core/data/listes";
import type { Instant } from "@/core/settings/fuseaux";
import { appliquerPromosLot, clePromoLot, type RemiseLot } from "@/domain/offers/promosLot";
import { commandePrincipale, estCloturee } from "./commandes";
import { allonger, seConfondent } from "./panier";
import { remisesLot } from "./totauxCommande";

/** Articles ordered and not sent yet, in the order in which they were asked for. */
export type Brouillon = readonly ArticleCommande[];

/** Units of each product in a list, those served with another one included. */
export const quantitesBrouillon = memoriser((articles: Brouillon): ReadonlyMap<string, number> => {
  const quantites = new Map<string, number>();
  const compter = (produitId: string, qte: number) =>
    quantites.set(produitId, (quantites.get(produitId) ?? 0) + qte);
  for (const { produitId, qte, servis = [] } of articles) {
    compter(produitId, qte);
    for (const servi of servis) compter(servi.produitId, servi.qte ?? qte);
  }
  return quantites;
});

/** Adds an article, to the line that it lengthens when there is one. */
export function ajouterAuBrouillon(brouillon: Brouillon, article: ArticleCommande): Brouillon {
  const memes = brouillon.find(
    (ligne) =>
      seConfondent(ligne, article) &&
      ligne.prix === article.prix &&
      ligne.promotion?.id === article.promotion?.id,
  );
  return memes
    ? brouillon.map((ligne) => (ligne === memes ? allonger(ligne, article) : ligne))
    : [...brouillon, article];
}

export interface EffetPromoLot {
  promotion: RemiseLot["promotion"];
  lots: number;
  /** What the list takes off the bill; below 0 when it adds to it. */
  montant: number;
}

type ListesApercu = Collections & Parameters<typeof appliquerPromosLot>[0];

/** What the articles of a list change in the multi-buy discounts of a bill, or earn without one. */
export function effetPromosLot(
  donnees: ListesApercu,
  commandeId: string | undefined,
  brouillon: Brouillon,
  maintenant: Instant,
  fuseau: string,
): EffetPromoLot[] {
  if (!brouillon.length) return [];
  const ajouts = appliquerPromosLot(donnees, brouillon, maintenant, fuseau).map((article, i) => ({
    ...article,
    _id: `brouillon:${i}`,
  }));
  const id = commandeId ?? "";
  const avant = id && !estCloturee(donnees, commandePrincipale(donnees, id)) ? remisesLot(donnees, id) : [];
  const effets = new Map<string, EffetPromoLot>();
  const compter = (remises: readonly RemiseLot[], sens: 1 | -1) => {
    for (const { promotion, lots, montant } of remises) {
      const { _id, nom, remise } = promotion;
      const cle = clePromoLot({ id: _id, nom, ...remise });
      const effet = effets.get(cle) ?? { promotion, lots: 0, montant: 0 };
      effets.set(cle, { promotion, lots: effet.lots + sens * lots, montant: effet.montant + sens * montant });
    }
  };
  compter(remisesLot(donnees, id, ajouts), 1);
  compter(avant, -1);
  return [...effets.values()].filter(({ montant }) => montant !== 0);
}
