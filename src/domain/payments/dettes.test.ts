/*
 * Checks how payments spread over invoices, how typed names fall into one account, how debts age,
 * and how client tabs reuse the supplier computation. The invoices are plain objects with round
 * amounts, so the expected figures can be worked out by hand. The client case builds documents for
 * several collections, because `creancesClients` gathers debts and credits from four of them and
 * turns instants into days.
 */
import { expect, it } from "vitest";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Jour } from "@/core/data/documents/formes";
import type { Paiement, Reglement, Retour } from "@/core/data/documents/ventes";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { creancesClients, dettesFournisseurs, trancheAnciennete } from "./dettes";

const facture = (
  _id: string,
  date: Jour,
  montant: number,
  champs: { fournisseur?: string; echeance?: Jour } = {},
) => ({
  _id,
  fournisseur: "Sodibra",
  date,
  montant,
  ...champs,
});
/**
 * Lower case and a trailing space: these payments reach the "Sodibra" invoices only if both
 * spellings give the same key.
 */
const payer = (montant: number) => [{ fournisseur: "sodibra ", montant }];

it("covers the oldest invoices first and follows what is overdue", () => {
  const factures = [
    facture("b", "2025-01-10", 5000, { echeance: "2025-02-10" }),
    facture("a", "2025-01-01", 10000),
  ];
  const compte = (montant: number, jour: Jour = "2025-02-11") =>
    dettesFournisseurs(factures, payer(montant), jour)[0];
  // Invoice a is older, though listed second, and takes 10000, which leaves 2000 for b. On 11
  // February b is one day past its due date but 32 days old by its own date, hence the 31-60
  // bucket.
  expect(compte(12000)).toMatchObject({
    du: 3000,
    enRetard: 3000,
    prochaine: "2025-02-10",
    anciennete: { "0-30": 0, "31-60": 3000 },
    factures: [
      { _id: "a", paye: 10000, reste: 0 },
      { _id: "b", paye: 2000, reste: 3000, retard: 1 },
    ],
  });
  expect(compte(12000, "2025-02-09")).toMatchObject({ enRetard: 0, du: 3000 });
  expect(compte(20000)).toMatchObject({ du: -5000, enRetard: 0 });
});

it("knows a supplier however its name was typed, under the usual spelling", () => {
  const noms = ["SODI  Bra ", "sodi bra", "Sodi bra", "sodi bra", "  "];
  const comptes = dettesFournisseurs(
    noms.map((fournisseur, i) => facture(String(i), "2025-01-01", 100, { fournisseur })),
    [],
    "2025-01-02",
  );
  // The blank name has no key, so four invoices of 100 remain; "sodi bra" wins by appearing twice.
  expect(comptes.map(({ fournisseur, du }) => [fournisseur, du])).toEqual([["sodi bra", 400]]);
});

it("ages debts in four buckets", () => {
  const jours = ["2024-12-31", "2025-01-31", "2025-02-01", "2025-04-01", "2025-04-02"] as const;
  expect(jours.map((jour) => trancheAnciennete("2025-01-01", jour))).toEqual([
    "0-30",
    "0-30",
    "31-60",
    "61-90",
    "90+",
  ]);
});

it("lists the clients who owe something, credit paid beforehand deducted", () => {
  const de = <D extends object>(clientId: string, montant: number, champs: object = {}) =>
    documentEssai<D>({
      clientId,
      montant,
      // Past midnight there: 31 days before.
      creeLe: "2025-01-14T22:30:00.000Z",
      ...champs,
    } as unknown as Partial<D>);
  const ardoise = (clientId: string, montant: number) => de<Paiement>(clientId, montant, { mode: "ardoise" });
  const creances = creancesClients(
    listesEssai({
      paiements: [
        ardoise("awa", 5000),
        ardoise("paul", 6000),
        ardoise("ines", 800),
        de("awa", 700, { mode: "especes" }),
      ],
      reglements: [de<Reglement>("awa", 2000), de<Reglement>("paul", 10000)],
      retours: [de<Retour>("ines", 800, { mode: "avoir" }), de<Retour>("awa", 50, { mode: "especes" })],
      mouvementsCaisse: [de<MouvementCaisse>("paul", 4000, { nature: "remboursement" })],
    }),
    "2025-02-15",
    "Africa/Maputo",
  );
  // Only tab payments, refunds, settlements and credit notes count, so the cash entries of awa
  // change nothing. paul (6000 + 4000 - 10000) and ines (800 - 800) come to zero and drop out.
  expect(creances).toMatchObject([{ fournisseur: "awa", du: 3000, anciennete: { "31-60": 3000 } }]);
});
