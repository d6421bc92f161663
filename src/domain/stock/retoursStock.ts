import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle, PartLot } from "@/core/data/documents/commun";
import type { Ligne, Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriser, sommesPar, trierParDate } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { estRappele, etiquetteLot, ordreLots, type Rappels } from "./lots";
import { prendreLots } from "./suiviLots";

/** A line that was sold, and what was served along. */
function avecServies(ligneId: string, lignes: readonly Ligne[]): readonly Ligne[] {
  const ligne = indexerParId(lignes).get(ligneId);
  return ligne ? [ligne, ...(indexer(lignes, "parentId").get(ligneId) ?? [])] : [];
}

const calculerDoublees = memoriser(
  (
    lignes: Collections["lignes"],
    retours: Collections["retours"],
  ): ReadonlyMap<string, ReadonlyMap<string, number>> => {
    const vendues = indexerParId(lignes);
    const revenues = new Map<string, number>();
    const doublees = new Map<string, Map<string, number>>();
    for (const { _id, lignes: rendues } of trierParDate(retours.filter(({ conso }) => conso?.length)))
      for (const { ligneId, qte } of rendues) {
        const vendue = vendues.get(ligneId);
        if (!vendue) continue;
        const total = (revenues.get(ligneId) ?? 0) + qte;
        revenues.set(ligneId, total);
        const enTrop = arrondiQuantite(Math.min(qte, total - vendue.qte));
        if (enTrop > 0) doublees.set(_id, (doublees.get(_id) ?? new Map()).set(ligneId, enTrop));
      }
    return doublees;
  },
);

type Ventes = Pick<Collections, "lignes" | "retours">;

/** How much of a line each return brings that others had brought: two tills out of touch may take the same article back. */
export const quantitesDoublees = ({ lignes, retours }: Ventes) => calculerDoublees(lignes, retours);

/**
 * What a return puts back on the shelves. What another one had put there comes once, and a line that another device cancelled
 * meanwhile never left them.
 */
export function consoRevenue(
  { _id, conso, lignes: rendues }: Pick<Retour, "_id" | "conso" | "lignes">,
  annulees: { has: (ligneId: string) => boolean },
  ventes: Ventes,
): readonly ConsommationArticle[] {
  if (!conso?.length) return [];
  const doublees = quantitesDoublees(ventes).get(_id);
  const jamaisParties: ConsommationArticle[] = [];
  for (const { ligneId, qte } of rendues) {
    const enTrop = annulees.has(ligneId) ? qte : doublees?.get(ligneId);
    const [ligne, ...servies] = enTrop ? avecServies(ligneId, ventes.lignes) : [];
    if (!ligne || !enTrop) continue;
    for (const { articleId, quantite } of [ligne, ...servies].flatMap((une) => une.conso ?? []))
      jamaisParties.push({ articleId, quantite: (quantite * enTrop) / ligne.qte });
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
