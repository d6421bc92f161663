/*
 * Follows money from a payment to its channel and account, then to the balances entered for a till
 * and the fees kept on takings. A channel is a broad kind of money, while an account is the one
 * balance that moves, so several accounts can share a channel. The tests share one list of payment
 * means; the functions are pure, so their order doesn't matter.
 */
import { describe, expect, it } from "vitest";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import {
  canalPaiement,
  cleComptePaiement,
  comptesSuivisEnSolde,
  fraisCanal,
  libelleCompteTresorerie,
  modeDuCompte,
  montantDeclare,
  montantFrais,
  repartirSoldes,
  soldesOuvertureSession,
  type VoieArgent,
} from "./canaux";

/**
 * Covers the cases that the lookups tell apart: a phone tied to a known operator, a wallet without
 * one, a card terminal followed by balance, and a means switched off.
 */
const moyens: MoyenPaiement[] = [
  { id: "especes", mode: "especes", actif: true },
  { id: "momo", mode: "momo", actif: true },
  { id: "m-tel", mode: "momo", nom: "Téléphone du bar", operateur: "orange", actif: true },
  { id: "m-wave", mode: "momo", nom: "Wave", actif: true },
  { id: "m-tpe", mode: "carte", nom: "TPE banque", actif: true, rapprochement: "solde" },
  { id: "carte", mode: "carte", actif: true },
  { id: "m-vieux", mode: "momo", nom: "Ancien", actif: false },
];

it("finds where the money of a payment lands and which account it moves", () => {
  // Columns are the payment, its channel and its account. The operator in `momo` wins over the
  // payment's own, which wins over that of the means. Wave has no known operator, so it shares the
  // `momo` channel but keeps its own account.
  const cas: [VoieArgent, string | null, string | null][] = [
    [{ mode: "especes" }, "especes", null],
    [{ mode: "ardoise" }, null, null],
    [{ mode: "avoir" }, null, null],
    [{ mode: "momo" }, "momo", "momo"],
    [{ mode: "momo", operateur: "mpesa" }, "momo", "momo"],
    [{ mode: "momo", operateur: "orange", momo: { operateur: "mtn" } }, "mtn", "mtn"],
    [{ mode: "momo", moyen: "m-tel" }, "orange", "orange"],
    [{ mode: "momo", moyen: "m-wave" }, "momo", "m-wave"],
    [{ mode: "carte", moyen: "m-tpe" }, "carte", "m-tpe"],
    [{ mode: "carte" }, "carte", "carte"],
  ];
  for (const [encaissement, canal, compte] of cas) {
    expect(canalPaiement(encaissement, moyens)).toBe(canal);
    expect(cleComptePaiement(encaissement, moyens)).toBe(compte);
  }
  // Keys that match nothing, and the tab, fall back to `momo`.
  expect(["mtn", "m-tpe", "cheque", "disparu", "ardoise"].map((cle) => modeDuCompte(cle, moyens))).toEqual([
    "mtn",
    "carte",
    "cheque",
    "momo",
    "momo",
  ]);
});

describe("accounts followed by their balance", () => {
  it("are the phones of the country's operators and the means set so", () => {
    // The generic `momo` entry expands into the country's operators, and Orange takes the name of
    // the phone set up for it. That phone then adds no second account, as a key is followed once.
    // The plain card is left out: it is reconciled by transactions.
    expect(comptesSuivisEnSolde(moyens, "CM")).toEqual([
      { cle: "mtn", libelle: "MTN Mobile Money" },
      { cle: "orange", libelle: "Téléphone du bar" },
      { cle: "m-wave", libelle: "Wave" },
      { cle: "m-tpe", libelle: "TPE banque" },
    ]);
    // With no operator to expand into, `momo` is followed as itself.
    expect(comptesSuivisEnSolde(moyensPaiement(undefined), "MZ")).toEqual([
      { cle: "momo", libelle: "Mobile Money" },
    ]);
    expect(["mtn", "carte", "disparu"].map((cle) => libelleCompteTresorerie(cle, moyens))).toEqual([
      "MTN Mobile Money",
      "Carte",
      "Mobile Money (autre)",
    ]);
  });

  it("are stored in two groups, an empty one left out", () => {
    const soldes = { mtn: 1000, carte: 0 };
    // A balance of 0 is a real entry and is kept; only a group without keys disappears.
    expect(repartirSoldes(soldes)).toEqual({ momoDepart: { mtn: 1000 }, soldesDepart: { carte: 0 } });
    expect(soldesOuvertureSession(repartirSoldes(soldes))).toEqual(soldes);
    expect(repartirSoldes({})).toEqual({});
    const fermeture = { momo: { mtn: 0 }, recus: { carte: 500 } };
    // A declared 0 differs from `undefined`, which means nothing was declared; cash gives
    // `undefined` here whatever the closing holds.
    expect(
      (["mtn", "orange", "carte", "especes"] as const).map((canal) => montantDeclare(fermeture, canal)),
    ).toEqual([0, undefined, 500, undefined]);
  });
});

it("takes fees on Mobile Money and cards alone", () => {
  // `Math.round` sends halves upwards: 2.5 becomes 3, but -2.5 becomes -2. Without a rate there is
  // no fee.
  expect([
    montantFrais(10000, 1.5),
    montantFrais(10000),
    montantFrais(250, 1),
    montantFrais(-250, 1),
  ]).toEqual([150, 0, 3, -2]);
  const frais = { momo: 1, carte: 2 };
  // Orange is charged at the shared `momo` rate, 1% of 1,000; a cheque costs nothing.
  expect((["orange", "carte", "cheque"] as const).map((canal) => fraisCanal(canal, 1000, frais))).toEqual([
    10, 20, 0,
  ]);
});
