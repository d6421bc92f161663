/*
 * Runs supplier payments through refusReglement and compares the fields it refuses. Each row
 * alters a cash payment of 5,000 and gives what the drawer holds, undefined meaning no till.
 */
import { expect, test } from "vitest";
import { type ReglementSaisi, refusReglement } from "./reglementFournisseur";

test.each<[string, Partial<ReglementSaisi>, number | undefined, (keyof ReglementSaisi)[]]>([
  ["all that the drawer holds", {}, 5_000, []],
  ["more than the drawer holds", { montant: 5_001 }, 5_000, ["montant"]],
  ["cash without a till", {}, undefined, ["mode"]],
  ["a transfer, whatever the drawer holds", { mode: "banque" }, 0, []],
  ["a transfer without a till", { mode: "banque" }, undefined, []],
  ["nobody and nothing", { fournisseur: " ", montant: 0 }, 5_000, ["fournisseur", "montant"]],
])("paying a supplier: %s", (_, champs, tiroir, refuses) => {
  const saisi: ReglementSaisi = {
    fournisseur: "Dépôt",
    montant: 5_000,
    mode: "especes",
    reference: "",
    ...champs,
  };
  const refus = refusReglement(saisi, tiroir);
  // Only fields with a truthy refusal count, so a key holding false or undefined passes.
  expect(Object.keys(refus).filter((nom) => refus[nom as keyof ReglementSaisi])).toEqual(refuses);
});
