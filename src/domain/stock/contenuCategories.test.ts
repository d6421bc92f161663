/*
 * Checks on three categories, one nested in another and one empty, that products are counted level
 * by level while stock value is taken article by article. The stock comes from a single count run
 * through calculerStock, with no sale or delivery.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { contenuCategories } from "./contenuCategories";
import { calculerStock } from "./niveauxEssai";

test("a category counts what its own categories hold, and each stocked article once", () => {
  const biere = [{ articleId: "biere", quantite: 1 }];
  const listes = listesEssai({
    categories: [{ _id: "boissons" }, { _id: "bieres", parentId: "boissons" }, { _id: "vide" }],
    articles: [
      { _id: "biere", cout: 400, actif: true },
      { _id: "rhum", cout: 9_000, actif: true },
    ],
    inventaires: [
      {
        lignes: [
          { articleId: "biere", theorique: 0, compte: 10, cout: 400 },
          { articleId: "rhum", theorique: 0, compte: 2, cout: 9_000 },
        ],
      },
    ],
    produits: [
      { categorieId: "boissons", composition: [{ articleId: "rhum", quantite: 0.07 }] },
      { categorieId: "bieres", composition: biere },
      { categorieId: "bieres", composition: biere },
    ],
  });
  const contenus = contenuCategories(listes.categories, listes.produits, calculerStock(listes));
  // The beer is worth 10 × 400 = 4,000 in both rows, though two products sell it. The 2 × 9,000 of
  // rum stay out.
  expect([...contenus.values()]).toEqual([
    { directs: 1, dessous: 2, sousCategories: 1, valeur: 4_000 },
    { directs: 2, dessous: 0, sousCategories: 0, valeur: 4_000 },
    { directs: 0, dessous: 0, sousCategories: 0, valeur: 0 },
  ]);
});
