/*
 * Checks how discounts are spread over the lines of a bill, down to the rounding. The first two
 * tests pin the arithmetic underneath: splitting an amount by value, and pricing some units out of
 * a group. The table then runs whole bills through prixPayes, comparing what is left on each line
 * and balancing the discounts against the total.
 */
import { expect, test } from "vitest";
import { sommeDe } from "@/core/data/listes";
import { prixPart, prixPayes, type RemisePortee, repartir } from "./prixPayes";

const ligne = (_id: string, prix: number, qte = 1) => ({ _id, prix, qte });
type Remise = RemisePortee<ReturnType<typeof ligne>>;
const unites = (ligneId: string, qte: number) => ({ lignes: [{ ligneId, qte }] });

test("shares add up to an amount, none of them above its value", () => {
  expect(repartir(100, [1, 1, 1])).toEqual([1, 1, 1]);
  // The rounding error moves on to the next share: 6 000 of 9 000 takes 667, then 3 000 of the
  // remaining 3 000 takes all 333 left. Zero and negative values get nothing and don't count in
  // the total.
  expect(repartir(1_000, [6_000, 0, 3_000, -500])).toEqual([667, 0, 333, 0]);
  for (const montant of [0, 1, 7, 99, 1_234]) {
    const valeurs = [333, 333, 333, 1, 900];
    const parts = repartir(montant, valeurs);
    expect(sommeDe(parts, (part) => part)).toBe(montant);
    expect(parts.every((part, i) => part >= 0 && part <= (valeurs[i] ?? 0))).toBe(true);
  }
});

test("units cost together what they cost one after the other, and nothing beyond those that money pays", () => {
  const cout = { qte: 3, montant: 1_000 };
  // Each price is a difference of rounded running totals, 333, 667 then 1 000, so the middle unit
  // bears the extra 1. A fourth unit is past the quantity and adds 0.
  expect([0, 1, 2, 3].map((deja) => prixPart(cout, 1, deja))).toEqual([333, 334, 333, 0]);
  // No units returns the amount before any division by the quantity.
  expect(prixPart({ qte: 0, montant: 0 }, 2)).toBe(0);
});

// Discounts are listed out of turn on purpose, as their kind decides the order. For four "coupe":
// the multi-buy leaves 6 000 on three and 3 000 on one, 10% takes 600 and 300, then the session
// pays the 2 700 of the single one, leaving 3 units at 5 400.
test.each<[string, ReturnType<typeof ligne>[], Remise[], Record<string, [qte: number, montant: number]>]>([
  [
    "half off a dress is for the dress alone",
    [ligne("robe", 10_000), ligne("sac", 6_000)],
    [{ montant: 5_000, taux: 50, lignes: ["robe"] }],
    { robe: [1, 5_000], sac: [1, 6_000] },
  ],
  [
    "half off three beers sold for 1 500 is half of 1 500",
    [ligne("biere", 650, 4)],
    [
      { montant: 1_300, taux: 50, lignes: ["biere"] },
      { montant: 450, lot: unites("biere", 3) },
    ],
    { biere: [4, 1_075] },
  ],
  [
    "a session pays what is left of its unit, first of those sold alone",
    [ligne("coupe", 3_000, 4), ligne("robe", 7_000)],
    [
      { montant: 3_000, forfait: unites("coupe", 1) },
      { montant: 1_000, taux: 10, lignes: ["coupe"] },
      { montant: 3_000, lot: unites("coupe", 3) },
    ],
    { coupe: [3, 5_400], robe: [1, 7_000] },
  ],
  [
    "a session pays a unit of a multi-buy when none is sold alone",
    [ligne("coupe", 3_000, 2)],
    [
      { montant: 1_000, lot: unites("coupe", 2) },
      { montant: 3_000, forfait: unites("coupe", 1) },
    ],
    { coupe: [1, 2_500] },
  ],
  [
    "discounts on the bill come last, each on what the one before has left",
    [ligne("coupe", 4_000), ligne("pain", 500, 2), ligne("riz", 1_000)],
    [
      { montant: 600, taux: 10 },
      { montant: 900 },
      { montant: 4_000, forfait: unites("coupe", 1) },
      { montant: 500, taux: 50, vise: ({ _id }) => _id === "riz" },
    ],
    { coupe: [0, 0], pain: [2, 450], riz: [1, 225] },
  ],
  [
    "a part falls with what it is for, and never exceeds what was granted",
    [ligne("pain", 500), ligne("riz", 1_000)],
    [
      { montant: 100, taux: 50, lignes: ["pain"] },
      { montant: 900, taux: 50, lignes: ["riz"] },
    ],
    { pain: [1, 400], riz: [1, 500] },
  ],
  [
    "a sum never takes more than what it is for",
    [ligne("pain", 500), ligne("riz", 1_000)],
    [{ montant: 800, lignes: ["pain", "absent"] }],
    { pain: [1, 0], riz: [1, 1_000] },
  ],
])("%s", (_nom, lignes, remises, attendus) => {
  const { lignes: payees, remises: prises } = prixPayes(lignes, remises);
  const couts = [...payees].map(([id, { qte, montant }]) => [id, [qte, montant]]);
  expect(Object.fromEntries(couts)).toEqual(attendus);
  const brut = sommeDe(lignes, ({ prix, qte }) => prix * qte);
  const net = sommeDe([...payees.values()], ({ montant }) => montant);
  // What a session pays counts as a discount too, so the parts must match the whole drop exactly,
  // without a unit lost to rounding.
  expect(
    sommeDe(
      [...prises.values()].flatMap((parts) => [...parts.values()]),
      (montant) => montant,
    ),
  ).toBe(brut - net);
});
