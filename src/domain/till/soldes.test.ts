import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { soldeCompte, totauxParMode } from "./soldes";

const creeLe = "2025-03-10T12:00:00.000Z";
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
  expect(soldeCompte("banque", donnees, { frais, soldes })).toMatchObject({
    solde: 158_200,
    detail: {
      ventes: 30000,
      ardoises: 500,
      depots: 30000,
      remboursements: 1000,
      fournisseurs: 2000,
      frais: 150,
      mouvements: 800,
      ecarts: 50,
    },
  });
  expect(soldeCompte("momo", donnees, { frais, soldes })).toMatchObject({
    // What was missing is the fee, counted once.
    solde: 1660,
    detail: { ventes: 4000, fournisseurs: 1500, frais: 40, mouvements: -800, ecarts: 0 },
  });
  expect(soldeCompte("banque", donnees).detail.ventes).toBe(37000);
});

it("lists transfers and cheques only when some came in", () => {
  expect(totauxParMode(donnees.paiements, [], { frais }).map(({ mode, net }) => [mode, net])).toEqual([
    ["especes", 999],
    ["momo", 3960],
    ["carte", 16745],
    ["virement", 20000],
  ]);
});
