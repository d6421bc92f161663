/*
 * Checks balances by account, the money of one day, the cash of open tills and the age of debts,
 * each on a small set of documents whose sums can be done by hand.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { duTotal, plusAncienne, totalAnciennete } from "@/domain/payments/dettes";
import { soldesComptes } from "@/domain/till/soldes";
import { argentDuJour, creancesCourantes, tiroirsOuverts } from "./tresorerie";

/**
 * Months count from 0, so 2 is March, and days past its end run on: `le(74)` is 13 May.
 */
const le = (jour: number, heure = 12) => new Date(Date.UTC(2027, 2, jour, heure)).toISOString();

test("a balance without a start counts only the days that this device has whole", () => {
  const donnees = listesEssai({
    paiements: [
      { creeLe: le(2), mode: "momo", montant: 50_000 },
      { creeLe: le(12), mode: "momo", montant: 8_000 },
      { creeLe: le(12), mode: "carte", montant: 5_000 },
    ],
    reglementsFournisseurs: [
      { creeLe: le(1), mode: "momo", montant: 40_000 },
      { creeLe: le(13), mode: "momo", montant: 1_000 },
    ],
  });
  const soldes = { momo: { montant: 2_000, le: "2027-03-02" } };
  const solde = (tresorerie: object, premier?: string) => {
    const { momo, banque } = soldesComptes(donnees, { tresorerie, finJournee: 5, fuseau: "UTC" }, premier);
    return [momo.solde, banque.solde];
  };
  // Mobile money first takes everything: 50,000 + 8,000 - 40,000 - 1,000 = 17,000. From 10 March
  // on, only 8,000 - 1,000 remains.
  expect(solde({})).toEqual([17_000, 5_000]);
  expect(solde({}, "2027-03-10")).toEqual([7_000, 5_000]);
  // A known balance counts from its own day, even before `premier`: 2,000 + 50,000 + 8,000 - 1,000
  // = 59,000. The 40,000 paid on 1 March came before it.
  expect(solde({ soldes }, "2027-03-10")).toEqual([59_000, 5_000]);
});

test("the day tells its takings by mode and its cash exits by category, open tills what they hold", () => {
  const sortie = { sens: "sortie" as const, sessionId: "s" };
  const donnees = listesEssai({
    sessions: [
      { _id: "s", fondInitial: 10_000 },
      { _id: "fermee", fondInitial: 99 },
    ],
    fermetures: [{ sessionId: "fermee", especesComptees: 99 }],
    paiements: [{ creeLe: le(12), mode: "momo", montant: 2_000 }],
    reglements: [
      { creeLe: le(12), mode: "especes", montant: 500, sessionId: "s" },
      { creeLe: le(14), mode: "especes", montant: 300, sessionId: "s" },
    ],
    mouvementsCaisse: [
      { creeLe: le(12), ...sortie, nature: "achat", montant: 700 },
      { creeLe: le(12), ...sortie, nature: "depense", categorie: "Transport", montant: 900 },
      { creeLe: le(12), ...sortie, nature: "depense", categorie: "Achat", montant: 400 },
      { creeLe: le(12), sens: "entree", nature: "appoint", montant: 50, sessionId: "s" },
      { creeLe: le(14), ...sortie, nature: "achat", montant: 5 },
    ],
  });
  // `jour` only chooses the fees, while `debut` and `fin` choose the documents. A former rate
  // still holds on its `jusquau` day: 1 % of 2,000 leaves 1,980, where 3 % would leave 1,940.
  const { modes, sorties } = argentDuJour(
    donnees,
    { jour: "2025-03-12", debut: le(12, 5), fin: le(13, 5) },
    // Yesterday's rate is that of its takings, whatever holds today.
    { frais: { momo: 3, avant: [{ momo: 1, jusquau: "2025-03-12" }] } },
  );
  expect(modes.map(({ mode, brut, net }) => [mode, brut, net])).toEqual([
    ["especes", 500, 500],
    ["momo", 2_000, 1_980],
    ["carte", 0, 0],
  ]);
  // The 700 of purchases and the 400 spent under the category "Achat" share a label, so they add
  // up to 1,100.
  expect(sorties).toEqual([
    { categorie: "Achat", montant: 1_100 },
    { categorie: "Transport", montant: 900 },
  ]);
  // Tills count their whole session, so the documents of the 14th are in: 500 + 300 settled, and
  // 700 + 900 + 400 + 5 taken out. The closed session adds nothing.
  expect(tiroirsOuverts(donnees)).toEqual({ nombre: 1, especes: 10_000 + 800 + 50 - 2_005 });
});

test("debts are known by the age of their oldest part, and a client in credit lowers no other's", () => {
  const ardoise = (clientId: string, jour: number, montant: number) => ({
    creeLe: le(jour),
    mode: "ardoise" as const,
    clientId,
    montant,
  });
  const creances = creancesCourantes(
    listesEssai({
      paiements: [ardoise("awa", 1, 5_000), ardoise("awa", 74, 700), ardoise("paul", 74, 200)],
      reglements: [{ clientId: "paul", montant: 900 }],
    }),
    "2027-05-15",
    "Africa/Douala",
  );
  // Awa's first debt is 75 days old on 15 May. Paul owes 200 but has paid 900, so he isn't listed.
  expect(creances.map(({ fournisseur, anciennete }) => [fournisseur, plusAncienne(anciennete)])).toEqual([
    ["awa", "61-90"],
  ]);
  // Each part keeps its own age: 700 is two days old, and Paul's 700 in credit isn't taken off it.
  expect(totalAnciennete(creances)).toEqual({ "0-30": 700, "31-60": 0, "61-90": 5_000, "90+": 0 });
  expect(duTotal([{ du: 5_700 }, { du: -700 }])).toBe(5_700);
});
