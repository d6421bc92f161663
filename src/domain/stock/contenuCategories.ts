import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { indexer, memoriser } from "@/core/data/listes";
import { articleDuProduit } from "@/domain/catalogue/codesBarres";
import type { EtatsStock } from "./niveaux";

export interface ContenuCategorie {
  /** Products filed in the category itself. */
  directs: number;
  /** Those of its own categories. */
  dessous: number;
  sousCategories: number;
  /** Of the stock that its products are sold from, piece by piece, with those of its own categories. */
  valeur: number;
}

/** What each category holds. */
export const contenuCategories = memoriser(
  (
    categories: readonly Categorie[],
    produits: readonly Produit[],
    stock: EtatsStock,
  ): ReadonlyMap<string, ContenuCategorie> => {
    const ranges = indexer(produits, "categorieId");
    const filles = indexer(categories, "parentId");
    return new Map(
      categories.map(({ _id }) => {
        const siens = ranges.get(_id) ?? [];
        const siennes = filles.get(_id) ?? [];
        const dessous = siennes.flatMap((fille) => ranges.get(fille._id) ?? []);
        // An article sold under two names is there once.
        const articles = new Set([...siens, ...dessous].map(articleDuProduit));
        let valeur = 0;
        for (const id of articles) valeur += Math.max(0, stock.get(id ?? "")?.valeur ?? 0);
        return [
          _id,
          {
            directs: siens.length,
            dessous: dessous.length,
            sousCategories: siennes.length,
            valeur: Math.round(valeur),
          },
        ];
      }),
    );
  },
);
