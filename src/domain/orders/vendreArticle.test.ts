/*
 * Checks which answer `vendreArticle` gives first when several could apply: a question to the
 * seller, a refusal, or a finished line. `vendre` sells one product from a small fixed catalogue
 * and folds the verdict into a string, so that each row of the table states its whole outcome.
 * Rows that combine two obstacles fix the order of the checks.
 */
import { expect, test } from "vitest";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { type PlaceVente, type Precisions, vendreArticle } from "./vendreArticle";

/**
 * `min: 1` is what makes the choice be asked for. "Saignant" serves a product that is inactive in
 * the lists below, so picking it gets the sale refused.
 */
const CUISSON = {
  id: "c",
  nom: "Cuisson",
  min: 1,
  max: 1,
  choix: [
    { id: "bleu", nom: "Bleu", supplement: 0 },
    { id: "saignant", nom: "Saignant", supplement: 0, produitId: "produit:retire" },
  ],
};
const TELEPHONE = { composition: [{ articleId: "article:mobile", quantite: 1 }] };
const PACK = { id: "p", nom: "Pack", quantite: 6, prix: 5_000 };

/**
 * Unless a row says otherwise, the product costs 1,000 and the list has room for 10 units with
 * none present.
 */
const vendre = (champs: Partial<Produit>, precisions: Precisions = {}, place: Partial<PlaceVente> = {}) => {
  const produit = documentEssai<Produit>({
    _id: "produit:1",
    nom: "Article",
    prix: 1_000,
    categorieId: "c",
    actif: true,
    ...champs,
  });
  const listes = listesEssai({
    produits: [produit, documentEssai<Produit>({ _id: "produit:retire", actif: false })],
    articles: [documentEssai<Article>({ _id: "article:mobile", serie: "serie" })],
  });
  const contexte = { ...listes, instant: 0, fuseau: "UTC", place: { limite: 10, presents: 0, ...place } };
  const verdict = vendreArticle(produit, precisions, contexte);
  if ("demande" in verdict) return verdict.demande;
  if ("refus" in verdict) return verdict.refus.detail;
  const { nom, prix, qte, series } = verdict.ligne;
  // Absent parts are dropped, so a serial number shows only where the line carries one.
  return [qte, nom, prix, series?.[0]?.numero].filter(Boolean).join(" ");
};

// Quantities are floored, 2.7 to 2, and a device with a number is sold singly even when 3 are
// asked. The pack needs 5 + 6 = 11 places out of 10, and its refusal quotes the limit, not the 5
// left. Half a kilo at 1,000 gives 500 and passes a limit of 0, since weighed goods count no
// pieces.
test.each<[string, Partial<Produit>, Precisions, Partial<PlaceVente>, string]>([
  ["a plain article", {}, { quantite: 2.7 }, {}, "2 Article 1000"],
  ["the kilo asks its weight", { parPoids: true, options: [CUISSON] }, {}, {}, "poids"],
  [
    "weighed goods leave the stock by their weight",
    { parPoids: true },
    { poids: 0.5 },
    { limite: 0 },
    "1 Article · 0,500 kg 500",
  ],
  ["a free price is asked", { prixLibre: true }, {}, {}, "prix"],
  ["choices come before the stock", { options: [CUISSON] }, {}, { limite: 0 }, "options"],
  [
    "a choice goes with the product that it serves",
    { options: [CUISSON] },
    { choix: { c: ["saignant"] } },
    {},
    "Article · Saignant",
  ],
  ["a pack counts its pieces", {}, { unite: PACK }, { presents: 5 }, "Plus que 10 Article en stock."],
  [
    "expired lots are told from an empty shelf",
    {},
    {},
    { limite: 0, lotsBloques: true },
    expect.stringContaining("périmés"),
  ],
  [
    "nobody is disturbed for what can't be sold",
    { validation: true },
    {},
    { limite: 0 },
    "Article est épuisé.",
  ],
  [
    "an agreement comes before the device is looked for",
    { validation: true, ...TELEPHONE },
    {},
    {},
    "accord",
  ],
  [
    "a device names itself, at a typed price too",
    { prixLibre: true, ...TELEPHONE },
    { prix: 90_000 },
    {},
    "serie",
  ],
  ["and is sold one by one", TELEPHONE, { numero: "AB1", quantite: 3 }, {}, "1 Article 1000 AB1"],
])("%s", (_, produit, precisions, place, attendu) => {
  // `toEqual` is needed because one row expects an asymmetric matcher, `expect.stringContaining`,
  // which `toBe` would compare by identity.
  expect(vendre(produit, precisions, place)).toEqual(attendu);
});
