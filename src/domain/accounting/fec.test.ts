/*
 * Takes a handful of documents through the whole accounting export and checks the rows that come
 * out. The helper has livreEssai turn the documents into entries, then hands these to tableFec
 * with the codes and names of third parties drawn from the same documents. One test reads the rows
 * column by column, the other follows the codes from one export to a later one.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { livreEssai } from "./accordsEssai";
import { tableFec } from "./fec";
import { codesAuxiliaires, nommerTiers } from "./tiers";

const AUJOURDHUI = "2025-03-31";
const MARS = { du: "2025-03-01", au: AUJOURDHUI } as const;
/**
 * The semicolon and the quotes must come out of the table as they went in, since cells are
 * returned as plain values.
 */
const client = { _id: "client:3f2a9c1e-0000", nom: 'Awa ; "Ndiaye"', actif: true } as const;
const facture = { montant: 1_000, date: "2025-03-14", creeLe: "2025-03-14T09:00:00.000Z" } as const;
/**
 * The first two names give the same letters, BOULANGERIED, and the last two give none, so both
 * pairs need a number to tell them apart.
 */
const noms = ["Boulangerie de l’Étoile", "Boulangerie de Douala", "面包店", "Хлеб"];
const documents = {
  clients: [client],
  facturesFournisseurs: noms.map((fournisseur) => ({ ...facture, fournisseur })),
  reglements: [{ clientId: client._id, mode: "especes", montant: 250, creeLe: "2025-03-15T09:00:00.000Z" }],
} as const;

function exporter(donnees = listesEssai(documents), plan: "syscohada" | "pgc-ao" = "syscohada") {
  const reglages = { finJournee: 5, fuseau: "Africa/Douala", tresorerie: {} };
  const ecritures = livreEssai(donnees, reglages, { aujourdhui: AUJOURDHUI, taux: 0 });
  // Dividing by 100 makes a converted amount easy to spot: the 250 of the settlement is read back
  // as 2.5.
  const [entete, ...lignes] = tableFec(ecritures, MARS, {
    plan,
    codeTiers: codesAuxiliaires(donnees, AUJOURDHUI),
    nomTiers: nommerTiers(donnees, AUJOURDHUI),
    montant: (montant) => montant / 100,
  });
  return { entete, lignes };
}

test("every row has the eighteen columns, and each entry its number, its document and its day", () => {
  const { entete, lignes } = exporter();
  expect(entete).toHaveLength(18);
  const derniere = lignes.at(-1) ?? [];
  expect(derniere.slice(0, 8)).toEqual([
    "CA",
    "Caisse",
    5,
    "20250315",
    "411",
    "Clients",
    "CL3F2A9C1E",
    client.nom,
  ]);
  expect(derniere[8]).toMatch(/^CA-\w{8}$/);
  const suite = ["20250315", "Règlement d'ardoise", 0, 2.5, "", "", "20250315", "", ""];
  expect(derniere.slice(9)).toEqual(suite);
  expect(new Set(lignes.map(({ length }) => length))).toEqual(new Set([18]));
  // Four invoices and one settlement make five entries of two lines, and both lines of an entry
  // carry its number.
  expect(lignes.map((ligne) => ligne[2])).toEqual([1, 1, 2, 2, 3, 3, 4, 4, 5, 5]);
  expect(exporter(undefined, "pgc-ao").lignes.at(-1)?.slice(0, 5)).toEqual([
    "CX",
    "Diário de Caixa",
    5,
    "20250315",
    "31.1.2.1",
  ]);
});

test("two people never share a code, whatever their names, and keep it from one export to the next", () => {
  const codes = (donnees?: ReturnType<typeof listesEssai>) =>
    new Map(exporter(donnees).lignes.flatMap((ligne) => (ligne[6] ? [[ligne[7], ligne[6]]] : [])));
  const avant = codes();
  expect([...avant.values()]).toEqual(["FRBOULANGERIED", "FRBOULANGERIED2", "FR", "FR2", "CL3F2A9C1E"]);
  // This name also shortens to BOULANGERIED, but it was recorded after the others, so it must get
  // a new code and leave theirs alone.
  const suite = { ...facture, fournisseur: "Boulangerie d’Akwa", creeLe: "2025-03-20T09:00:00.000Z" };
  const apres = codes(
    listesEssai({ ...documents, facturesFournisseurs: [...documents.facturesFournisseurs, suite] }),
  );
  expect(apres.size).toBe(avant.size + 1);
  for (const [nom, code] of avant) expect(apres.get(nom)).toBe(code);
});
