/*
 * Turns the order lines of a period into totals per article, with the price of each menu spread
 * over the lines served with it. A first pass over the active lines notes the menus, a second
 * counts what each one served, and a third values the lines and merges them by key. The order of
 * the passes matters, as a share can't be worked out before the count is complete.
 */
import type { Collections } from "@/core/data/documents/collections";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { indexer } from "@/core/data/listes";
import { arrondiQuantite, partEgale } from "@/core/settings/nombres";
import { type ArticleCompte, articleCompte } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";

export interface ArticleVendu extends ArticleCompte {
  categorie: string;
  total: number;
  diluant: boolean;
}

interface Menu {
  montant: number;
  /** Articles served with it, and those whose share was given out. */
  servis: number;
  /**
   * Rank of the next share, from 0 up to `servis` - 1.
   */
  repartis: number;
}

/**
 * Articles ordered in the period, paid or not. The price of a composed menu is shared equally among what was served
 * with it; a menu of which nothing was served stands for itself.
 */
export function articlesVendus(
  { lignes, annulations, produits }: Pick<Collections, "lignes" | "annulations" | "produits">,
  dansPeriode: (document: { creeLe: string }) => boolean,
  categorie: (produitId: string) => string,
): ArticleVendu[] {
  const annulees = indexer(annulations, "ligneId");
  // Cancellations aren't held to the period: one made later still removes its line.
  const actives = lignes.filter((ligne) => dansPeriode(ligne) && !annulees.has(ligne._id));
  const menus = new Map<string, Menu>();
  for (const ligne of actives)
    if (ligne.formule) menus.set(ligne._id, { montant: montantLigne(ligne), servis: 0, repartis: 0 });
  for (const { parentId } of actives) {
    const menu = parentId && menus.get(parentId);
    // Counts lines, not quantities: a line of 2 takes a single share.
    if (menu) menu.servis++;
  }
  const vendus = new Map<string, ArticleVendu>();
  for (const ligne of actives) {
    const { _id, parentId, diluant = false } = ligne;
    if (menus.get(_id)?.servis) continue;
    // Undefined too when the menu was cancelled or lies outside the period; the line then counts
    // at its own amount.
    const parent = parentId ? menus.get(parentId) : undefined;
    const valeur = parent ? partEgale(parent.montant, parent.servis, parent.repartis++) : montantLigne(ligne);
    const article = articleCompte(ligne, produits);
    const connu = vendus.get(article.cle);
    // Category and `diluant` stay those of the first line met.
    if (connu) {
      connu.qte = arrondiQuantite(connu.qte + article.qte);
      connu.total += valeur;
    } else
      vendus.set(article.cle, {
        ...article,
        categorie: categorie(ligne.produitId),
        total: valeur,
        diluant,
      });
  }
  return [...vendus.values()].sort(
    (a, b) =>
      comparerFrancais(a.categorie, b.categorie) ||
      Number(a.diluant) - Number(b.diluant) ||
      b.total - a.total,
  );
}
