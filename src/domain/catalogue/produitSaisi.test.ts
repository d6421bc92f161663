/*
 * Follows a product form from its defaults to the saved record. The table changes one valid form
 * and names the fields that must be refused; the later tests look at prices hidden by the form and
 * at the cleaning done on saving. They all start from the same valid form, so whatever is refused
 * comes from the change alone.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { produitSaisi, type SaisieProduit, saisieDeProduit, verifierProduit } from "./produitSaisi";

/**
 * "111" belongs to a product and "222" to a pack of another: a code has to be free among both.
 */
const { produits } = listesEssai({
  produits: [
    { _id: "lait", nom: "Lait", codeBarre: "111" },
    {
      _id: "eau",
      nom: "Eau",
      unitesVente: [{ id: "pack", nom: "Pack", quantite: 6, prix: 2000, codeBarre: "222" }],
    },
  ],
});
/**
 * The retail price of 600 is the bar that the wholesale prices below are held against.
 */
const correct = saisieDeProduit({ nom: "Savon", prix: 600, categorieId: "hygiene" });
const groupe = (max: number, ...noms: string[]) => ({
  id: "g",
  nom: "Cuisson",
  min: 1,
  max,
  choix: noms.map((nom) => ({ id: nom, nom, supplement: 0 })),
});
const unite = { id: "u1", nom: "Carton", quantite: 12, prix: 6000 };

// Each row holds a change, then the refused fields in the order in which `verifierProduit` lists
// them. Limits are strict: a half-wholesale price of 600 equals retail and is refused, as are two
// equal tier prices or two thresholds of 12. A tier may lack a threshold but not a price. "lait"
// may keep its own barcode.
test.each<[Partial<SaisieProduit>, ...(keyof SaisieProduit)[]]>([
  [{}],
  [{ nom: " ", prix: 0, categorieId: "" }, "nom", "prix", "categorieId"],
  [{ composition: [{ articleId: "a", quantite: 0.07 }] }],
  [{ composition: [{ articleId: "a" }] }, "composition"],
  [{ composition: [{ articleId: "", quantite: 1 }] }, "composition"],
  [{ options: [groupe(2, "Saignant", "À point")] }],
  [{ options: [groupe(2, "Saignant")] }, "options"],
  [{ options: [groupe(1, "Saignant", " ")] }, "options"],
  [{ codeBarre: "111" }, "codeBarre"],
  [{ codeBarre: " 222 " }, "codeBarre"],
  [{ _id: "lait", codeBarre: "111" }],
  [{ prixGros: { demiGros: { prix: 550, aPartirDe: 12 }, gros: { prix: 500 } } }],
  [{ prixGros: { demiGros: { prix: 600 } } }, "prixGros"],
  [{ prixGros: { gros: { aPartirDe: 48 } } }, "prixGros"],
  [{ prixGros: { demiGros: { prix: 500 }, gros: { prix: 500 } } }, "prixGros"],
  [{ prixGros: { demiGros: { prix: 550, aPartirDe: 12 }, gros: { prix: 500, aPartirDe: 12 } } }, "prixGros"],
  [{ unitesVente: [unite] }],
  [{ unitesVente: [{ ...unite, quantite: 1 }] }, "unitesVente"],
])("what %j is refused for", (changement, ...refuses) => {
  const erreurs = verifierProduit({ ...correct, ...changement }, produits, true);
  // Fields without fault are present too, as `false` or `undefined`, so only truthy ones count.
  expect(Object.keys(erreurs).filter((champ) => erreurs[champ as keyof typeof erreurs])).toEqual(refuses);
});

test("wholesale prices and packs that the form hides don't keep a product from being saved, and stay if they are right", () => {
  const gros = { gros: { prix: 500 } };
  // Both are wrong: the price equals retail, and the pack has no price.
  const cas = { prixGros: { gros: { prix: 600 } }, unitesVente: [{ ...unite, prix: undefined }] };
  // Three ways of selling that hide these fields, then an ordinary product outside a shop.
  for (const [changement, boutique] of [
    [{ parPoids: true }, true],
    [{ formule: true }, true],
    [{ prixLibre: true }, true],
    [{}, false],
  ] as const) {
    const saisie = { ...correct, ...cas, ...changement };
    expect(Object.values(verifierProduit(saisie, produits, boutique)).filter(Boolean)).toEqual([]);
    // Wrong values that nobody could see in the form are dropped on saving instead of blocking it.
    expect(produitSaisi(saisie)).toMatchObject({ prixGros: {}, unitesVente: [] });
    const juste = { prixGros: gros, unitesVente: [unite] };
    expect(produitSaisi({ ...saisie, ...juste })).toMatchObject(juste);
  }
});

test("a product is saved with clean texts, durations of whole 5 minutes, and no empty sheet", () => {
  const enregistre = (champs: Partial<SaisieProduit>) => produitSaisi({ ...correct, ...champs });
  // 92 rounds to 90. 3 would round to 5, the shortest duration, and 0 means that there is none.
  expect([92, 3, 0].map((duree) => enregistre({ duree }).duree)).toEqual([90, 5, undefined]);
  expect(
    enregistre({ nom: " Savon ", marque: " ", codeBarre: " 12 ", parc: 0, garantieMois: 0 }),
  ).toMatchObject({
    nom: "Savon",
    marque: undefined,
    codeBarre: "12",
    parc: undefined,
    garantieMois: undefined,
  });
  expect(enregistre({ sante: { dci: " Paracétamol ", dosage: " " } }).sante).toEqual({ dci: "Paracétamol" });
  // When every text is blank the whole sheet goes, not just its fields.
  expect(enregistre({ sante: { dci: " ", forme: "" } }).sante).toBeUndefined();
});
