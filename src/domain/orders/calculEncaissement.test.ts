/*
 * Checks how a bill stands while it is being paid, what a cashier's entry comes to, and how the
 * numeric pad edits an amount. `etatAddition` gives what remains and the articles left to pay, and
 * `calculerEncaissement` takes these with the entry. Most tests feed the first into the second, so
 * a change in how discounts are shared among lines shows up in both. Amounts are whole numbers of
 * the smallest unit.
 */
import { expect, test } from "vitest";
import type { Paiement } from "@/core/data/documents/ventes";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import {
  calculerEncaissement,
  etatAddition,
  type SaisieEncaissement,
  taperMontant,
} from "./calculEncaissement";

/**
 * Each row of the table below overrides only what it is about; two people and no share settled is
 * the starting point for splitting.
 */
const SAISIE: SaisieEncaissement = {
  facon: "montant",
  especes: true,
  quantites: {},
  personnes: 2,
  partsReglees: 0,
};

/**
 * Lines come to 3 × 1,500 + 1.5 × 2,333, rounded to 8,000 in all. The discount leaves 7,500 and
 * the first payment 6,000, with one unit of l1 already paid.
 */
const magasin = listesEssai({
  commandes: [{ _id: "c1", tableId: "table:1" }],
  lignes: [
    { _id: "l1", commandeId: "c1", prix: 1_500, qte: 3 },
    { _id: "l2", commandeId: "c1", prix: 2_333, qte: 1.5 },
  ],
  remises: [{ commandeId: "c1", montant: 500 }],
  paiements: [{ _id: "p1", commandeId: "c1", montant: 1_500, articles: [{ ligneId: "l1", qte: 1 }] }],
});

test("a payment that the store doesn't show yet counts once, whether or not it has arrived", () => {
  const nouveau = documentEssai<Paiement>({
    _id: "p2",
    commandeId: "c1",
    montant: 3_500,
    articles: [{ ligneId: "l2", qte: 1.5 }],
  });
  expect(etatAddition(magasin, "c1")).toMatchObject({ net: 7_500, paye: 1_500, reste: 6_000 });

  // The same payment is first passed only as just recorded, then also found in the store. It is
  // matched by `_id`, so both give 1,500 + 3,500 = 5,000 paid.
  const avant = etatAddition(magasin, "c1", [nouveau]);
  const apres = etatAddition({ ...magasin, paiements: [...magasin.paiements, nouveau] }, "c1", [nouveau]);
  for (const etat of [avant, apres]) {
    expect(etat).toMatchObject({ net: 7_500, paye: 5_000, reste: 2_500 });
    expect(etat.aPayer.map(({ ligne, qte }) => [ligne._id, qte])).toEqual([["l1", 2]]);
    expect(etat.paiements).toHaveLength(2);
  }
});

test("what joins a bill after its ticket is sold alone, and nobody is asked to choose what a menu holds", () => {
  const vendu = { commandeId: "c1", montant: 9_000 };
  // The ticket sold 9,000 of the 11,000, which leaves 2,000 to sell. The payment names no
  // articles, so "vendue" can still be chosen, while the dessert costs 0 and is dropped.
  const tickets = [{ commandeId: "c1", commandes: ["c1"], lignes: [], brut: 9_000, remise: 0, net: 9_000 }];
  const lignes = [
    { _id: "vendue", commandeId: "c1", prix: 9_000, qte: 1 },
    { _id: "menu", commandeId: "c1", prix: 2_000, qte: 1, formule: true as const },
    { _id: "dessert", commandeId: "c1", prix: 0, qte: 1, parentId: "menu" },
  ];
  const { commandes } = magasin;
  const donnees = { ...listesEssai({ lignes, tickets, paiements: [vendu] }), commandes };
  const etat = etatAddition(donnees, "c1");
  expect(etat).toMatchObject({ net: 11_000, reste: 2_000, aVendre: 2_000 });
  expect(etat.aPayer.map(({ ligne }) => ligne._id)).toEqual(["vendue", "menu"]);
  // An article of the cart counts before it is written.
  const totaux = { ...etat, net: 11_500 };
  // The coffee is not in the store, so the totals passed with it apply: 2,000 + 11,500 − 11,000 =
  // 2,500 to sell.
  const enRoute = { lignes: [{ ...donnees.lignes[0]!, _id: "cafe", prix: 500 }], totaux };
  expect(etatAddition(donnees, "c1", [], enRoute).aVendre).toBe(2_500);
});

// Shares round up: 10,001 for two gives 5,001. A tip counts only when the payment settles the
// bill, so 20,000 − 13,500 − 500 gives 6,000 back. The discount leaves about 1,407 for a unit of
// l1 and 3,281 for l2. All the articles left come to slightly more than 6,000, because the first
// payment gave 1,500 for a discounted unit, hence the cap at what remains.
test.each<[string, Partial<SaisieEncaissement>, number, object]>([
  ["exact cash", { montant: 13_500, remis: 13_500 }, 13_500, { montant: 13_500, rendu: 0, excedent: 0 }],
  ["change", { montant: 13_500, remis: 20_000 }, 13_500, { montant: 13_500, rendu: 6_500 }],
  [
    "a tip lowers the change",
    { montant: 13_500, remis: 20_000, pourboire: 500 },
    13_500,
    { rendu: 6_000, excedent: 6_500, pourboire: 500 },
  ],
  [
    "a tip typed for a part payment changes nothing",
    { montant: 5_000, remis: 6_000, pourboire: 500 },
    13_500,
    { rendu: 1_000, pourboire: 0 },
  ],
  [
    "less cash than asked is cashed, the rest waits",
    { montant: 15_000, remis: 10_000 },
    15_000,
    { base: 15_000, montant: 10_000, partiel: true, rendu: 0, insuffisant: false },
  ],
  [
    "less cash than a share is refused",
    { facon: "personnes", remis: 5_000 },
    10_001,
    { montant: 5_001, partiel: false, insuffisant: true },
  ],
  ["the last share is what remains", { facon: "personnes", partsReglees: 1 }, 5_000, { montant: 5_000 }],
  [
    "a person more shares the rest anew",
    { facon: "personnes", personnes: 3, partsReglees: 1 },
    5_001,
    { part: 2_501, partsRestantes: 2 },
  ],
  [
    "chosen articles, at what the discount leaves of each",
    { facon: "articles", quantites: { l1: 1, l2: 1.5 } },
    6_000,
    { montant: 1_407 + 3_281 },
  ],
  [
    "chosen articles never above what remains",
    { facon: "articles", quantites: { l1: 9, l2: 1.5 } },
    6_000,
    { montant: 6_000 },
  ],
  [
    "a cash sum left over from another means",
    { especes: false, montant: 900, remis: 5_000 },
    900,
    { rendu: 0 },
  ],
])("%s", (_, saisie, reste, attendu) => {
  // What remains comes from the row, not from the bill; the articles come from the bill and matter
  // only to the rows that pay by articles.
  const { aPayer } = etatAddition(magasin, "c1");
  expect(calculerEncaissement({ ...SAISIE, ...saisie }, { reste, aPayer }, true)).toMatchObject(attendu);
});

test("guests who pay by articles each pay their own, whatever discounts, sessions and insurers the bill has", () => {
  const commandeId = "c";
  const boissons = ["awa", "paul", "ines"].map((_id) => ({ _id, commandeId, prix: 3_500, qte: 2 }));
  const seance = { venteId: "v", numero: "F1", lignes: [{ ligneId: "ines", qte: 1, valeur: 3_000 }] };
  const donnees = (paiements: Partial<Paiement>[]) =>
    listesEssai({
      commandes: [{ _id: commandeId, tableId: "table:1" }],
      lignes: boissons,
      remises: [
        { commandeId, montant: 10_500, taux: 50 },
        { commandeId, montant: 3_500, forfait: seance },
      ],
      paiements: paiements.map((paiement) => ({ commandeId, ...paiement })),
    });
  // Gives, for each line left, its quantity and the price of paying all of it alone. What remains
  // is set very high so that its cap never hides a wrong share.
  const payer = (...paiements: Partial<Paiement>[]) =>
    Object.fromEntries(
      etatAddition(donnees(paiements), commandeId).aPayer.map((article) => {
        const quantites = { [article.ligne._id]: article.qte };
        const { montant } = calculerEncaissement(
          { ...SAISIE, facon: "articles", quantites },
          { reste: 99_999, aPayer: [article] },
        );
        return [article.ligne._id, [article.qte, montant]];
      }),
    );
  // Half off makes 7,000 into 3,500 for each guest. The session covers one of Ines's two drinks,
  // so she has one left at 1,750.
  expect(payer()).toEqual({ awa: [2, 3_500], paul: [2, 3_500], ines: [1, 1_750] });
  const awa = { montant: 1_750, articles: [{ ligneId: "awa", qte: 1 }] };
  expect(payer(awa)).toEqual({ awa: [1, 1_750], paul: [2, 3_500], ines: [1, 1_750] });
  // After Awa's payment, 1,750 + 3,500 + 1,750 = 7,000 is left. The insurer's 70% is spread in
  // proportion, so each line keeps 30%: 525, 1,050 and 525.
  const assureur = { montant: 4_900, tiersPayant: { assure: "Awa", taux: 70, base: 7_000 } };
  expect(payer(awa, assureur)).toEqual({ awa: [1, 525], paul: [2, 1_050], ines: [1, 525] });
});

// With two decimals 1,250 reads as 12.50: typing 5 gives 125.50, a first erasure drops the 50
// cents, and a second turns 12 into 1. An amount of zero becomes undefined, and an eleventh digit
// is ignored.
test("the pad types whole units, keeps the cents, and erases them first", () => {
  const taper = (depart: number | undefined, touches: (string | null)[], decimales: number) =>
    touches.reduce((valeur, touche) => taperMontant(valeur, touche, decimales), depart);
  expect(taper(undefined, ["0", "00"], 0)).toBeUndefined();
  expect(taper(undefined, ["1", "00", "0"], 0)).toBe(1_000);
  expect(taper(1_000, [null, null, null, null], 0)).toBeUndefined();
  expect(taper(1_250, ["5"], 2)).toBe(12_550);
  expect(taper(1_250, [null], 2)).toBe(1_200);
  expect(taper(1_250, [null, null], 2)).toBe(100);
  expect(taper(1_234_567_890, ["5"], 0)).toBe(1_234_567_890);
});
