/*
 * Checks how a unit price is chosen and how a barcode leads to a product or its pack. The price
 * cases share one product and one fixed instant, so a result moves only with the quantity, the
 * client's tier, the promotions or a changed copy of the product. The barcode cases build their
 * own products, whose list order matters.
 */
import { expect, it } from "vitest";
import type { Produit, Promotion } from "@/core/data/documents/catalogue";
import { documentEssai } from "@/core/data/listesEssai";
import { chercherCodeBarre, compositionLigne, meilleurPrix, type PalierGros } from "./prix";

const produit = documentEssai<Produit>({
  _id: "p",
  categorieId: "c",
  prix: 1000,
  prixGros: { demiGros: { prix: 900, aPartirDe: 10 }, gros: { prix: 800, aPartirDe: 50 } },
});
/**
 * With no days, dates, hours or targets it runs at any instant and on any product, so only the
 * amount taken off decides.
 */
const remiseDe = (valeur: number) =>
  documentEssai<Promotion>({
    _id: "promo",
    nom: "Promo",
    actif: true,
    jours: [],
    categories: [],
    produits: [],
    remise: { type: "montant", valeur },
  });
const prix = (quantite: number, niveauClient?: PalierGros, promotions: Promotion[] = [], article = produit) =>
  meilleurPrix(article, quantite, {
    niveauClient,
    promotions,
    instant: Date.UTC(2025, 2, 14),
    fuseau: "Africa/Douala",
    categories: [],
  });

it("gives the lowest price of the client's tier, the quantity and the promotions", () => {
  expect(prix(9)).toEqual({ prix: 1000 });
  expect(prix(10)).toEqual({ prix: 900, niveau: "demiGros" });
  expect(prix(50)).toEqual({ prix: 800, niveau: "gros" });
  expect(prix(1, "gros")).toEqual({ prix: 800, niveau: "gros" });
  expect(prix(1, "demiGros")).toEqual({ prix: 900, niveau: "demiGros" });
  // 1000 − 100 only equals the 900 of the tier; a promotion must be strictly lower to replace it.
  expect(prix(10, undefined, [remiseDe(100)])).toEqual({ prix: 900, niveau: "demiGros" });
  // 895 beats 900, so the tier disappears from the result, and prixNormal is the list price of
  // 1000, not the tier's 900.
  expect(prix(10, undefined, [remiseDe(105)])).toEqual({
    prix: 895,
    promotion: { id: "promo", nom: "Promo", prixNormal: 1000 },
  });
  // A tier at 0 is skipped as if it weren't set, and 1100 isn't below the list price, so neither
  // applies.
  const paliers = { demiGros: { prix: 0 }, gros: { prix: 1100 } };
  expect(prix(99, "gros", [], { ...produit, prixGros: paliers })).toEqual({ prix: 1000 });
  const memePrix = { demiGros: { prix: 900 }, gros: { prix: 900 } };
  expect(prix(1, "gros", [], { ...produit, prixGros: memePrix }).niveau).toBe("demiGros");
  // Those that a product sold by weight has kept stand in no form.
  expect(prix(50, "gros", [], { ...produit, parPoids: true })).toEqual({ prix: 1000 });
});

it("finds a code on a product or on one of its packs, the first of the list winning", () => {
  const pack = { id: "u", nom: "Pack", quantite: 12, prix: 10000, codeBarre: "222" };
  // A rounded third: 12 × 0.3333 is 3.9996, which must come out as 4 pieces.
  const composition = [{ articleId: "a", quantite: 0.3333 }];
  const eau = documentEssai<Produit>({ codeBarre: "111", unitesVente: [pack], composition });
  const jus = documentEssai<Produit>({ codeBarre: "222" });
  expect(chercherCodeBarre([eau, jus], "222")).toEqual({ produit: eau, unite: pack });
  expect(chercherCodeBarre([jus, eau], "222")).toEqual({ produit: jus });
  expect(chercherCodeBarre([jus, eau], "")).toBeUndefined();
  expect(compositionLigne(eau, pack)).toEqual([{ articleId: "a", quantite: 4 }]);
});
