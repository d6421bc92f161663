/*
 * Checks how a quote is folded from its first version, its changes and its steps, then what is
 * derived from it: status, deadline, number, figures, search and message. The helpers build
 * partial documents and read them through `listeDevis` with a fixed day and zone, so nothing
 * depends on the clock.
 */
import { describe, expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { DevisInitial, EtapeDevis, ModifDevis } from "@/core/data/documents/ventes";
import {
  chiffresDevis,
  type Devis,
  devisCorrespond,
  echeanceDevis,
  listeDevis,
  messageDevis,
  numeroDevis,
} from "./devis";

/**
 * The lines come to 2 × 1250 = 2500 and 2.5 × 333 = 832.5, rounded to 833: hence the 3333 found in
 * the tests below.
 */
const devisInitial = (champs: Partial<DevisInitial> = {}) =>
  ({
    _id: "proforma:1",
    type: "proforma",
    numero: "PF-0001",
    // Already 1 March in Maputo.
    creeLe: "2024-02-29T22:30:00.000Z",
    client: { nom: "École Soleil", telephone: "+237677123456" },
    lignes: [
      { nom: "Ciment", prix: 1250, qte: 2 },
      { nom: "Sable", prix: 333, qte: 2.5 },
    ],
    validiteJours: 15,
    ...champs,
  }) as DevisInitial;

/**
 * A change carries all the fields of a quote, not just those that differ: here the rest comes from
 * a fresh first version.
 */
const modif = (creeLe: string, champs: Partial<ModifDevis>) =>
  ({ ...devisInitial(), _id: creeLe, proformaId: "proforma:1", creeLe, ...champs }) as unknown as ModifDevis;

/** Steps in an order that isn't theirs: lists come in the order of ids. */
const etapes = (...noms: EtapeDevis["etape"][]) =>
  noms
    .map((etape, rang) => ({
      proformaId: "proforma:1",
      etape,
      creeLe: `2024-03-02T1${rang}`,
      commandeId: etape,
    }))
    .reverse() as unknown as EtapeDevis[];

const lire = (
  aujourdhui: Jour,
  devisInitiaux: DevisInitial[] = [devisInitial()],
  etapesDevis: EtapeDevis[] = [],
  modifsDevis: ModifDevis[] = [],
) =>
  listeDevis({ ...COLLECTIONS_VIDES, devisInitiaux, etapesDevis, modifsDevis }, aujourdhui, "Africa/Maputo");

const seul = (...champs: Parameters<typeof lire>) => lire(...champs)[0] as Devis;

// Created on 1 March in the shop's zone and valid for 15 days, the quote holds through 16 March.
// Only one still waiting for an answer runs out. The latest answer wins, but a sale outweighs even
// a refusal that comes after it.
it.each<[EtapeDevis["etape"][], Devis["statut"], Devis["statut"]]>([
  [[], "brouillon", "echu"],
  [["envoye"], "envoye", "echu"],
  [["accepte"], "accepte", "accepte"],
  [["accepte", "refuse"], "refuse", "refuse"],
  [["refuse", "accepte"], "accepte", "accepte"],
  [["accepte", "vente", "refuse"], "vendu", "vendu"],
])("after %j a quote is %s, and %s once it has run out", (faites, dernierJour, lendemain) => {
  // Passing undefined keeps the default quote.
  expect(seul("2024-03-16", undefined, etapes(...faites)).statut).toBe(dernierJour);
  expect(seul("2024-03-17", undefined, etapes(...faites)).statut).toBe(lendemain);
});

it("takes every field of the latest change, and counts the validity from the creation", () => {
  // The newer change stands first, so taking the last of the list would fail.
  const modifs = [
    modif("2024-03-20T10", { validiteJours: 30, remise: 4000 }),
    modif("2024-03-05T10", { note: "Livré", objet: "Villa" }),
  ];
  const devis = seul("2024-03-25", undefined, [], modifs);
  // 30 days from 1 March end on the 31st; counted from the change, they would run into April. The
  // discount of 4000 exceeds the 3333 of the lines, and the net stops at 0.
  expect(devis).toMatchObject({
    _id: "proforma:1",
    numero: "PF-0001",
    statut: "brouillon",
    valideJusquau: "2024-03-31",
    brut: 3333,
    remise: 4000,
    net: 0,
  });
  // The older change set both; the newer one has neither, and nothing is merged between them.
  expect([devis.note, devis.objet]).toEqual([undefined, undefined]);
});

// The last day is 16 March: 4 days ahead is calm, 3 is the threshold. Once past, the count is
// negative and so still urgent.
it.each<[Jour, string, boolean]>([
  ["2024-03-12", "expire dans 4 jours", false],
  ["2024-03-13", "expire dans 3 jours", true],
  ["2024-03-16", "expire aujourd’hui", true],
  ["2024-03-17", "échu depuis 1 jour", true],
])("on %s a quote of 1 March says: %s", (jour, texte, urgent) => {
  expect(echeanceDevis(seul(jour), jour)).toEqual({ texte, urgent });
});

it("numbers after the highest quote present, and after their count", () => {
  expect(numeroDevis([])).toBe("PF-0001");
  expect(numeroDevis([{ numero: "PF-0007" }, { numero: "PF-0001" }])).toBe("PF-0008");
  // Four digits are a minimum width, not a limit.
  expect(numeroDevis([{ numero: "PF-9999" }])).toBe("PF-10000");
});

describe("a list of quotes", () => {
  const de = (rang: number, creeLe: string, champs: Partial<DevisInitial> = {}) =>
    devisInitial({ _id: `proforma:${rang}`, numero: `PF-000${rang}`, creeLe, ...champs });
  // These steps name no order, so none of the sales can be taken for an abandoned one.
  const etape = (rang: number, nom: string) =>
    ({ proformaId: `proforma:${rang}`, etape: nom, creeLe: "2024-03-10" }) as EtapeDevis;
  const liste = lire(
    "2024-03-31",
    [
      de(1, "2024-02-29T10:00:00Z"),
      de(2, "2024-03-01T10:00:00Z"),
      de(3, "2024-03-18T10:00:00Z", { objet: "Clôture du stade" }),
      de(4, "2024-03-20T10:00:00Z"),
      de(5, "2024-03-21T10:00:00Z", { client: { nom: "Awa", entreprise: "Bâti Plus" } }),
    ],
    [etape(1, "vente"), etape(2, "vente"), etape(4, "refuse"), etape(5, "accepte")],
  );

  it("tells what they bring, how many are sold and who is to be reminded", () => {
    // Each quote is worth 3333. Quotes 3 and 5 are open, and 5 is accepted. Quote 1 was created 31
    // days before and falls out of the 30 days, which leaves 2. Two sold out of three decided make
    // 67 percent. Quote 3 ends on 2 April, two days away, and is the one to remind.
    expect(chiffresDevis(liste, "2024-03-31", "UTC")).toEqual({
      cours: 6666,
      acceptes: 3333,
      vendus30: 3333,
      transformation: 67,
      aRelancer: 1,
    });
    // With nothing decided there is no rate, instead of a division by zero.
    expect(chiffresDevis([], "2024-03-31", "UTC").transformation).toBeUndefined();
  });

  // Blank text finds all of them. Quote 5 has another client, without a phone, so neither the
  // school nor the digits find it; `BATI` reaches its company whatever the accents and case.
  it.each([
    ["  ", "5 4 3 2 1"],
    ["ecole", "4 3 2 1"],
    ["677 12 34", "4 3 2 1"],
    ["BATI", "5"],
    ["stade", "3"],
    ["pf-0004", "4"],
    ["<b>", ""],
  ])("finds %j in %j, newest first", (recherche, trouves) => {
    // Filtering keeps the order of the list, so this also checks that it was sorted newest first.
    const numeros = liste.filter((devis) => devisCorrespond(devis, recherche));
    expect(numeros.map(({ numero }) => numero.at(-1)).join(" ")).toBe(trouves);
  });
});

it("writes the message that goes with a quote", () => {
  const devis = seul("2024-03-05", [devisInitial({ objet: "la clôture" })]);
  // The formatter is a plain one, which leaves the rounding of 832.5 to 833 visible. The quantity
  // is written with a decimal comma.
  expect(messageDevis(devis, "Quincaillerie", (montant) => `${montant} F`)).toBe(
    [
      "Bonjour École Soleil,",
      "Voici notre devis PF-0001 pour la clôture :",
      "2 × Ciment : 2500 F",
      "2,5 × Sable : 833 F",
      "Total : 3333 F.",
      "Valable jusqu’au 16 mars 2024. Quincaillerie",
    ].join("\n"),
  );
});
