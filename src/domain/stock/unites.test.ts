/*
 * Checks how quantities are worded with French units and packs, then how a delivery turns into
 * packaging counts and a deposit value. Plain inputs go in and exact texts or totals come out. In
 * the second test one delivery result is checked first, then valued against what went back.
 */
import { expect, it } from "vitest";
import type { Article } from "@/core/data/documents/catalogue";
import { emballagesRecus, valeurConsignesReception } from "./emballages";
import { enConditionnements, quantiteAvecUnite, texteQuantiteLot } from "./unites";

it("writes quantities as people say them", () => {
  const dits = [
    quantiteAvecUnite(1.5, "bouteille"),
    quantiteAvecUnite(-2, "bouteille"),
    quantiteAvecUnite(1234.567, "kg"),
  ];
  // Below 2 in absolute value the unit stays singular, so 1.5 does and -2 doesn't.
  expect(dits).toEqual(["1,5 bouteille", "-2 bouteilles", "1 234,567 kg"]);
  const unites = ["m", "m²", "ha", "btl", "colis", "jeu", "pneu", "rouleau", "bocal", "fût"];
  // The slice drops "109 ", leaving the unit alone. Words under three letters or without a vowel
  // stay unchanged, and "pneu" escapes the x that "jeu" takes.
  expect(unites.map((unite) => quantiteAvecUnite(109, unite).slice(4))).toEqual([
    "m",
    "m²",
    "ha",
    "btl",
    "colis",
    "jeux",
    "pneus",
    "rouleaux",
    "bocaux",
    "fûts",
  ]);
  // Agreement stops before "de" or a digit, but reaches every word of "petite boîte".
  expect(["sac de 50 kg", "petite boîte", "bidon 5 L"].map((unite) => quantiteAvecUnite(3, unite))).toEqual([
    "3 sacs de 50 kg",
    "3 petites boîtes",
    "3 bidons 5 L",
  ]);
  const casier = { nom: "casier", quantite: 24 };
  expect([23, 24, 25, 48.5].map((n) => enConditionnements(n, casier))).toEqual([
    null,
    "1 casier",
    "1 casier + 1",
    "2 casiers + 0,5",
  ]);
  const biere = { unite: "bouteille", conditionnement: { nom: "casier", quantite: 12 } } as Article;
  // 30 / 12 rounds to 3 packs, which make 36 and not 30, so only the units are told.
  expect([36, 30, 6].map((n) => texteQuantiteLot(n, biere))).toEqual([
    "3 casiers (36 bouteilles)",
    "30 bouteilles",
    "6 bouteilles",
  ]);
  expect(texteQuantiteLot(2.5)).toBe("2,5");
});

it("counts the packaging that a delivery brings, and the deposit it leaves", () => {
  const article = (_id: string, champs: Partial<Article>) => ({ _id, cout: 0, ...champs }) as Article;
  const articles = [
    article("biere", {
      emballageId: "vide",
      conditionnement: { nom: "casier", quantite: 24, emballageId: "casier" },
    }),
    article("vide", { consigne: true, cout: 50 }),
    article("casier", { consigne: true, cout: 1000 }),
    article("sirop", { emballageId: "biere" }),
  ];
  const livrer = (...quantites: number[]) =>
    emballagesRecus(
      quantites.map((quantite) => ({ articleId: "biere", quantite })),
      articles,
    );
  const recus = livrer(30);
  expect(Object.fromEntries(recus)).toEqual({
    vide: { recus: 30, entrent: 0 },
    casier: { recus: 1, entrent: 1 },
  });
  expect(livrer(23.9999999995).get("vide")?.recus).toBe(24);
  // The negative line takes nothing away, and 23.99 isn't near enough to 24 to round up.
  expect(livrer(23.99, -5).get("vide")?.recus).toBe(23);
  expect(emballagesRecus([{ articleId: "sirop", quantite: 3 }], articles).size).toBe(0);
  // (30 - 10) × 50 for the empties, plus 1 × 1000 for the crate.
  expect(valeurConsignesReception(recus, new Map([["vide", 10]]), articles)).toBe(2000);
  expect(valeurConsignesReception(new Map(), new Map([["casier", 2]]), articles)).toBe(-2000);
});
