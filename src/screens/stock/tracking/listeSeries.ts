import type { Article } from "@/core/data/documents/catalogue";
import { traduirePluriel } from "@/core/i18n/traduire";
import { comparerTextes } from "@/core/settings/textes";
import type { EtatsStock } from "@/domain/stock/niveaux";
import {
  type EtatNumeroSerie,
  type RegistreSeries,
  rechercherSerie,
  type StatutSerie,
  unitesSansSerie,
} from "@/domain/stock/series";

/** Instant of the sale of a sold device, else of what happened last. */
export const dateSerie = ({ vente, historique }: EtatNumeroSerie): string =>
  vente?.le ?? historique.at(-1)?.le ?? "";

export function seriesAffichees(
  registre: RegistreSeries,
  recherche: string,
  statut: StatutSerie,
): readonly EtatNumeroSerie[] {
  if (recherche.trim()) return rechercherSerie(registre, recherche, 100);
  return [...registre.values()]
    .filter((etat) => etat.statut === statut)
    .sort((a, b) => comparerTextes(dateSerie(b), dateSerie(a)));
}

/** Articles in stock with more units than known numbers. */
export function sansNumero(
  articles: readonly Article[],
  registre: RegistreSeries,
  etats: EtatsStock,
): string[] {
  const connus = new Map<string, number>();
  for (const { articleId, statut } of registre.values())
    if (statut === "stock") connus.set(articleId, (connus.get(articleId) ?? 0) + 1);
  return articles.flatMap(({ _id, nom, actif }) => {
    const n = unitesSansSerie(etats.get(_id)?.quantite ?? 0, connus.get(_id) ?? 0);
    if (!actif || !n) return [];
    return traduirePluriel(
      n,
      "{nom} : {n} unité en stock sans numéro connu",
      "{nom} : {n} unités en stock sans numéro connu",
      { nom },
    );
  });
}
