/*
 * Runs one set of money documents through lignesFlux and checks the lines, then the totals that
 * totauxFlux draws from them. The lines are computed once for the file and shared by the first two
 * tests, which only read them. The last test builds its own documents, for a device that has kept
 * only part of the past.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { lignesFlux, totauxFlux } from "./flux";

/**
 * Hours are in UTC and Douala is one hour ahead. With a day that ends at 5, 02:00 on the 4th is
 * 03:00 there and still belongs to the 3rd.
 */
const le = (jour: number, heure: string) => `2025-03-${String(jour).padStart(2, "0")}T${heure}:00.000Z`;
const sortie = { sens: "sortie", sessionId: "", montant: 100, creeLe: le(4, "12:00") } as const;

/**
 * Several of these must leave no line: the sale put on a tab and the credit note move no money,
 * the card payment falls after the period, and cash put in the safe stays cash. The supplier's 100
 * in cash names the till movement that paid it, so the two make one line.
 */
const donnees = listesEssai({
  paiements: [
    { mode: "especes", montant: 1_000, creeLe: le(3, "12:00") },
    // The night isn't over.
    { mode: "especes", montant: 2_000, creeLe: le(4, "02:00") },
    { mode: "ardoise", montant: 5_000, creeLe: le(3, "12:00") },
    { mode: "momo", operateur: "mtn", montant: 700, creeLe: le(3, "12:00") },
    { mode: "carte", montant: 900, creeLe: le(9, "12:00") },
  ],
  retours: [
    { mode: "avoir", montant: 60, lignes: [], creeLe: le(3, "12:00") },
    { mode: "especes", montant: 50, lignes: [], ticketNumero: "T1", creeLe: le(3, "12:00") },
  ],
  mouvementsCaisse: [
    { ...sortie, _id: "mouvement_caisse:f", nature: "achat", motif: "Marché" },
    { ...sortie, nature: "depense", categorie: "Extras", motif: "Renfort" },
    { ...sortie, nature: "depense", motif: "Gaz" },
    { ...sortie, nature: "depot", motif: "Dépôt en banque" },
    { ...sortie, nature: "depot", motif: "Remise au coffre" },
  ],
  reglementsFournisseurs: [
    {
      fournisseur: "Dépôt",
      mode: "especes",
      montant: 100,
      mouvementCaisseId: "mouvement_caisse:f",
      creeLe: le(4, "12:00"),
    },
    { fournisseur: "Dépôt", mode: "cheque", montant: 300, creeLe: le(4, "12:00") },
  ],
  mouvementsTresorerie: [
    {
      nature: "virement",
      de: "banque",
      vers: "orange",
      montant: 40,
      motif: "",
      jour: "2025-03-05",
      le: le(5, "12:00"),
    },
    { nature: "frais", de: "orange", montant: 5, motif: "", jour: "2025-03-05", le: le(5, "12:00") },
  ],
});
/**
 * Account 661 is what turns the "Extras" expense into personnel, while "Gaz", which has no
 * category, stays an ordinary expense.
 */
const tresorerie = { comptes: { Extras: "661" } };
const periode = { du: "2025-03-03", au: "2025-03-05" } as const;
const reglages = { tresorerie, finJournee: 5, fuseau: "Africa/Douala" };
const lignes = lignesFlux(donnees, periode, reglages);

test("money is told once, on its business day and its account, whatever it was for", () => {
  expect(
    lignes
      .map(({ jour, categorie, compte, montant }) => [jour.slice(8), categorie, compte, montant].join(" "))
      .sort(),
  ).toEqual([
    "03 remboursements especes -50",
    "03 ventes especes 3000",
    "03 ventes mtn 700",
    "04 depenses especes -100",
    "04 fournisseurs banque -300",
    "04 fournisseurs especes -100",
    "04 personnel especes -100",
    "04 transferts banque 100",
    "04 transferts especes -100",
    "05 frais orange -5",
    "05 transferts banque -40",
    "05 transferts orange 40",
  ]);
});

test("what goes from one account to another is neither earned nor spent, but moves both", () => {
  const { entrees, sorties, categories, comptes } = totauxFlux(lignes);
  // In: 3,000 in cash and 700 by mtn. Out: 50 given back, 400 to suppliers, 100 for personnel, 100
  // of expenses and 5 of fees, which make 655. The transfers of 100 and 40 are in neither.
  expect([entrees, sorties]).toEqual([3_700, 655]);
  expect(categories.slice(0, 2)).toEqual([
    { categorie: "ventes", montant: 3_700 },
    { categorie: "fournisseurs", montant: 400 },
  ]);
  // Transfers do count here: the bank receives the deposit of 100, and pays 300 to the supplier
  // and 40 to orange.
  expect(comptes).toEqual([
    { compte: "especes", entrees: 3_000, sorties: 450 },
    { compte: "mtn", entrees: 700, sorties: 0 },
    { compte: "orange", entrees: 40, sorties: 5 },
    { compte: "banque", entrees: 100, sorties: 340 },
  ]);
});

test("a till whose sales this device has forgotten found no money", () => {
  const caisses = listesEssai({
    sessions: [3, 4].map((jour) => ({ _id: `s${jour}`, creeLe: le(jour, "08:00"), fondInitial: 0 })),
    fermetures: [3, 4].map((jour) => ({
      sessionId: `s${jour}`,
      creeLe: le(jour, "20:00"),
      especesComptees: 900,
    })),
    paiements: [{ sessionId: "s4", mode: "especes", montant: 1_000, creeLe: le(4, "12:00") }],
  });
  // Nothing is known of the sales of the 3rd, so its 900 must not pass for a surplus. On the 4th,
  // 1,000 was sold and 900 counted, hence the gap of -100.
  const dites = lignesFlux(caisses, { ...periode, premier: "2025-03-04" }, reglages);
  expect(dites.map(({ jour, categorie, montant }) => [jour, categorie, montant])).toEqual([
    ["2025-03-04", "ventes", 1_000],
    ["2025-03-04", "autresSorties", -100],
  ]);
});
