import { comparerFrancais } from "@/core/data/collections";
import type { Ligne } from "@/core/data/documents/ventes";

export interface ArticleVendu {
  cle: string;
  nom: string;
  categorie: string;
  qte: number;
  total: number;
  diluant: boolean;
}

/**
 * Articles ordered in the period, paid or not. The price of a composed menu is shared equally among what was served
 * with it; a menu of which nothing was served stands for itself.
 */
export function articlesVendus(
  lignes: readonly Ligne[],
  annulees: ReadonlySet<string>,
  dansPeriode: (document: { creeLe: string }) => boolean,
  categorie: (produitId: string) => string,
): ArticleVendu[] {
  const actives = lignes.filter((ligne) => dansPeriode(ligne) && !annulees.has(ligne._id));
  const menus = new Map(
    actives.filter(({ formule }) => formule).map((menu) => [menu._id, { menu, servis: 0 }]),
  );
  for (const { parentId } of actives) {
    const menu = parentId && menus.get(parentId);
    if (menu) menu.servis++;
  }
  const vendus = new Map<string, ArticleVendu>();
  for (const { _id, produitId, nom, qte, prix, parentId, diluant = false } of actives) {
    if (menus.get(_id)?.servis) continue;
    const parent = parentId ? menus.get(parentId) : undefined;
    const valeur = parent ? (parent.menu.prix * parent.menu.qte) / parent.servis : qte * prix;
    const cle = diluant ? `${produitId}#` : produitId;
    const connu = vendus.get(cle);
    if (connu) {
      connu.qte += qte;
      connu.total += valeur;
    } else vendus.set(cle, { cle, nom, categorie: categorie(produitId), qte, total: valeur, diluant });
  }
  return [...vendus.values()]
    .map((article) => ({ ...article, total: Math.round(article.total) }))
    .sort(
      (a, b) =>
        comparerFrancais(a.categorie, b.categorie) ||
        Number(a.diluant) - Number(b.diluant) ||
        b.total - a.total,
    );
}
