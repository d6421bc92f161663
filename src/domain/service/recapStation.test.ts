/*
 * Checks what one station gets out of orders shared with another: its part of payments, discounts
 * and refunds, then the articles it sold in a day. One order at table T1 carries the cases, read
 * for the bar unless told otherwise. `lire` lays a test's lists over the base, so a list of the
 * same name replaces the base's.
 */
import { describe, expect, test } from "vitest";
import type { Ligne, Paiement, Remise, Retour } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { recapStation } from "./recapStation";

const a = (heure: string) => `2025-03-10T${heure}:00.000Z`;
const [DEBUT, FIN] = [a("06:00"), "2025-03-11T06:00:00.000Z"];
const ligne = (nom: string, station: string, prix: number, champs: Partial<Ligne> = {}): Partial<Ligne> => ({
  _id: nom,
  produitId: nom,
  nom,
  station,
  prix,
  qte: 1,
  commandeId: "c1",
  creeLe: a("12:00"),
  ...champs,
});
const base = {
  tables: [{ _id: "t1", nom: "T1" }],
  commandes: [{ _id: "c1", tableId: "t1", serveurId: "utilisateur:awa" as const }],
};
/**
 * The bar weighs 30,000 out of 100,000, so its part of a payment on this bill is 30 percent.
 */
const ADDITION = [ligne("bieres", "bar", 30_000), ligne("plats", "cuisine", 70_000)];
const lire = (listes: Parameters<typeof listesEssai>[0], station = "bar") =>
  recapStation(listesEssai({ ...base, ...listes }), station, { debut: DEBUT, fin: FIN }, []);

describe("a station has its part of each payment", () => {
  // A given `champs` replaces the default whole, so it has to name the mode itself.
  const paiement = (montant: number, champs: Partial<Paiement> = { mode: "especes" }) => ({
    commandeId: "c1",
    montant,
    creeLe: a("14:00"),
    ...champs,
  });
  // In each case the settled, waiting and reduced sums add up to the bar's 30,000: 27,000 + 3,000
  // after the discount, 18,000 + 12,000 when 60,000 was paid before the bill grew.
  test.each<{
    cas: string;
    paiements: Partial<Paiement>[];
    remises?: Partial<Remise>[];
    ouverte?: boolean;
    regle: [string, number][];
    attente?: number;
    reduit?: number;
  }>([
    { cas: "all in cash", paiements: [paiement(100_000)], regle: [["especes", 30_000]] },
    {
      cas: "in two ways",
      paiements: [paiement(40_000), paiement(60_000, { mode: "momo", operateur: "mtn" })],
      regle: [
        ["mtn", 18_000],
        ["especes", 12_000],
      ],
    },
    {
      cas: "after a discount",
      paiements: [paiement(90_000)],
      remises: [{ commandeId: "c1", montant: 10_000 }],
      regle: [["especes", 27_000]],
      reduit: 3_000,
    },
    {
      cas: "before the bill was added to",
      paiements: [paiement(60_000)],
      regle: [["especes", 18_000]],
      attente: 12_000,
    },
    {
      cas: "in part",
      paiements: [paiement(40_000)],
      ouverte: true,
      regle: [["especes", 12_000]],
      attente: 18_000,
    },
    {
      cas: "on a tab, and from a deposit",
      paiements: [
        paiement(80_000, { mode: "ardoise", clientId: "k1" }),
        paiement(20_000, { mode: "ardoise", prepaye: true, clientId: "k1" }),
      ],
      regle: [
        ["ardoise", 24_000],
        ["prepaye", 6_000],
      ],
    },
  ])("$cas", ({ paiements, remises = [], ouverte, regle, attente = 0, reduit = 0 }) => {
    const recap = lire({
      lignes: ADDITION,
      paiements,
      remises,
      clotures: ouverte ? [] : [{ commandeId: "c1" }],
    });
    // Spread into an array, the entries are compared in order too: 18,000 by mtn comes before
    // 12,000 in cash, though it was paid second.
    expect([...recap.regle]).toEqual(regle);
    expect(recap).toMatchObject({ total: 30_000, attente, reduit });
  });

  const rendre = (ligneId: string, montant: number, mode: Retour["mode"] = "especes") => ({
    commandeId: "c1",
    mode,
    montant,
    lignes: [{ ligneId, nom: "", qte: 1, prix: montant }],
  });
  // Giving back 70,000 of kitchen plates leaves the bar's 30,000 alone, while 10,000 of its own
  // beers comes off in full, not at 30 percent. For the overpayment, its 60,000 out of 200,000
  // loses 30,000 out of the 100,000 given back.
  test.each<[string, number, ReturnType<typeof rendre>, number]>([
    ["of another's article leaves its share", 100_000, rendre("plats", 70_000), 30_000],
    ["of its own article lowers it", 100_000, rendre("bieres", 10_000), 20_000],
    ["as a credit note stays in the till", 100_000, rendre("bieres", 10_000, "avoir"), 30_000],
    ["of what was paid too much lowers it by its part", 200_000, rendre("trop-percu:c1", 100_000), 30_000],
  ])("what is given back %s", (_cas, paye, retour, especes) => {
    const clotures = [{ commandeId: "c1" }];
    const recap = lire({ lignes: ADDITION, paiements: [paiement(paye)], retours: [retour], clotures });
    expect([...recap.regle]).toEqual([["especes", especes]]);
    // A refund changes the money settled, not the sale: the total stays, and nothing goes back to
    // waiting.
    expect(recap).toMatchObject({ total: 30_000, attente: 0, reduit: 0 });
  });

  test("Mobile Money and tabs are told one by one", () => {
    const { mobile, ardoises } = lire({
      lignes: ADDITION,
      clients: [{ _id: "k1", nom: "Mme Fotso" }],
      paiements: [
        paiement(50_000, { mode: "momo", operateur: "orange", reference: "OM-1" }),
        paiement(30_000, { mode: "ardoise", clientId: "k1" }),
        paiement(20_000, { mode: "ardoise", clientId: undefined }),
      ],
    });
    expect(mobile).toMatchObject([
      { table: "T1", canal: "orange", part: 15_000, montant: 50_000, reference: "OM-1" },
    ]);
    // The second tab has no client id and falls back to the name `Client`. The parts are 30
    // percent of 30,000 and of 20,000.
    expect(ardoises).toMatchObject([
      { client: "Mme Fotso", part: 9_000 },
      { client: "Client", part: 6_000 },
    ]);
  });
});

test("a day holds its own articles, a menu shared by what was served of it and mixers apart", () => {
  const sous = { parentId: "menu" };
  // The start of the day is included and its end excluded: `aube` at 06:00 counts, `hier` at 05:59
  // and `demain` at the next 06:00 do not.
  const { articles, total } = lire({
    lignes: [
      ligne("hier", "bar", 900, { creeLe: a("05:59") }),
      ligne("aube", "bar", 500, { creeLe: DEBUT }),
      ligne("demain", "bar", 900, { creeLe: FIN }),
      ligne("annulee", "bar", 900),
      ligne("frais:livraison", "bar", 1_500),
      ligne("menu", "cuisine", 9_000, { formule: true }),
      ligne("vin", "bar", 0, sous),
      ligne("plat", "cuisine", 0, sous),
      ligne("dessert", "cuisine", 0, sous),
      ligne("refuse", "cuisine", 0, sous),
      ligne("whisky", "bar", 45_000),
      ligne("soda", "bar", 700),
      ligne("s2", "bar", 0, { produitId: "soda", qte: 3, parentId: "whisky", diluant: true, nom: "# soda" }),
    ],
    annulations: [{ ligneId: "annulee" }, { ligneId: "refuse" }],
  });
  // The refused component is cancelled, so the menu's 9,000 is split in three and the wine gets
  // 3,000, where four parts would give 2,250. `s2` shares the product of `soda` but keeps a row of
  // its own, with its quantity of 3 and no amount.
  expect(articles.map(({ nom, qte, total: montant, diluant }) => [nom, qte, montant, diluant])).toEqual([
    ["whisky", 1, 45_000, false],
    ["vin", 1, 3_000, false],
    ["soda", 1, 700, false],
    ["aube", 1, 500, false],
    ["# soda", 3, 0, true],
  ]);
  // This is 45,000 + 3,000 + 700 + 500: the delivery fee is left out even though its station is
  // the bar.
  expect(total).toBe(49_200);
});
