import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Ligne } from "@/core/data/documents/ventes";
import { partEgale } from "@/core/settings/nombres";
import { montantLigne } from "@/domain/catalogue/montantLigne";

export interface ArticleVendu {
  cle: string;
  nom: string;
  categorie: string;
  qte: number;
  total: number;
  diluant: boolean;
}

interface Menu {
  montant: number;
  /** Articles served with it, and those whose share was given out. */
  servis: number;
  repartis: number;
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
  const menus = new Map<string, Menu>();
  for (const ligne of actives)
    if (ligne.formule) menus.set(ligne._id, { montant: montantLigne(ligne), servis: 0, repartis: 0 });
  for (const { parentId } of actives) {
    const menu = parentId && menus.get(parentId);
    if (menu) menu.servis++;
  }
  const vendus = new Map<string, ArticleVendu>();
  for (const { _id, produitId, nom, qte, prix, parentId, diluant = false } of actives) {
    if (menus.get(_id)?.servis) continue;
    const parent = parentId ? menus.get(parentId) : undefined;
    const valeur = parent
      ? partEgale(parent.montant, parent.servis, parent.repartis++)
      : montantLigne({ prix, qte });
    const cle = diluant ? `${produitId}#` : produitId;
    const connu = vendus.get(cle);
    if (connu) {
      connu.qte += qte;
      connu.total += valeur;
    } else vendus.set(cle, { cle, nom, categorie: categorie(produitId), qte, total: valeur, diluant });
  }
  return [...vendus.values()].sort(
    (a, b) =>
      comparerFrancais(a.categorie, b.categorie) ||
      Number(a.diluant) - Number(b.diluant) ||
      b.total - a.total,
  );
}
