import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { Ligne, Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommesPar } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";

/**
 * What a return puts back on the shelves. A line that another device cancelled meanwhile never left them: taken back
 * too, it would come twice.
 */
export function consoRevenue(
  { conso, lignes: rendues }: Pick<Retour, "conso" | "lignes">,
  annulees: { has: (ligneId: string) => boolean },
  lignes: readonly Ligne[],
): readonly ConsommationArticle[] {
  if (!conso?.length) return [];
  const jamaisParties: ConsommationArticle[] = [];
  for (const { ligneId, qte } of rendues) {
    const ligne = annulees.has(ligneId) && indexerParId(lignes).get(ligneId);
    if (!ligne) continue;
    const servies = indexer(lignes, "parentId").get(ligneId) ?? [];
    for (const { articleId, quantite } of [ligne, ...servies].flatMap((une) => une.conso ?? []))
      jamaisParties.push({ articleId, quantite: (quantite * qte) / ligne.qte });
  }
  if (!jamaisParties.length) return conso;
  const enTrop = sommesPar(
    jamaisParties,
    ({ articleId }) => articleId,
    ({ quantite }) => quantite,
  );
  return conso.map(({ articleId, quantite }) => ({
    articleId,
    quantite: arrondiQuantite(Math.max(0, quantite - (enTrop.get(articleId) ?? 0))),
  }));
}
