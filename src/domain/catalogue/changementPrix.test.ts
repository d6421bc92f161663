/*
 * Checks how one price moves by a percentage or an amount, which changes are accepted, and how a
 * whole tariff follows. The helper below builds the change that the three tests share, with
 * wholesale prices included unless a test switches them off.
 */
import { expect, test } from "vitest";
import {
  appliquerChangementPrix,
  type ChangementPrix,
  changementPrixValide,
  memesPrix,
  prixApresChangement,
} from "./changementPrix";

const changement = (
  sens: "+" | "-",
  valeur: number,
  arrondi = 25,
  unite: "%" | "F" = "%",
): ChangementPrix => ({
  sens: sens === "+" ? "hausse" : "baisse",
  valeur,
  unite,
  arrondi,
  gros: true,
});

// Rounding comes last, on the changed price: 1030 plus 10 % is 1133, or 45.32 steps of 25, so
// 1125. The last two rows pin the limit set by the old price: 120 plus 5 % is 126, which rounds to
// 100, and 120 is kept.
test.each([
  ["+10 %", 1000, changement("+", 10), 1100],
  ["+10 %, rounded down", 1030, changement("+", 10), 1125],
  ["-10 %", 1030, changement("-", 10), 925],
  ["+150 F", 1000, changement("+", 150, 100, "F"), 1200],
  ["a half goes up", 1000, changement("+", 1.25), 1025],
  ["at least one step", 150, changement("-", 90, 100), 100],
  ["a fall larger than the price", 300, changement("-", 500, 50, "F"), 50],
  ["free", 0, changement("+", 100, 25, "F"), 0],
  ["a rise that rounding would make a fall", 120, changement("+", 5, 100), 120],
  ["a fall that rounding would make a rise", 50, changement("-", 10, 100), 50],
])("new price: %s", (_, prix, change, attendu) => {
  expect(appliquerChangementPrix(prix, change)).toBe(attendu);
});

test("a change of nothing, of more than the price or of six times is not one", () => {
  const changements = [
    changement("+", 0),
    changement("-", 90),
    changement("-", 91),
    changement("+", 500),
    changement("+", 600),
    changement("+", 600, 25, "F"),
  ];
  expect(changements.map(changementPrixValide)).toEqual([false, true, false, true, false, true]);
});

test("wholesale prices and cartons follow when they are asked to", () => {
  const ciment = {
    prix: 1000,
    prixGros: { demiGros: { prix: 800, aPartirDe: 10 } },
    unitesVente: [{ id: "u1", nom: "Carton", quantite: 12, prix: 10_800 }],
  };
  // Each price is rounded by itself: 880 becomes 875 and 11 880 becomes 11 875. The threshold of
  // 10 pieces and the carton's 12 are not prices and stay.
  const apres = prixApresChangement(ciment, changement("+", 10));
  expect(apres).toEqual({
    prix: 1100,
    prixGros: { demiGros: { prix: 875, aPartirDe: 10 } },
    unitesVente: [{ id: "u1", nom: "Carton", quantite: 12, prix: 11_875 }],
  });
  expect(prixApresChangement(ciment, { ...changement("+", 10), gros: false })).toEqual({
    ...ciment,
    prix: 1100,
  });
  expect([memesPrix(ciment, apres), memesPrix(ciment, { ...ciment })]).toEqual([false, true]);
});
