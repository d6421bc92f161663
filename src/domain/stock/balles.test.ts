/*
 * Checks which bale each sale is credited to and the figures drawn from it. Records are built by
 * small helpers around days of one month, then passed through the same selector as the store's
 * lists. Attribution rests on the order of opening, sale and closing instants, so the day numbers
 * carry the meaning of each case.
 */
import { describe, expect, it } from "vitest";
import type { Balle, FinBalle } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Retour } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { bilanBalles, numeroBalle, prixPourRentrer } from "./balles";

/**
 * The day is padded to two digits because instants are compared as text.
 */
const le = (jour: number) => `2027-03-${String(jour).padStart(2, "0")}T10:00:00.000Z`;
const balle = (id: string, categorieId: string, jour: number, champs: Partial<Balle> = {}) =>
  ({ _id: id, numero: id, categorieId, creeLe: le(jour), cout: 10_000, ...champs }) as Balle;
/**
 * A closing carries its own totals, so 700 in an expected result means the frozen figure was used
 * rather than a sum of sales.
 */
const close = (balleId: string, jour: number) =>
  ({ balleId, creeLe: le(jour), ca: 700, pieces: 1 }) as FinBalle;
const vente = (produitId: string, jour: number, prix: number, champs: Partial<Ligne> = {}) => ({
  produitId,
  creeLe: le(jour),
  prix,
  qte: 1,
  ...champs,
});

const catalogue = {
  categories: [{ _id: "friperie" }, { _id: "jeans", parentId: "friperie" }],
  produits: [
    { _id: "chemise", categorieId: "friperie" },
    { _id: "jean", categorieId: "jeans" },
  ],
};

type Ventes = Parameters<typeof listesEssai>[0];
const ca = (listes: Ventes) =>
  Object.fromEntries(bilanBalles(listesEssai({ ...catalogue, ...listes })).map((b) => [b.balle._id, b.ca]));

describe("the sales of a bale", () => {
  it("count from its opening, less what was cancelled or came back", () => {
    // The sale of the 4th precedes the opening, and the cancelled and attached lines are skipped.
    // What is left is 1,000 plus two of the three pieces at 2,000, so 5,000 for 3 pieces: half the
    // cost of 10,000, and an average of 1,667.
    const lignes = [
      vente("chemise", 4, 500),
      vente("chemise", 5, 1000),
      vente("chemise", 6, 2000, { _id: "l:3", qte: 3 }),
      vente("chemise", 6, 9000, { _id: "l:non" }),
      vente("chemise", 6, 9000, { parentId: "l:3" }),
    ];
    const annulations = [{ ligneId: "l:non" } as Annulation];
    const retours = [{ lignes: [{ ligneId: "l:3", qte: 1 }] } as Retour];
    const balles = [balle("B1", "friperie", 5, { pieces: 10 })];
    const [bilan] = bilanBalles(listesEssai({ ...catalogue, balles, lignes, annulations, retours }));
    expect(bilan).toMatchObject({
      ca: 5000,
      pieces: 3,
      part: 0.5,
      benefice: -5000,
      restantes: 7,
      moyen: 1667,
    });
    // 5,000 still to recover over 7 pieces is 714.3, rounded up so that selling them all covers
    // the cost.
    expect(prixPourRentrer(bilan!)).toBe(715);
  });

  it.each<[string, Ventes, Record<string, number>]>([
    ["a main category sells for its sub-categories", { balles: [balle("B1", "friperie", 1)] }, { B1: 3 }],
    [
      "a sub-category with a bale of its own sells for that one from then on",
      { balles: [balle("B1", "friperie", 1), balle("B2", "jeans", 3)] },
      { B1: 1, B2: 2 },
    ],
    [
      "what a closed bale has sold counts for no other",
      { balles: [balle("B1", "friperie", 1), balle("B2", "jeans", 3)], finsBalles: [close("B2", 5)] },
      { B1: 2, B2: 700 },
    ],
    [
      "a new bale takes over at the very moment that the one before is closed",
      { balles: [balle("B1", "jeans", 1), balle("B2", "jeans", 4)], finsBalles: [close("B1", 4)] },
      { B1: 700, B2: 2 },
    ],
  ])("%s", (_, listes, attendu) => {
    // Each sale is worth 1, so an open bale's total is the number of sales credited to it. In the
    // third case the sale of the 4th belongs to B2, closed on the 5th, and is not handed back to
    // B1. In the last one, closing and opening share the instant of a sale, which goes to the new
    // bale.
    const lignes = [vente("jean", 2, 1), vente("jean", 4, 1), vente("jean", 6, 1)];
    expect(ca({ ...listes, lignes })).toEqual(attendu);
  });
});

it("a new bale is numbered after the highest one", () => {
  expect(numeroBalle([balle("B-001", "", 1), balle("B-007", "", 2)])).toBe("B-008");
});
