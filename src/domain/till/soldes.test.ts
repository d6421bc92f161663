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
    { sens: "sortie", nature: "depot", montant: 30000, creeLe },
    { sens: "sortie", nature: "achat", montant: 3, creeLe },
  ],
  reglementsFournisseurs: [
    { mode: "cheque", montant: 2000, creeLe },
    { mode: "momo", montant: 1500, creeLe },
  ],
});
const frais = { carte: 1.5, momo: 1 };

it("computes the balance of the bank and of Mobile Money since its starting day", () => {
  const soldes = { banque: { montant: 100_000, le: "2025-03-10" } };
  expect(soldeCompte("banque", donnees, { frais, soldes })).toMatchObject({
    entrees: 60500,
    sorties: 3000,
    frais: 150,
    solde: 157_350,
    detail: { ventes: 30000, ardoises: 500, remboursements: 1000, depots: 30000, fournisseurs: 2000 },
  });
  expect(soldeCompte("momo", donnees, { frais, soldes })).toMatchObject({
    entrees: 4000,
    sorties: 1500,
    solde: 2460,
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
