/*
 * Checks when a promotion runs, what price it gives, which one wins for a product and how it is
 * worded. The cases start from an active discount of 10 % with no limit of day, hour or target,
 * and override only what they test. Instants are written in local time of March 2025 and turned
 * into UTC, so the weekday and the date can be read from the case.
 */
import { describe, expect, it } from "vitest";
import type { Promotion, RemisePromotion } from "@/core/data/documents/catalogue";
import { documentEssai } from "@/core/data/listesEssai";
import {
  etatPromotion,
  libelleJours,
  libelleRemisePromo,
  meilleurePromotion,
  prixPromotionnel,
  promotionEnCours,
} from "./promotions";

const FUSEAU = "Africa/Douala";
const promotion = (champs: Partial<Promotion> = {}) =>
  documentEssai<Promotion>({
    actif: true,
    jours: [],
    categories: [],
    produits: [],
    remise: { type: "pourcentage", valeur: 10 },
    ...champs,
  });
/** The zone is one hour ahead of UTC. 14 March 2025 is a Friday. */
const a = (jour: number, heure: number, minute = 0) => Date.UTC(2025, 2, jour, heure - 1, minute);

it("runs at its hours, a night counting for the evening on which it began", () => {
  // Friday night only, and Friday the 14th is also the last day. At 01:00 on Saturday it still
  // runs, because that hour counts for Friday; at 01:00 on Friday it doesn't, because that hour
  // counts for Thursday.
  const nuit = promotion({ jours: [5], debut: "22:00", fin: "02:00", au: "2025-03-14" });
  // The opening minute is included and the closing one isn't: 17:00 runs, 19:00 doesn't.
  const soir = promotion({ debut: "17:00", fin: "19:00" });
  // An hour that can't be read, such as "8h", lifts the limit of hours altogether, so that
  // promotion runs at noon despite its end at 10:00.
  const cas: [Promotion, number, boolean][] = [
    [nuit, a(14, 23, 30), true],
    [nuit, a(15, 1), true],
    [nuit, a(15, 23), false],
    [nuit, a(14, 1), false],
    [soir, a(14, 17), true],
    [soir, a(14, 19), false],
    [promotion({ debut: "8h", fin: "10:00" }), a(14, 12), true],
    [promotion({ du: "2025-03-15" }), a(14, 12), false],
    [promotion({ jours: [1] }), a(14, 12), false],
    [promotion({ actif: false }), a(14, 12), false],
  ];
  for (const [promo, instant, attendu] of cas) expect(promotionEnCours(promo, instant, FUSEAU)).toBe(attendu);
  expect([a(15, 1), a(15, 12), a(13, 12)].map((instant) => etatPromotion(nuit, instant, FUSEAU))).toEqual([
    "cours",
    "terminee",
    "programmee",
  ]);
});

it("rounds a price to what cash can pay", () => {
  // 10 % off 1125 is 1012.5, halfway between two multiples of 5, and goes up to 1015. A discount
  // larger than the price stops at 0, and a lot leaves 997 as it is, not even rounded.
  const cas: [number, RemisePromotion, number][] = [
    [1125, { type: "pourcentage", valeur: 10 }, 1015],
    [333, { type: "pourcentage", valeur: 10 }, 300],
    [100, { type: "montant", valeur: 100 }, 0],
    [100, { type: "montant", valeur: 300 }, 0],
    [997, { type: "lot", quantite: 2, prix: 10 }, 997],
  ];
  for (const [prix, remise, attendu] of cas) expect(prixPromotionnel(prix, remise)).toBe(attendu);
});

it("chooses the lowest price among the promotions of the product, its category or its parent", () => {
  const produit = { _id: "p", categorieId: "bieres", prix: 1000 };
  const categories = [{ _id: "bieres", parentId: "boissons" }, { _id: "boissons" }];
  const meilleure = (...promotions: Promotion[]) =>
    meilleurePromotion(produit, promotions, { instant: a(14, 12), fuseau: FUSEAU, categories });
  // Reaches the product through the parent of its category and gives 900, the same as the 100 off
  // below; the earlier of the two in the list is kept.
  const dix = promotion({ categories: ["boissons"] });
  const centFrancs = promotion({ produits: ["p"], remise: { type: "montant", valeur: 100 } });
  const plats = promotion({ categories: ["plats"], remise: { type: "pourcentage", valeur: 50 } });
  expect(meilleure(plats, dix, centFrancs)).toEqual({ promotion: dix, prix: 900 });
  expect(meilleure(dix, promotion({ remise: { type: "pourcentage", valeur: 20 } }))?.prix).toBe(800);
  // 998 rounds back to 1000, which is no lower than the list price, so there is no promotion to
  // show.
  expect(meilleure(plats, promotion({ remise: { type: "montant", valeur: 2 } }))).toBeUndefined();
});

describe("labels", () => {
  it("of days and discounts", () => {
    // A range needs at least three days in a row, counted from Monday: Sunday closes the week, so
    // it follows Saturday but doesn't precede Monday.
    const cas: [number[], string][] = [
      [[], "Tous les jours"],
      [[5, 1, 2, 3, 4], "Lun – Ven"],
      [[5, 6, 0], "Ven – Dim"],
      [[0, 1], "Lun, Dim"],
      [[0, 1, 2], "Lun, Mar, Dim"],
    ];
    for (const [jours, attendu] of cas) expect(libelleJours(jours)).toBe(attendu);
    const remises: RemisePromotion[] = [
      { type: "lot", quantite: 3, prix: 1000 },
      { type: "pourcentage", valeur: 20 },
      { type: "montant", valeur: 500 },
    ];
    expect(remises.map((remise) => libelleRemisePromo(remise, (n) => `${n} F`))).toEqual([
      "3 pour 1000 F",
      "−20 %",
      "−500 F",
    ]);
  });
});
