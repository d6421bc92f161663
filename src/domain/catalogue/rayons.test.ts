/*
 * Checks how the sales screen groups and searches products, on one small catalogue shared by both
 * tests. Only active products go in, and results are compared by id, in order.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { chercherProduits, produitsActifs, produitsRayon, rayonsVente } from "./rayons";

/**
 * Each record is there for an edge: a parent category that doesn't exist, categories with nothing
 * active to sell, an inactive product, and two sizes of one model.
 */
const { produits, categories, modeles } = listesEssai({
  categories: [
    { _id: "boissons", nom: "Boissons" },
    { _id: "eaux", nom: "Eaux", parentId: "boissons" },
    { _id: "vides", nom: "Vides", parentId: "boissons" },
    { _id: "mode", nom: "Mode", parentId: "supprimee" },
    { _id: "rien", nom: "Rien" },
  ],
  produits: [
    { _id: "cafe", nom: "Café moulu", categorieId: "boissons", actif: true, codeBarre: "6001234" },
    { _id: "eau", nom: "Eau de café", categorieId: "eaux", actif: true },
    { _id: "vieux", nom: "Vieux café", categorieId: "rien", actif: false },
    { _id: "m", nom: "Robe M", categorieId: "mode", actif: true, variante: { modeleId: "robe" } },
    { _id: "l", nom: "Robe L", categorieId: "mode", actif: true, variante: { modeleId: "robe" } },
  ],
  modeles: [{ _id: "robe", actif: true }],
});
const actifs = produitsActifs(produits);
const ids = (liste: readonly { _id: string }[]) => liste.map(({ _id }) => _id);

test("a category counts its cards, with those of its own categories", () => {
  // "boissons" counts its coffee and the water of "eaux". The two dresses share one card, hence 1.
  // "mode" stands at the top as its parent is gone, while "vides" and "rien" don't appear.
  expect(
    rayonsVente(actifs, categories, modeles).map(({ categorie, compte, sousRayons }) => [
      categorie._id,
      compte,
      ids(sousRayons),
    ]),
  ).toEqual([
    ["boissons", 2, ["eaux"]],
    ["mode", 1, []],
  ]);
  expect(ids(produitsRayon(actifs, categories, "boissons"))).toEqual(["cafe", "eau"]);
});

test("a search finds the same whatever was typed before it", () => {
  // The order matters: texts grow, shrink and come back, so a result narrowed from the previous
  // search would show. "caf" must find the water again after "café m" had excluded it. A barcode
  // counts only whole, and an empty text gives back all active products.
  const textes = ["c", "cafe", "café m", "caf", "6001234", "600123", "6001234", "zz", "zzz", ""];
  expect(textes.map((texte) => ids(chercherProduits(actifs, texte)))).toEqual([
    ["cafe", "eau"],
    ["cafe", "eau"],
    ["cafe"],
    ["cafe", "eau"],
    ["cafe"],
    [],
    ["cafe"],
    [],
    [],
    ["cafe", "eau", "m", "l"],
  ]);
});
