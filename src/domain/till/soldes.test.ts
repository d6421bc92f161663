/*
 * Checks the balances that soldesComptes builds from one shared set of records, the fees that
 * totauxParMode takes off, and the way soldesAOuverture turns a present balance into an opening
 * one. The amounts are chosen so that a record wrongly counted or left out shifts a total visibly.
 * Any change to the shared records therefore affects the figures of several tests.
 */
import { expect, it } from "vitest";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { listesEssai } from "@/core/data/listesEssai";
import { soldesAOuverture, soldesComptes, totauxParMode } from "./soldes";

const creeLe = "2025-03-10T12:00:00.000Z";
/**
 * The two deposits differ only in amount and motif, and just the 30 000 one reaches the bank. The
 * card payment and the bank fee of 9 March fall before the starting day.
 */
const donnees = listesEssai({
  paiements: [
    { mode: "carte", montant: 10000, creeLe },
    { mode: "virement", montant: 20000, creeLe },
    { mode: "carte", montant: 7000, creeLe: "2025-03-09T12:00:00.000Z" },
    { mode: "momo", montant: 4000, creeLe },
    { mode: "especes", montant: 999, creeLe },
  ],
  reglements: [{ mode: "cheque", montant: 500, creeLe }],
  retours: [{ mode: "carte", montant: 1000, creeLe }],
  mouvementsCaisse: [
    { sens: "sortie", nature: "depot", montant: 30000, creeLe, motif: "Dépôt en banque" },
    { sens: "sortie", nature: "depot", montant: 90000, creeLe, motif: "Remise au Coffre du patron" },
    { sens: "sortie", nature: "achat", montant: 3, creeLe },
  ],
  mouvementsTresorerie: [
    { jour: "2025-03-10", nature: "virement", de: "mtn", vers: "banque", montant: 800 },
    { jour: "2025-03-09", nature: "frais", de: "banque", montant: 600 },
  ],
  cloturesJournee: [
    {
      jour: "2025-03-10",
      fin: "2025-03-11T05:00:00.000Z",
      canaux: [
        { canal: "mtn", attendu: 4000, recu: 3960, ecart: -40 },
        { canal: "cheque", attendu: 500, recu: 550, ecart: 50 },
      ],
    },
  ],
  reglementsFournisseurs: [
    { mode: "cheque", montant: 2000, creeLe },
    { mode: "momo", montant: 1500, creeLe },
  ],
});
const frais = { carte: 1.5, momo: 1 };

it("computes the balance of the bank and of Mobile Money since its starting day", () => {
  const soldes = { banque: { montant: 100_000, le: "2025-03-10" } } as const;
  const lire = (tresorerie: ReglagesTresorerie) =>
    soldesComptes(donnees, { tresorerie, finJournee: 5, fuseau: "Africa/Douala" }, undefined);
  const { banque, momo } = lire({ frais, soldes });
  // Sales are 10 000 by card plus 20 000 by transfer, and the fee is 1.5% of the 10 000. The eight
  // movements add 58 200 to the starting 100 000.
  expect([banque.solde, Object.fromEntries(banque.detail)]).toEqual([
    158_200,
    {
      ventes: 30_000,
      reglements: 500,
      especes: 30_000,
      remboursements: -1_000,
      fournisseurs: -2_000,
      // The operator keeps its part of what was refunded.
      frais: -150,
      tresorerie: 800,
      ecartsJournees: 50,
    },
  ]);
  // What was missing is the fee, counted once.
  expect([momo.solde, Object.fromEntries(momo.detail)]).toEqual([
    1_660,
    { ventes: 4_000, fournisseurs: -1_500, frais: -40, tresorerie: -800, ecartsJournees: 0 },
  ]);
  // With no starting balance nothing is cut off by date, so the 7 000 of the day before joins the
  // 30 000.
  expect(lire({}).banque.detail.get("ventes")).toBe(37_000);
});

it("starts from what an account held when the day opened, where somebody types what it holds now", () => {
  const soldes = {
    banque: { montant: 100_000, le: "2025-03-10" },
    momo: { montant: 5_000, le: "2025-03-10" },
  } as const;
  const reglages = { tresorerie: { frais, soldes }, finJournee: 5, fuseau: "Africa/Douala" };
  // The day's movements bring momo 1 660, so 5 000 held now means 5 000 - 1 660 = 3 340 at
  // opening. Only the accounts listed here are converted, so banque keeps its amount.
  const tresorerie = soldesAOuverture(donnees, reglages, ["momo"]);
  const { banque, momo } = soldesComptes(donnees, { ...reglages, tresorerie }, undefined);
  expect([momo.solde, momo.depart]).toEqual([5_000, { montant: 3_340, le: "2025-03-10" }]);
  expect(banque.depart).toEqual(soldes.banque);
});

it("lists transfers and cheques only when some came in", () => {
  // Days aren't filtered here: both card payments make 17 000, less 255 of fees. Without
  // settlements no cheque is left, so its row goes.
  expect(
    totauxParMode({ ...donnees, reglements: [] }, { frais }).map(({ mode, net }) => [mode, net]),
  ).toEqual([
    ["especes", 999],
    ["momo", 3960],
    ["carte", 16745],
    ["virement", 20000],
  ]);
});
