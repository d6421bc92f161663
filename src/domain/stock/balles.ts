import type { Collections } from "@/core/data/documents/collections";
import type { Balle, FinBalle } from "@/core/data/documents/stock";
import { indexer, indexerParId, memoriserListes, plusRecent, quantitesParLigne } from "@/core/data/listes";
import { numeroPapier } from "@/core/settings/numeros";
import { comparerTextes } from "@/core/settings/textes";

/** The bale of second-hand clothing whose pieces a category sells now: its newest one without a closing. */
export const balleOuverte = (
  balles: readonly Balle[],
  finsBalles: readonly FinBalle[],
  categorieId: string,
): Balle | undefined => {
  const fermees = indexer(finsBalles, "balleId");
  return plusRecent(
    (indexer(balles, "categorieId").get(categorieId) ?? []).filter(({ _id }) => !fermees.has(_id)),
  );
};

export interface BilanBalle {
  balle: Balle;
  fin?: FinBalle;
  ca: number;
  pieces: number;
  /** Share of the cost that came back, from 0 to 1. */
  part: number;
  /** Below 0 until the cost is recovered. */
  benefice: number;
  /** Only where the number of pieces was estimated. */
  restantes?: number;
  /** Average price of the pieces sold. */
  moyen: number;
}

/**
 * Which open bale a sale of a category counts for: the newest that its category had at that moment, else its parent's.
 * Nothing when that one was closed since: its result is frozen.
 */
function attribuer({ balles, finsBalles, categories }: Collections) {
  const fins = indexer(finsBalles, "balleId");
  const parCategorie = indexer(balles, "categorieId");
  const parId = indexerParId(categories);
  const enVente = (categorieId: string, le: string) =>
    plusRecent(
      (parCategorie.get(categorieId) ?? []).filter(({ _id, creeLe }) => {
        const fin = fins.get(_id)?.[0];
        return creeLe <= le && !(fin && fin.creeLe <= le);
      }),
    );
  return (categorieId: string, le: string): Balle | undefined => {
    const balle = enVente(categorieId, le) ?? enVente(parId.get(categorieId)?.parentId ?? "", le);
    return balle && !fins.has(balle._id) ? balle : undefined;
  };
}

function ventesOuvertes(donnees: Collections) {
  const { balles, finsBalles, produits, lignes, annulations, retours } = donnees;
  const fermees = indexer(finsBalles, "balleId");
  const ventes = new Map<string, { ca: number; pieces: number }>();
  let debut: string | undefined;
  for (const { _id, creeLe } of balles) {
    if (fermees.has(_id)) continue;
    ventes.set(_id, { ca: 0, pieces: 0 });
    if (!debut || creeLe < debut) debut = creeLe;
  }
  if (!debut) return ventes;
  const balleDe = attribuer(donnees);
  const articles = indexerParId(produits);
  const annulees = indexer(annulations, "ligneId");
  const rendues = quantitesParLigne(retours.flatMap((retour) => retour.lignes));
  for (const { _id, creeLe, parentId, produitId, qte, prix } of lignes) {
    if (creeLe < debut || parentId) continue;
    const categorieId = articles.get(produitId)?.categorieId;
    const vente = categorieId && ventes.get(balleDe(categorieId, creeLe)?._id ?? "");
    if (!vente || annulees.has(_id)) continue;
    const nettes = Math.max(0, qte - (rendues.get(_id) ?? 0));
    vente.ca += Math.round(nettes * prix);
    vente.pieces += nettes;
  }
  return ventes;
}

/** What each bale has brought back of its cost, newest first: a selector of the store. */
export const bilanBalles: (donnees: Collections) => readonly BilanBalle[] = memoriserListes((donnees) => {
  const fins = indexer(donnees.finsBalles, "balleId");
  const ventes = ventesOuvertes(donnees);
  return [...donnees.balles]
    .sort((a, b) => comparerTextes(b.creeLe, a.creeLe))
    .map((balle) => {
      const { _id, cout, pieces: estimees } = balle;
      const fin = fins.get(_id)?.[0];
      const { ca, pieces } = fin ?? ventes.get(_id) ?? { ca: 0, pieces: 0 };
      return {
        balle,
        ...(fin && { fin }),
        ca,
        pieces,
        part: cout > 0 ? Math.min(1, ca / cout) : 1,
        benefice: ca - cout,
        ...(estimees && { restantes: Math.max(0, estimees - pieces) }),
        moyen: pieces ? Math.round(ca / pieces) : 0,
      };
    });
});

export const numeroBalle = (balles: readonly Balle[]): string => numeroPapier("B", balles, 3);

/** Average price of the remaining pieces that recovers the cost. */
export const prixPourRentrer = ({ benefice, restantes }: BilanBalle): number | undefined =>
  benefice < 0 && restantes ? Math.ceil(-benefice / restantes) : undefined;
