/*
 * Checks how invoices, payments and returned goods combine into one account per supplier. Each
 * case builds small lists, computes the accounts for a fixed day and compares balances, late
 * amounts or the order of entries. Together they cover payment by age, totals over several
 * suppliers, changes of name and invoices entered more than once.
 */
import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import { listesEssai } from "@/core/data/listesEssai";
import { chiffresComptes, compteDe, comptesFournisseurs, reglementsEtRetours } from "./comptesFournisseurs";

test("payments and the credit of goods sent back settle the oldest invoices, whatever way the name was typed", () => {
  // The newer invoice stands first in the list, so settling the oldest can't pass by mere list
  // order. The payment of 6,000 and the credit of 1,500 take 7,500 off f1, which leaves 2,500. A
  // return without credit takes nothing off, and the avoir of a reception is ignored.
  const donnees = listesEssai({
    facturesFournisseurs: [
      { _id: "f2", fournisseur: "Brasserie du Port", date: "2026-05-05", montant: 10_000 },
      {
        _id: "f1",
        fournisseur: "Brasserie du Port",
        date: "2026-05-01",
        montant: 10_000,
        echeance: "2026-05-20",
      },
    ],
    reglementsFournisseurs: [{ fournisseur: "brasserie  du pôrt ", montant: 6_000 }],
    mouvements: [
      { nature: "retourFournisseur", fournisseur: "BRASSERIE DU PORT", avoir: 1_500 },
      { nature: "retourFournisseur", fournisseur: "Brasserie du Port" },
      { nature: "reception", fournisseur: "Brasserie du Port", avoir: 9_000 },
    ],
  });
  const [compte, ...autres] = comptesFournisseurs(donnees, "2026-05-22");
  expect(autres).toEqual([]);
  expect(compte).toMatchObject({ fournisseur: "Brasserie du Port", du: 12_500, enRetard: 2_500 });
  // Due on the 20th and read on the 22nd, f1 is 2 days late; f2 has no due date and isn't late.
  expect(compte?.factures.map(({ _id, reste, retard }) => [_id, reste, retard])).toEqual([
    ["f1", 2_500, 2],
    ["f2", 10_000, 0],
  ]);
});

test("all suppliers together: advances count for nothing, and what is due within the week is not late yet", () => {
  // All share one date, 40 days before the day of reading, so the whole debt falls in the 31-60
  // bracket.
  const facture = (fournisseur: string, montant: number, echeance?: Jour) =>
    ({ fournisseur, montant, date: "2026-05-01", echeance }) as const;
  const donnees = listesEssai({
    facturesFournisseurs: [
      facture("Nord", 1_000, "2026-06-09"),
      facture("Nord", 2_000, "2026-06-10"),
      facture("Sud", 4_000, "2026-06-17"),
      facture("Sud", 8_000, "2026-06-18"),
      facture("Sud", 16_000),
      facture("Est", 32_000, "2026-06-01"),
    ],
    reglementsFournisseurs: [{ fournisseur: "Est", montant: 40_000 }],
  });
  const comptes = comptesFournisseurs(donnees, "2026-06-10");
  // 32,000 owed less 40,000 paid leaves an advance, shown as a negative balance.
  expect(compteDe(comptes, " EST ")?.du).toBe(-8_000);
  // Nord owes 3,000 and Sud 28,000; the advance at Est isn't subtracted. Only the invoice due on
  // the 9th is late. The week holds those due from the 10th to the 17th, 2,000 and 4,000, but
  // neither the 18th nor the one without a due date.
  expect(chiffresComptes(comptes, "2026-06-10")).toEqual({
    du: 31_000,
    fournisseurs: 2,
    enRetard: 1_000,
    echues: 1,
    semaine: 6_000,
    anciennete: { "0-30": 0, "31-60": 31_000, "61-90": 0, "90+": 0 },
  });
});

test("a supplier keeps one account through a change of name, whoever bears the old one now", () => {
  // Carries the old name with the id of the renamed record: the id must win, as another supplier
  // is called Nord now.
  const nord = { fournisseurId: "f:nord", fournisseur: "Nord" };
  const donnees = listesEssai({
    fournisseurs: [
      { _id: "f:nord", nom: "Dépôt du Nord" },
      { _id: "f:autre", nom: "Nord" },
    ],
    facturesFournisseurs: [
      { ...nord, date: "2026-05-01", montant: 10_000 },
      { fournisseurId: "f:autre", fournisseur: "Nord", date: "2026-05-01", montant: 700 },
    ],
    reglementsFournisseurs: [{ _id: "r", fournisseur: "Dépôt du Nord", montant: 4_000 }],
    mouvements: [{ _id: "m", ...nord, nature: "retourFournisseur", avoir: 1_000 }],
  });
  const comptes = comptesFournisseurs(donnees, "2026-05-22");
  // 10,000 less the payment of 4,000, found by the current name alone, and the credit of 1,000
  // leaves 5,000.
  expect(comptes.map(({ fournisseur, du }) => [fournisseur, du])).toEqual([
    ["Dépôt du Nord", 5_000],
    ["Nord", 700],
  ]);
  // Sorted by id because only the content matters here.
  expect(
    reglementsEtRetours(donnees, "Dépôt du Nord")
      .map(({ _id }) => _id)
      .sort(),
  ).toEqual(["m", "r"]);
});

test("what was paid to a supplier and sent back to them stands newest first", () => {
  const donnees = listesEssai({
    reglementsFournisseurs: [
      { _id: "r1", fournisseur: "Nord", creeLe: "2026-05-01T08:00:00.000Z" },
      { _id: "r2", fournisseur: "Sud", creeLe: "2026-05-01T09:00:00.000Z" },
      { _id: "r3", fournisseur: "nord ", creeLe: "2026-05-03T08:00:00.000Z" },
    ],
    mouvements: [
      { _id: "m1", nature: "retourFournisseur", fournisseur: "NORD", creeLe: "2026-05-02T08:00:00.000Z" },
      { _id: "m2", nature: "reception", fournisseur: "Nord", creeLe: "2026-05-02T09:00:00.000Z" },
    ],
  });
  // The reception m2 is left out although it bears the same name: only returns stand beside
  // payments.
  expect(reglementsEtRetours(donnees, "Nord").map(({ _id }) => _id)).toEqual(["r3", "m1", "r1"]);
});

test("a paper that was entered twice is owed once, those that only look alike each for themselves", () => {
  const facture = { fournisseur: "Nord", date: "2026-05-01", montant: 1_000 } as const;
  const donnees = listesEssai({
    facturesFournisseurs: [
      { ...facture, numero: "FA 1", receptionId: "m" },
      { ...facture, numero: " fa-1", fournisseur: "NORD" },
      { ...facture, numero: "FA 1", montant: 2_000 },
      { ...facture, numero: "FA 1", date: "2026-05-02" },
      facture,
      { ...facture, numero: "" },
    ],
  });
  // The second entry repeats the first, its number differing only in case and punctuation. Another
  // amount, another date or no number makes a separate debt: 1,000 + 2,000 + 1,000 + 1,000 +
  // 1,000.
  expect(comptesFournisseurs(donnees, "2026-05-22")[0]?.du).toBe(6_000);

  // One device billed a delivery with it, another entered it without a delivery, a third without its number.
  const trois = listesEssai({
    facturesFournisseurs: [
      { ...facture, _id: "f1", numero: "FA 1", creeLe: "2026-05-01T07:00:00.000Z" },
      { ...facture, _id: "f2", receptionId: "m", creeLe: "2026-05-01T08:00:00.000Z" },
      { ...facture, _id: "f3", numero: "FA 1", creeLe: "2026-05-01T09:00:00.000Z" },
    ],
    receptionsFacturees: [{ receptionId: "m", factureId: "f3" }],
  });
  // f1 and f3 match by number, f2 and f3 by the delivery they bill. f1 and f2 share neither, so
  // the three become one debt only through f3.
  expect(comptesFournisseurs(trois, "2026-05-22")[0]?.du).toBe(1_000);
});
