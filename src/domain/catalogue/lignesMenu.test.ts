/*
 * Builds one small catalogue and checks the order of its rows, its list of brands and what the
 * filters keep of it. Both tests share the same rows, computed once.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { filtrerMenu, lignesMenu, marquesProduits } from "./lignesMenu";

/**
 * Two references lead nowhere on purpose of the cases below: the model of Jupe · S and the
 * category of Perdu are not in these lists.
 */
const { categories, produits, modeles } = listesEssai({
  categories: [
    { _id: "mode", nom: "Mode" },
    { _id: "boissons", nom: "Boissons" },
    { _id: "eaux", nom: "Eaux", parentId: "boissons" },
    { _id: "vide", nom: "Vide" },
  ],
  produits: [
    { _id: "cafe", nom: "Café moulu", categorieId: "boissons", marque: " Nectar ", codeBarre: "6001" },
    { _id: "eau", nom: "Eau plate", categorieId: "eaux", marque: "Source" },
    { _id: "m", nom: "Robe · M", categorieId: "mode", codeBarre: "2901", variante: { modeleId: "robe" } },
    { _id: "l", nom: "Robe · L", categorieId: "mode", variante: { modeleId: "robe" } },
    { _id: "seule", nom: "Jupe · S", categorieId: "mode", variante: { modeleId: "supprime" } },
    { _id: "perdu", nom: "Perdu", categorieId: "supprimee" },
  ],
  modeles: [{ _id: "robe", nom: "Robe d’été", categorieId: "mode" }],
});
const lignes = lignesMenu(categories, produits, modeles);

test("the catalogue stands in the order of its categories, each model in place of its variants", () => {
  // Jupe · S keeps a row of its own because its model is unknown. Perdu has no category to stand
  // in, and Vide has nothing to show, so neither appears.
  expect(lignes.map(({ rayon, cle, variantes }) => [rayon, cle, variantes?.length])).toEqual([
    ["Mode", "robe", 2],
    ["Mode", "seule", undefined],
    ["Boissons", "cafe", undefined],
    ["Boissons › Eaux", "eau", undefined],
  ]);
  expect(marquesProduits(produits)).toEqual(["Nectar", "Source"]);
});

// The code 2901 belongs to a variant, yet finds the row of its model.
test.each([
  ["boissons", "", "", ["cafe", "eau"]],
  ["eaux", "", "", ["eau"]],
  ["", "Nectar", "", ["cafe"]],
  ["", "", " cafe ", ["cafe"]],
  ["", "", "6001", ["cafe"]],
  ["", "", "ete", ["robe"]],
  ["", "", "2901", ["robe"]],
  ["mode", "", "eau", []],
])("category « %s », brand « %s », search « %s »", (categorieId, marque, recherche, trouves) => {
  const filtre = { categorieId, marque, recherche };
  expect(filtrerMenu(lignes, categories, filtre).map(({ cle }) => cle)).toEqual(trouves);
});
