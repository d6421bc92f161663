/*
 * Prepares the register of device numbers for the screen: one function picks and orders the rows,
 * the other compares stock levels with the numbers counted in stock. Both only read the register
 * they are given.
 */
import type { Article } from "@/core/data/documents/catalogue";
import { sommesPar } from "@/core/data/listes";
import { traduirePluriel } from "@/core/i18n/traduire";
import { comparerTextes } from "@/core/settings/textes";
import type { EtatsStock } from "@/domain/stock/niveaux";
import {
  type EtatNumeroSerie,
  type RegistreSeries,
  rechercherSerie,
  type StatutSerie,
} from "@/domain/stock/series";

/** Instant of the sale of a sold device, else of what happened last. */
export const dateSerie = ({ vente, historique }: EtatNumeroSerie): string =>
  vente?.le ?? historique.at(-1)?.le ?? "";

export function seriesAffichees(
  registre: RegistreSeries,
  recherche: string,
  statut: StatutSerie,
): readonly EtatNumeroSerie[] {
  // A search goes over the whole register it is given and leaves the status aside.
  if (recherche.trim()) return rechercherSerie(registre, recherche, 100);
  // The spread makes a new array, so sorting leaves the register untouched. Swapping `b` and `a`
  // reverses the order of the dates.
  return [...registre.values()]
    .filter((etat) => etat.statut === statut)
    .sort((a, b) => comparerTextes(dateSerie(b), dateSerie(a)));
}

/** Articles whose level and known numbers differ: units without a number, and numbers without a unit. */
export function ecartsNumeros(articles: readonly Article[], registre: RegistreSeries, etats: EtatsStock) {
  // Numbers in stock per article; sold and gone ones have no unit to match.
  const connus = sommesPar(
    [...registre.values()].filter(({ statut }) => statut === "stock"),
    ({ articleId }) => articleId,
    () => 1,
  );
  const sansNumero: string[] = [];
  const sansUnite: string[] = [];
  for (const { _id, nom, actif } of articles) {
    if (!actif) continue;
    // A missing or negative level counts as 0, and a fractional one is rounded. A level of 2 with
    // 1 number gives 1; a level of -1 with 1 number gives -1, not -2.
    const n = Math.round(Math.max(0, etats.get(_id)?.quantite ?? 0)) - (connus.get(_id) ?? 0);
    if (n > 0)
      sansNumero.push(
        traduirePluriel(
          n,
          "{nom} : {n} unité en stock sans numéro connu",
          "{nom} : {n} unités en stock sans numéro connu",
          { nom },
        ),
      );
    // The sign is turned so that the message shows a positive count. An article lands in one list
    // at most, and in none when `n` is 0.
    if (n < 0)
      sansUnite.push(
        traduirePluriel(
          -n,
          "{nom} : {n} numéro de plus que le stock",
          "{nom} : {n} numéros de plus que le stock",
          {
            nom,
          },
        ),
      );
  }
  return { sansNumero, sansUnite };
}
