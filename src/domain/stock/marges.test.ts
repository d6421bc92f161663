/*
 * Checks the advised sale prices, the judgement of margins and the grouping of stock articles
 * under product categories, each with small fixed values.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import {
  arrondirPrixVente,
  calculerMarge,
  classementArticleStock,
  prixVenteConseille,
  produitUnitaireDeArticle,
  qualiteMarge,
} from "./marges";

it("rounds a sale price up to what people pay", () => {
  // The rounding step grows with the price: 1020 goes up to 1050, but 10,001 to 10,100. A price
  // already round stays as it is.
  const prix = [980, 1000, 1020, 9990, 10_001, 12.004, 0];
  expect(prix.map(arrondirPrixVente)).toEqual([1000, 1000, 1050, 10_000, 10_100, 25, 0]);
  // A cost of 700 at a margin of 0.3 gives 700 / 0.7 = 1000; with 19.25 % added it is 1192.5,
  // rounded up to 1200.
  expect([prixVenteConseille(700, 0.3), prixVenteConseille(700, 0.3, 19.25)]).toEqual([1000, 1200]);
  // A margin of 1 would divide by zero; it gives 0, as do a negative margin and a zero cost.
  expect([prixVenteConseille(700, 1), prixVenteConseille(700, -0.1), prixVenteConseille(0, 0.3)]).toEqual([
    0, 0, 0,
  ]);
});

it("judges a margin", () => {
  // The price comes first, then the cost, and the rate is relative to the price: -200 / 1000.
  expect(calculerMarge(1000, 1200)).toEqual({ montant: -200, taux: -0.2 });
  expect(calculerMarge(1000, 0)).toBeNull();
  expect([0.149, 0.15, 0.299, 0.3].map(qualiteMarge)).toEqual(["faible", "correcte", "correcte", "bonne"]);
});

it("lists an article under the category of the product that sells one unit of it", () => {
  const produit = (_id: string, quantite: number, champs: Partial<Produit> = {}) =>
    ({
      _id,
      categorieId: "bieres",
      actif: true,
      composition: [{ articleId: "33", quantite }],
      ...champs,
    }) as Produit;
  const produits = [
    produit("casier", 24),
    produit("menu", 1, { formule: true }),
    produit("ancien", 1, { actif: false }),
    produit("bouteille", 1),
    produit("promo", 1),
  ];
  expect(produitUnitaireDeArticle("33", produits)?._id).toBe("bouteille");
  // With no active product left that sells a single unit, the inactive one is used.
  expect(produitUnitaireDeArticle("33", produits.slice(0, 3))?._id).toBe("ancien");
  const categories = [
    { _id: "plats", nom: "Plats" },
    { _id: "bieres", nom: "Bières", parentId: "boissons" },
    { _id: "boissons", nom: "Boissons" },
  ] as Categorie[];
  const groupe = classementArticleStock({ ...COLLECTIONS_VIDES, categories, produits });
  expect(groupe({ _id: "33", famille: "Bar" })).toEqual({
    cle: "c:bieres",
    libelle: "Boissons › Bières",
    rang: 2,
    categorieId: "bieres",
    principaleId: "boissons",
  });
  // No product contains this article, so its `famille` becomes the group, ranked after the three
  // categories.
  expect(groupe({ _id: "sel", famille: "Épices" })).toEqual({ cle: "f:Épices", libelle: "Épices", rang: 3 });
});
