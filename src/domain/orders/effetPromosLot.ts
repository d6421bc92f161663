import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import type { Instant } from "@/core/settings/fuseaux";
import { appliquerPromosLot, clePromoLot, type RemiseLot } from "@/domain/offers/promosLot";
import { remisesLot } from "./additionPayee";
import { commandePrincipale, estCloturee } from "./commandes";

export interface EffetPromoLot {
  promotion: RemiseLot["promotion"];
  lots: number;
  /** What the list takes off the bill; below 0 when it adds to it. */
  montant: number;
}

interface Ajout {
  /** The bill that the articles join. */
  commandeId?: string;
  panier: readonly ArticleCommande[];
  maintenant: Instant;
  fuseau: string;
}

/** The articles of a list as a bill would hold them, each under an id of its own. */
export const articlesAjoutes = (
  donnees: Collections,
  { panier, maintenant, fuseau }: Omit<Ajout, "commandeId">,
) =>
  appliquerPromosLot(donnees, panier, maintenant, fuseau).map((article, i) => ({
    ...article,
    _id: `panier:${i}`,
  }));

/** What the articles of a list change in the multi-buy discounts of a bill, or earn without one. */
export function effetPromosLot(donnees: Collections, ajout: Ajout): EffetPromoLot[] {
  const { commandeId: id = "", panier } = ajout;
  // Nothing more is granted on a bill that was settled once.
  if (!panier.length || (id && estCloturee(donnees, commandePrincipale(donnees, id)))) return [];
  const ajouts = articlesAjoutes(donnees, ajout);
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
  compter(remisesLot(donnees, id), -1);
  return [...effets.values()].filter(({ montant }) => montant !== 0);
}
