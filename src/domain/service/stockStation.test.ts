/*
 * Checks the stock view of a station: the level, wording and gauge of its products, the
 * ingredients and counters, the search and the order by urgency. One data set serves every test
 * and is read through `lire`, which takes sales as complete unless told otherwise. The expected
 * figures follow from the counts in `ARTICLES`, a threshold of 6 and the recipes.
 */
import { expect, test } from "vitest";
import type { Produit } from "@/core/data/documents/catalogue";
import { listesEssai } from "@/core/data/listesEssai";
import { correspondStock, stockStation } from "./stockStation";

const ARTICLES = { biere: 12, basse: 3, vide: 0, rhum: 5, menthe: 40, casier: 2, retire: 9 };
/**
 * Reads "rhum:2 menthe:5" as two components. Without the filter, an empty recipe would give one
 * component with an empty id.
 */
const composition = (recette: string) =>
  recette
    .split(" ")
    .filter(Boolean)
    .map((part) => {
      const [articleId = "", quantite] = part.split(":");
      return { articleId, quantite: Number(quantite) };
    });
/**
 * `champs` comes last, so a case can replace the category or the state set here.
 */
const produit = (nom: string, recette: string, champs: Partial<Produit> = {}): Partial<Produit> => ({
  _id: nom,
  nom,
  actif: true,
  categorieId: "cocktails",
  composition: composition(recette),
  ...champs,
});

/**
 * The menu, the inactive product and the dish of the kitchen are there to be left out of the bar.
 * "casier" is returnable and "retire" is withdrawn, so neither may appear among the ingredients.
 */
const donnees = listesEssai({
  categories: [
    { _id: "boissons", nom: "Boissons", station: "bar" },
    { _id: "cocktails", nom: "Cocktails", station: "bar", parentId: "boissons" },
    { _id: "plats", nom: "Plats", station: "cuisine" },
  ],
  articles: Object.keys(ARTICLES).map((id) => ({
    _id: id,
    nom: id,
    unite: "bouteille",
    seuil: 6,
    actif: id !== "retire",
    ...(id === "casier" && { consigne: true as const }),
  })),
  inventaires: [
    { lignes: Object.entries(ARTICLES).map(([articleId, compte]) => ({ articleId, compte })) as never[] },
  ],
  produits: [
    produit("Bière", "biere:1", { categorieId: "boissons" }),
    produit("Bière basse", "basse:1", { categorieId: "boissons" }),
    produit("Bière vide", "vide:1", { categorieId: "boissons" }),
    produit("Formule", "biere:1", { formule: true }),
    produit("Ancien", "biere:1", { actif: false }),
    produit("Mojito", "rhum:2 menthe:5 casier:1"),
    produit("Planteur", "rhum:6"),
    produit("Sans recette", ""),
    produit("Thé retiré", "retire:1"),
    produit("Ti-punch", "menthe:4"),
    produit("Poulet", "", { categorieId: "plats" }),
  ],
  ruptures: [{ produitId: "Ti-punch" }],
});
const lire = (vue: Partial<Parameters<typeof stockStation>[1]>) =>
  stockStation(donnees, { complet: true, ...vue });

test("each product of a station tells what is left of it", () => {
  const { lignes, ingredients, alertes, ruptures } = lire({ station: "bar" });
  // The gauge is full at twice the threshold: 3 of 12 gives 0.25. Rum limits the Mojito to 2
  // portions (5 for 2 each) where mint would allow 8, and 5 is too little for one Planteur.
  // Ti-punch keeps its 10 portions although it is declared out.
  expect(
    lignes.map(({ produit, categorie, reste, niveau, jauge }) => [
      produit.nom,
      categorie,
      reste,
      niveau,
      jauge,
    ]),
  ).toEqual([
    ["Bière", "Boissons", "12 bouteilles", "ok", 1],
    ["Bière basse", "Boissons", "3 bouteilles", "bas", 0.25],
    ["Bière vide", "Boissons", "0 bouteille", "epuise", 0],
    ["Mojito", "Boissons › Cocktails", "2 portions possibles", "bas", undefined],
    ["Planteur", "Boissons › Cocktails", "0 portion possible", "epuise", undefined],
    ["Sans recette", "Boissons › Cocktails", undefined, "nonSuivi", undefined],
    ["Thé retiré", "Boissons › Cocktails", undefined, "nonSuivi", undefined],
    ["Ti-punch", "Boissons › Cocktails", "10 portions possibles", "rupture", undefined],
  ]);
  expect(lignes[3]?.principaleId).toBe("boissons");
  // The beers are sold as they are, so they are products here and not ingredients.
  expect(ingredients.map(({ article }) => article.nom)).toEqual(["menthe", "rhum"]);
  // Two low and two exhausted rows; Ti-punch counts as a shortage alone.
  expect([alertes, ruptures]).toEqual([4, 1]);
});

test("while sales of the past are missing, only what has run out is told", () => {
  const { lignes, ingredients, alertes, ruptures } = lire({ station: "bar", complet: false });
  // Ti-punch loses its portions here: its level is first hidden as uncertain, then replaced by the
  // declared shortage.
  expect(lignes.map(({ produit, reste, niveau }) => [produit.nom, niveau, reste])).toEqual([
    ["Bière", "attendu", undefined],
    ["Bière basse", "attendu", undefined],
    ["Bière vide", "epuise", "0 bouteille"],
    ["Mojito", "attendu", undefined],
    ["Planteur", "epuise", "0 portion possible"],
    ["Sans recette", "nonSuivi", undefined],
    ["Thé retiré", "nonSuivi", undefined],
    ["Ti-punch", "rupture", undefined],
  ]);
  expect([ingredients.length, alertes, ruptures]).toEqual([0, 2, 1]);
});

test("a product is found by its name or its category, with or without accents", () => {
  const trouver = (texte: string) =>
    lire({ station: "bar" }).lignes.flatMap((ligne) =>
      correspondStock(ligne, texte) ? ligne.produit.nom : [],
    );
  // Case, accents and surrounding spaces make no difference.
  expect(trouver(" biere BÂSSE ")).toEqual(["Bière basse"]);
  expect(trouver("cocktaïls")).toHaveLength(5);
});

test("the whole menu begins with what runs out", () => {
  const { lignes, ingredients } = lire({ tri: "urgence", ingredients: false });
  // Rows of equal urgency keep the order of their categories, and without a station the kitchen's
  // dish is listed too.
  expect(lignes.map(({ produit }) => produit.nom)).toEqual([
    "Bière vide",
    "Planteur",
    "Ti-punch",
    "Bière basse",
    "Mojito",
    "Bière",
    "Sans recette",
    "Thé retiré",
    "Poulet",
  ]);
  expect(ingredients).toEqual([]);
});
