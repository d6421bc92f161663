import type { ConsommationArticle, PartLot } from "@/core/data/documents/commun";
import type { Ligne, Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommesPar } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { estRappele, etiquetteLot, ordreLots, type Rappels } from "./lots";
import { prendreLots } from "./suiviLots";

/** A line that was sold, and what was served along. */
function avecServies(ligneId: string, lignes: readonly Ligne[]): readonly Ligne[] {
  const ligne = indexerParId(lignes).get(ligneId);
  return ligne ? [ligne, ...(indexer(lignes, "parentId").get(ligneId) ?? [])] : [];
}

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
    const [ligne, ...servies] = annulees.has(ligneId) ? avecServies(ligneId, lignes) : [];
    if (!ligne) continue;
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

/** Everything that came back with a return. */
export const lignesRendues = ({ lignes: rendues }: Pick<Retour, "lignes">, lignes: readonly Ligne[]) =>
  rendues.flatMap(({ ligneId }) => avecServies(ligneId, lignes));

/**
 * Which lots come back of those that were sold, less what came back before: recalled ones first, which is why people bring
 * them, then the first to expire.
 */
export function lotsRendus(
  conso: readonly ConsommationArticle[],
  vendues: readonly Ligne[],
  { avant = [], rappels = [] }: { avant?: readonly Retour[]; rappels?: Rappels } = {},
): PartLot[] {
  const partis = vendues.flatMap(({ lots = [] }) => lots.map((lot) => ({ ...lot })));
  for (const rendu of avant.flatMap(({ lots = [] }) => lots))
    prendreLots(
      rendu.articleId,
      rendu.qte,
      partis.filter((lot) => lot.articleId === rendu.articleId && etiquetteLot(lot) === etiquetteLot(rendu)),
    );
  partis.sort((a, b) => Number(estRappele(b, rappels)) - Number(estRappele(a, rappels)) || ordreLots(a, b));
  return conso.flatMap(({ articleId, quantite }) => {
    const siens = partis.filter((lot) => lot.articleId === articleId);
    return siens.length ? prendreLots(articleId, quantite, siens) : [];
  });
}
