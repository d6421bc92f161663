/*
 * Delivery lines are built from an article and what is due, priced by `lireLigneReception`, then
 * checked for duplicates, serial numbers and returnable crates. Most cases share a beer sold in
 * crates of 24, because a price per crate rarely divides into a whole price per bottle.
 */
import { describe, expect, it, test } from "vitest";
import type { Article } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import { documentEssai } from "@/core/data/listesEssai";
import { emballagesRecus } from "../stock/emballages";
import type { EtatNumeroSerie } from "../stock/series";
import {
  aDesDoublons,
  type LigneReceptionSaisie,
  ligneReceptionInitiale,
  lignesAvecEmballages,
  lireLigneReception,
  lireNumerosRecus,
} from "./lignesAchat";

const article = (champs: Partial<Article>) =>
  documentEssai<Article>({ _id: "article:biere", nom: "Bière", unite: "bouteille", actif: true, ...champs });
const casier = { nom: "casier", quantite: 24 };
const biere = article({ conditionnement: casier });

/**
 * `champs` goes over a fresh line that has no cost, and for the beer that line counts in packs
 * unless `parLot` says otherwise.
 */
const ligne = (champs: Partial<LigneReceptionSaisie>, de = biere) => ({
  ...ligneReceptionInitiale("l", de, undefined),
  ...champs,
});

describe("a line of a delivery", () => {
  // 48 makes two crates of 24, but 30 leaves 6 over and stays in units. A planned cost of 0 counts
  // as none, so the last cost of 250 steps in. For devices the due quantity moves to `attendu`,
  // since the scanned numbers do the counting.
  it.each([
    [
      "whole packs of what is due",
      biere,
      { quantite: 48, cout: 300 },
      { quantite: 2, parLot: true, cout: 300 },
    ],
    ["units where packs don't fit", biere, { quantite: 30 }, { quantite: 30, parLot: false, cout: 250 }],
    ["the last cost without a planned one", biere, { quantite: 24, cout: 0 }, { cout: 250 }],
    ["packs when nothing is due", biere, {}, { quantite: undefined, parLot: true }],
    ["devices one by one", article({ serie: "imei" }), { quantite: 5 }, { quantite: undefined, attendu: 5 }],
  ])("starts with %s", (_, de, commande, attendu) => {
    expect(ligneReceptionInitiale("l", de, 250, commande)).toMatchObject(attendu);
  });

  it("comes to the price that was typed, whatever it makes for one unit", () => {
    const recu = (quantite: number, prix: number) =>
      lireLigneReception(ligne({ quantite, parLot: true, cout: prix / 24 }), biere)!;
    // 48 × 208.33 is 9999.84, which still rounds to 10,000, so the cost can be kept to the
    // hundredth.
    expect(recu(2, 5000).mouvement).toEqual({ articleId: biere._id, quantite: 48, cout: 208.33 });
    // Here 2400 × 208.33 would give 499,992, so the cost has to keep all its decimals.
    const { mouvement, total } = recu(100, 5000);
    expect(total).toBe(500_000);
    expect(Math.round(mouvement.quantite * mouvement.cout!)).toBe(500_000);
  });

  // The shown price is whole: 1549.98 a crate shows as 1550, so 100 crates cost 155,000 and a
  // bottle 1550 / 24. Thirty bottles at 208 make 6240 where 208.33 would make 6250, so the cost
  // becomes 208. For 1.5 both give 312 and the decimals stay. A price of 0.4 would round to 0, so
  // it is used as it is.
  it.each([
    ["100 packs at the average cost", { quantite: 100, parLot: true, cout: 1549.98 / 24 }, 155_000, 64.58333],
    ["units of what was bought by the pack", { quantite: 30, parLot: false, cout: 208.33 }, 6240, 208],
    ["decimals that change nothing", { quantite: 1.5, parLot: false, cout: 208.33 }, 312, 208.33],
    ["less than a franc each", { quantite: 1500, parLot: false, cout: 0.4 }, 600, 0.4],
  ])("comes to its quantity at the price that it shows: %s", (_, champs, total, cout) => {
    const recue = lireLigneReception(ligne(champs), biere);
    expect(recue?.total).toBe(total);
    expect(recue?.mouvement.cout).toBeCloseTo(cout, 4);
  });

  it("is there once per article, and once per lot of a perishable one", () => {
    const lait = article({ _id: "article:lait", perissable: true });
    const articles = new Map([biere, lait].map((un) => [un._id, un]));
    const lot = (numero: string, peremption: Jour = "2027-06-01") => ligne({ lot: numero, peremption }, lait);
    // The second A1 has another expiry date, which makes it a separate line.
    expect(aDesDoublons([ligne({}), lot("A1"), lot("A2"), lot("A1", "2027-07-01")], articles)).toBe(false);
    expect(aDesDoublons([lot("A1"), lot(" a1 ")], articles)).toBe(true);
    // For goods that don't perish the article alone counts, whatever the quantities.
    expect(aDesDoublons([ligne({ quantite: 1 }), ligne({})], articles)).toBe(true);
  });
});

test("scanned numbers are sorted out, each refusal with its reason", () => {
  const [neuf, enStock, saisi] = ["490154203237518", "356938035643809", "352099001761481"];
  const registre = new Map([[enStock!, { statut: "stock" } as EtatNumeroSerie]]);
  // The new number is scanned twice yet accepted once, with no refusal for the repeat.
  expect(
    lireNumerosRecus(`${neuf}, ${neuf};abc ${enStock}\n${saisi}`, { serie: "imei" }, registre, [saisi!]),
  ).toEqual({
    acceptes: [neuf],
    refus: ["ABC : IMEI invalide", `${enStock} : déjà en stock`, `${saisi} : déjà saisi`],
  });
});

test("crates enter the stock with what they hold, bottles only once they are empty", () => {
  const vide = article({ _id: "article:vide", consigne: true });
  const caisse = article({ _id: "article:caisse", consigne: true });
  const pleine = article({ emballageId: vide._id, conditionnement: { ...casier, emballageId: caisse._id } });
  const recue = lireLigneReception(ligne({ quantite: 2, parLot: true }, pleine), pleine)!;
  const recus = emballagesRecus([recue.mouvement], [pleine, vide, caisse]);
  // Two crates of 24 bring 48 bottles and 2 empty-crate units. The bottle's own deposit article
  // gets no line.
  expect(lignesAvecEmballages([recue], recus)).toEqual([
    { articleId: pleine._id, quantite: 48 },
    { articleId: caisse._id, quantite: 2 },
  ]);
});
