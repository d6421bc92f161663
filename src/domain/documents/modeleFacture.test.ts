/*
 * Checks the invoice built from a sale: its total rows, what was paid or is still owed, its
 * article rows, its client block and its look. One base ticket and one issuer serve the whole
 * suite, and a case overrides just the ticket fields it is about. Totals are compared as "label
 * amount" texts, so both the sums and the French number format have to hold.
 */
import { expect, it } from "vitest";
import type { Ticket } from "@/core/data/documents/ventes";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { modeleFacture } from "./modeleFacture";

const reglages = reglagesEtablissement();
/**
 * The rate of 10 differs on purpose from the 19.25 frozen in a ticket below, which shows which of
 * the two is printed. The layout and the colour are values that the invoice has to replace by its
 * defaults.
 */
const emetteur = {
  ...reglages,
  nom: "Quincaillerie du Wouri",
  fiscalite: { ...reglages.fiscalite, tva: true, taux: 10, niu: "M01" },
  documents: { mtn: "677", modele: 'x" onload="' as never, couleur: "red;" },
};

/**
 * The base ticket holds one line of 2.5 × 4001 = 10 002.5, rounded to 10 003, with no payment and
 * no VAT of its own.
 */
const facturer = (ticket: Partial<Ticket>, client = { nom: "Awa", entreprise: " AWA " }) =>
  modeleFacture({
    emetteur,
    ticket: {
      numero: "C1-7",
      creeLe: "2027-01-01T10:00:00Z",
      lignes: [{ nom: "Ciment", qte: 2.5, prix: 4001 }],
      brut: 10_003,
      remise: 0,
      net: 10_003,
      paiements: [],
      ...ticket,
    } as Ticket,
    client,
  });
const sommes = ({ totaux = [] }: ReturnType<typeof facturer>) =>
  totaux.map(({ libelle, valeur }) => `${libelle} ${valeur}`);

it("states the VAT that the ticket froze, and beside it the tourist tax, so that the rows add up", () => {
  // The ticket's net exceeds HT plus VAT: 10 000 - 7547 - 1453 leaves 1000, which has to appear as
  // the tourist tax.
  const facture = facturer({ remise: 3, net: 10_000, tva: { taux: 19.25, ht: 7547, montant: 1453 } });
  expect(sommes(facture)).toEqual([
    "Sous-total 10 003 F",
    "Remise -3 F",
    "Total HT 7 547 F",
    "TVA 19,25 % 1 453 F",
    "Taxe de séjour 1 000 F",
    "Total TTC 10 000 F",
  ]);
  expect(facture.lignes[0]?.cellules).toEqual(["Ciment", "2,5", "4 001 F", "10 003 F"]);
  // VAT is on in the settings, but this ticket froze none, so a single total row is left.
  expect(sommes(facturer({}))).toEqual(["Total 10 003 F"]);
});

it.each([
  [
    "paid with the credit of a card",
    [{ mode: "ardoise", prepaye: true, montant: 10_003, libelle: "Carte prépayée" }],
    ["Réglé · Carte prépayée 10 003 F", "Acquittée ✓"],
    "PAYÉE",
    undefined,
  ],
  [
    "half on the tab",
    [
      { mode: "especes", montant: 5000 },
      { mode: "ardoise", montant: 5003 },
    ],
    ["Réglé · Espèces 5 000 F", "Reste dû 5 003 F"],
    undefined,
    ["MTN Mobile Money : 677"],
  ],
  ["all on the tab", [{ mode: "ardoise", montant: 10_003 }], [], undefined, ["MTN Mobile Money : 677"]],
])("tells what is owed of a sale %s", (_, paiements, attendues, tampon, instructions) => {
  const facture = facturer({ paiements: paiements as Ticket["paiements"] });
  // The first row is the total of 10 003 F, the same in each case. When all is on the tab nothing
  // follows it, and the amount due shows through the payment instructions alone.
  expect(sommes(facture).slice(1)).toEqual(attendues);
  expect([facture.tampon?.texte, facture.paiement]).toEqual([tampon, instructions]);
});

it("bills what is sold by measure in its unit, at the price of one", () => {
  // One cut is 31.5 × 5800 = 182 700. A tenth off gives 164 430, hence the 5 220 F per m² expected
  // below.
  const carrelage = { qte: 1, poids: 31.5, mesure: { unite: "m2", prix: 5800 } } as const;
  const { lignes } = facturer({
    lignes: [
      { ...carrelage, nom: "Carrelage · 31,5 m²", prix: 182_700 },
      // Two cuts of the same length in one row, and a tenth off the price.
      { ...carrelage, nom: "Carrelage · 31,5 m²", qte: 2, prix: 164_430 },
      // From a quote, whose quantity is the measure.
      { nom: "Tuyau", qte: 12.5, prix: 900, mesure: { unite: "m", prix: 900 } },
      { nom: "Clous · 0,750 kg", qte: 1, prix: 1013, poids: 0.75, mesure: { unite: "kg", prix: 1350 } },
    ],
  });
  expect(lignes.map(({ cellules }) => cellules)).toEqual([
    ["Carrelage", "31,5 m²", "5 800 F", "182 700 F"],
    ["Carrelage", "63 m²", "5 220 F", "328 860 F"],
    ["Tuyau", "12,5 m", "900 F", "11 250 F"],
    ["Clous", "0,750 kg", "1 350 F", "1 013 F"],
  ]);
});

it("names a client once, and takes from the settings only a known layout and a true colour", () => {
  const { client, marque } = facturer({});
  // The two names differ by case and spaces alone, so the company's is kept as typed and the
  // person's isn't repeated under it.
  expect(client).toEqual({ nom: " AWA ", lignes: [] });
  expect(marque).toEqual({ modele: "moderne", couleur: "#1D2B45" });
});
