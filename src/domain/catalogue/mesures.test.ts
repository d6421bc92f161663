/*
 * Covers the path of a measured quantity: read from typed text, written back with its unit,
 * priced, and shown for a part of a sold row. Readers give `undefined` for whatever they refuse,
 * so each test pairs accepted texts with refused ones on both sides of the limits.
 */
import { expect, it } from "vitest";
import { quantiteChoisie } from "./articleCompte";
import {
  formaterQuantiteMesure,
  libellePrixUnite,
  lirePoids,
  lireQuantiteMesure,
  montantPese,
} from "./mesures";

/**
 * The wrapper keeps the index that `map` passes from reaching the reader as a second argument.
 */
const lire = (textes: string[], lecture: (texte: string) => number | undefined) =>
  textes.map((texte) => lecture(texte));

it("reads weights in grams and kilograms, up to 100 kg", () => {
  expect(lire(["750g", "750 G", "0,75", "0.750kg", ",75"], lirePoids)).toEqual([
    0.75, 0.75, 0.75, 0.75, 0.75,
  ]);
  expect(lire(["1,5 kg", "100", "0,001"], lirePoids)).toEqual([1.5, 100, 0.001]);
  // "100,001" is well formed but too heavy. "9876543g" has seven digits where six are allowed,
  // "0,0005" has four decimals, and "1 2 3 4" becomes 1234 once its spaces are gone, a digit too
  // many.
  for (const refuse of ["", "0", "100,001", "9876543g", "0,0005", "1 2 3 4", "kg", "-1"])
    expect(lirePoids(refuse)).toBeUndefined();
});

it("reads measures with or without their unit", () => {
  const metres = (texte: string) => lireQuantiteMesure(texte, "m");
  // A typed unit is accepted but not converted: "2 litres" read in metres is 2.
  expect(lire(["12,5", "12.5 m", "12,5 M", "2 litres", "3,2 m²", "100000"], metres)).toEqual([
    12.5, 12.5, 12.5, 2, 3.2, 100000,
  ]);
  // "100001" passes the pattern and fails on the limit; the other texts but "0" have too many
  // decimals or a unit that the pattern lacks.
  for (const refuse of ["0", "0,005", "100001", "12,345", "12 kg"]) expect(metres(refuse)).toBeUndefined();
  expect(lireQuantiteMesure("750 g", "kg")).toBe(0.75);
});

it("writes quantities and prices per unit", () => {
  expect([
    formaterQuantiteMesure(0.75, "kg"),
    formaterQuantiteMesure(3.2, "m2"),
    formaterQuantiteMesure(1234.5, "l"),
  ]).toEqual(["0,750 kg", "3,2 m²", "1 234,5 L"]);
  expect(libellePrixUnite("500 F", "m")).toBe("500 F le mètre");
});

it("rounds the price of a quantity half up, decimals notwithstanding", () => {
  // 1250 × 0.75 = 937.5, which goes up to 938.
  expect(montantPese(1250, 0.75)).toBe(938);
  // 0.145 × 100 is a little under 14.5 in binary.
  expect(montantPese(100, 0.145)).toBe(15);
  expect(montantPese(1, 1.005)).toBe(1);
});

it("says how much of a sold row was chosen", () => {
  // One cut of 12.5 m at 450 the metre is a single piece of 5625, so choosing 1 means the whole
  // length.
  const fil = {
    nom: "Fil · 12,5 m",
    prix: 5625,
    qte: 1,
    poids: 12.5,
    mesure: { unite: "m", prix: 450 },
  } as const;
  // Here the metres are in `qte` and there is no `poids`, so choosing 1 means one metre.
  const duDevis = { ...fil, nom: "Fil", prix: 450, qte: 12.5, poids: undefined };
  const savon = { nom: "Savon", prix: 350, qte: 4 };
  expect([
    quantiteChoisie(fil, 0),
    quantiteChoisie(fil, 1),
    quantiteChoisie(duDevis, 1),
    quantiteChoisie(savon, 3),
  ]).toEqual(["0", "12,5 m", "1 m", "3"]);
});
