import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer } from "@/core/data/listes";
import { PRODUIT_TAXE_SEJOUR } from "./contenuTicket";

/** An article, and what was paid of it. */
interface ArticlePaye {
  ligne: Pick<Ligne, "_id" | "produitId" | "conso"> | undefined;
  montant: number;
}

/** Part of an amount without VAT that is goods: articles for which something left the shelf, with them or served along. */
export function partMarchandises(
  { lignes }: Pick<Collections, "lignes">,
  ht: number,
  articles: readonly ArticlePaye[],
): number {
  const servies = indexer(lignes, "parentId");
  let [marchandises, total] = [0, 0];
  for (const { ligne, montant } of articles) {
    if (ligne?.produitId === PRODUIT_TAXE_SEJOUR) continue;
    total += montant;
    const sorties = ligne && [ligne, ...(servies.get(ligne._id) ?? [])];
    // What is known of an article no more is most likely goods.
    if (!sorties || sorties.some(({ conso }) => conso?.length)) marchandises += montant;
  }
  return total > 0 ? Math.round((ht * marchandises) / total) : ht;
}
