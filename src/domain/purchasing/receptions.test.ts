/*
 * Checks how deliveries are set beside their purchase order and the supplier's invoices. Small
 * lists go through registreReceptions, and the cases read the rows that come back. These are
 * newest first, so expected values run opposite to the order in which the movements are written.
 * Quantities add up over the deliveries of one order, while prices are compared line by line.
 */
import { describe, expect, it } from "vitest";
import type { LigneBonCommande, LigneMouvement } from "@/core/data/documents/stock";
import { listesEssai } from "@/core/data/listesEssai";
import { receptionAvecEcarts, referenceLivraison, registreReceptions } from "./receptions";

const AUJOURDHUI = "2027-03-12";

/** What the ledger says of the deliveries of one order, newest first. */
function livrer(commandees: LigneBonCommande[], ...livraisons: LigneMouvement[][]) {
  const donnees = listesEssai({
    articles: [{ _id: "casier", consigne: true }],
    bons: [{ _id: "bon", numero: "BC-1", fournisseur: "Dépôt", lignes: commandees }],
    mouvements: livraisons.map((lignes) => ({ nature: "reception", bonId: "bon", lignes })),
  });
  return registreReceptions(donnees, AUJOURDHUI);
}

describe("a delivery beside its order", () => {
  // With 6 and then 4 of 10, the first delivery is 4 short and the second completes the order; the
  // later state is listed first. In the mixed case the 2 too many of one article decide before the
  // 4 missing of the other.
  it.each([
    ["in two times", [[6], [4]], ["complete", "partielle"]],
    ["too much", [[12]], ["trop"]],
    ["too much of one, not enough of the other", [[12, 1]], ["trop"]],
    [
      "by tenths that add up",
      [[9.7], [0.1], [0.1], [0.1]],
      ["complete", "partielle", "partielle", "partielle"],
    ],
  ])("%s", (_cas, livraisons, etats) => {
    const commandees = [{ articleId: "a", quantite: 10 }];
    // The second article is ordered only where the case delivers it; otherwise 10 of the first
    // could never complete the order.
    if (livraisons[0]!.length > 1) commandees.push({ articleId: "b", quantite: 5 });
    const registre = livrer(
      commandees,
      ...livraisons.map((recus) => recus.map((quantite, i) => ({ articleId: "ab"[i]!, quantite }))),
    );
    expect(registre.map(({ livraison }) => livraison)).toEqual(etats);
    expect(registre.map(receptionAvecEcarts)).toEqual(etats.map((etat) => etat === "trop"));
  });

  it("tells prices that differ by more than a fiftieth, and what nobody ordered", () => {
    // Each pair is the planned price, then the paid one. 1020 is exactly 2% above 1000 and passes,
    // 1021 gives 0.021. A planned price of 0 or a missing price leaves nothing to compare.
    const prix = [
      [1000, 1020],
      [1000, 1021],
      [1000, 900],
      [0.5, 0.51],
      [0, 700],
      [undefined, 700],
      [1000, undefined],
    ] as const;
    // The value is 1020 + 1021 + 900 + 1 + 700 + 700 + 0 for the pairs, 0.51 being rounded to 1,
    // plus 2 × 50 for the unordered article: 4442.
    const [livree] = livrer(
      prix.map(([cout], i) => ({ articleId: `${i}`, quantite: 1, cout })),
      [
        ...prix.map(([, cout], i) => ({ articleId: `${i}`, quantite: 1, cout })),
        { articleId: "imprevu", quantite: 2, cout: 50 },
        { articleId: "casier", quantite: 1 },
      ],
    );
    expect(livree?.lignes.map(({ ecartPrix }) => ecartPrix)).toEqual([
      undefined,
      0.021,
      -0.1,
      ...Array(6).fill(undefined),
    ]);
    // The case that bottles come in is on no order, and no article more.
    expect(livree).toMatchObject({
      ecartsPrix: 2,
      horsBon: 1,
      livraison: "complete",
      valeur: 4442,
      articles: prix.length + 1,
    });
    // Lines are counted, not pieces: 4 cases alone make 1.
    expect(livrer([], [{ articleId: "casier", quantite: 4 }])).toMatchObject([{ articles: 1 }]);
  });
});

it("asks for the invoice of what was bought from somebody, until one is entered", () => {
  const lignes = [{ articleId: "a", quantite: 3, cout: 333.5 }];
  const donnees = listesEssai({
    bons: [{ _id: "bon", numero: "BC-1", fournisseur: "Dépôt", lignes: [] }],
    mouvements: [
      { _id: "inconnu", nature: "reception", lignes },
      { _id: "sansPrix", nature: "reception", fournisseur: "Awa", lignes: [{ articleId: "a", quantite: 3 }] },
      {
        _id: "bonParti",
        nature: "reception",
        bonId: "parti",
        fournisseur: " Awa ",
        reference: "BL-7",
        lignes,
      },
      { _id: "duBon", nature: "reception", bonId: "bon", fournisseur: " ", reference: "BC-1", lignes },
      { _id: "facturee", nature: "reception", bonId: "bon", reference: "BL-9", lignes },
      { _id: "perte", nature: "perte", fournisseur: "Awa", lignes },
    ],
    facturesFournisseurs: [
      { receptionId: "facturee", numero: "F1" },
      { receptionId: "facturee", numero: "F2" },
      { numero: "F3" },
    ],
  });
  const registre = registreReceptions(donnees, AUJOURDHUI);
  // 3 × 333.5 is 1000.5, rounded to 1001. An invoice is awaited only with a supplier, a value
  // above 0 and none entered yet. A blank supplier falls back to the order's, and a reference
  // equal to the order's number is left out.
  expect(
    registre.map((r) => [r.mouvement._id, r.fournisseur, r.valeur, r.aFacturer, referenceLivraison(r)]),
  ).toEqual([
    ["facturee", "Dépôt", 1001, false, "BL-9"],
    ["duBon", "Dépôt", 1001, true, undefined],
    ["bonParti", "Awa", 1001, true, "BL-7"],
    ["sansPrix", "Awa", 0, false, undefined],
    ["inconnu", "", 1001, false, undefined],
  ]);
  expect(registre[0]?.facture?.numero).toBe("F2");
  expect(registre[2]?.bon).toBeUndefined();
});
