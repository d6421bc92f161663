/*
 * Checks how sales and losses are ranked and grouped for the analysis, using made-up articles.
 * Each one costs 10, so the expected values are the quantities times ten.
 */
import { expect, it } from "vitest";
import type { Categorie } from "@/core/data/documents/catalogue";
import type { AnalyseArticle } from "@/domain/stock/rotation";
import { classerVentes, plusPerdus, ventesParCategorie } from "./syntheses";

/**
 * Only the fields that the summaries read are filled in, hence the cast. The name serves as
 * identifier too.
 */
const analyse = (nom: string, ventes: number, pertes = 0) =>
  ({ ventes, pertes, etat: { cout: 10, article: { _id: nom, nom } } }) as unknown as AnalyseArticle;

it("tells the few articles that make most of the sales from the others", () => {
  const analyses = [analyse("riz", 60), analyse("sel", 0), analyse("huile", 30), analyse("sucre", 10)];
  const { classes, parts } = classerVentes(analyses);
  expect([...classes]).toEqual([
    ["riz", "A"],
    ["sel", "C"],
    ["huile", "A"],
    ["sucre", "B"],
  ]);
  // Sales at cost are 600, 0, 300 and 100, so A holds 900 of 1000 with two articles. The unsold
  // one still counts in C, with no weight.
  expect(parts.map(({ valeur, articles }) => [valeur, articles])).toEqual([
    [0.9, 2],
    [0.1, 1],
    [0, 1],
  ]);
  expect(classerVentes([analyse("sel", 0)]).parts).toEqual([]);
});

it("groups sales under main categories, and the small ones together", () => {
  const categories = [{ _id: "boissons", nom: "Boissons" }] as Categorie[];
  const classer = ({ _id }: { _id: string }) =>
    _id.startsWith("b")
      ? { cle: `c:${_id}`, libelle: `Boissons › ${_id}`, rang: 0, categorieId: _id, principaleId: "boissons" }
      : { cle: `f:${_id}`, libelle: _id, rang: 1 };
  // Quantities run from 10 down to 4, so values run from 100 to 40.
  const autres = ["f1", "f2", "f3", "f4", "f5", "f6", "f7"].map((nom, rang) => analyse(nom, 10 - rang));
  const groupes = ventesParCategorie(
    [analyse("biere", 20), analyse("b2", 5), analyse("f0", 0), ...autres],
    categories,
    classer,
  );
  // Drinks add up to 200 + 50. Six groups are named, then f6 and f7 make 50 + 40 = 90, placed last
  // although f5 is smaller. The unsold f0 appears nowhere.
  expect(groupes.map(({ nom, valeur }) => `${nom} ${valeur}`)).toEqual([
    "Boissons 250",
    "f1 100",
    "f2 90",
    "f3 80",
    "f4 70",
    "f5 60",
    "Autres 90",
  ]);
});

it("puts first what losses cost most", () => {
  // 2.25 lost at 10 makes 22.5, rounded to 23.
  const perdus = plusPerdus([analyse("riz", 9, 1), analyse("sel", 0), analyse("huile", 0, 2.25)]);
  expect(perdus.map(({ analyse: { etat }, valeur }) => [etat.article.nom, valeur])).toEqual([
    ["huile", 23],
    ["riz", 10],
  ]);
});
