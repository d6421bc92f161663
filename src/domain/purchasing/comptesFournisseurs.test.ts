import { expect, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import { comptesFournisseurs } from "./comptesFournisseurs";

test("payments and the credit of goods sent back settle the oldest invoices, whatever way the name was typed", () => {
  const donnees = {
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
    reglementsFournisseurs: [{ fournisseur: "brasserie  du port ", montant: 6_000 }],
    mouvements: [
      { nature: "retourFournisseur", fournisseur: "BRASSERIE DU PORT", avoir: 1_500 },
      { nature: "retourFournisseur", fournisseur: "Brasserie du Port" },
      { nature: "reception", fournisseur: "Brasserie du Port", avoir: 9_000 },
    ],
  } as unknown as Collections;
  const [compte, ...autres] = comptesFournisseurs(donnees, "2026-05-22");
  expect(autres).toEqual([]);
  expect(compte).toMatchObject({ fournisseur: "Brasserie du Port", du: 12_500, enRetard: 2_500 });
  expect(compte?.factures.map(({ _id, reste, retard }) => [_id, reste, retard])).toEqual([
    ["f1", 2_500, 2],
    ["f2", 10_000, 0],
  ]);
});
