/*
 * Checks the mixers that come with a bottle, from the catalogue to the lines of an order. A small
 * list of products gives the rights of each bottle, and those of the whisky then serve to test
 * choices, what is left after earlier servings, and the articles built from a choice.
 */
import { expect, test } from "vitest";
import type { Ligne } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import {
  diluantsADonner,
  droitsDiluants,
  lignesDiluants,
  resteDiluants,
  totalReste,
  verifierDiluants,
} from "./diluants";

const avec = (...liqueurs: string[]) => ({ liqueurs });
/**
 * Each product covers one case: whisky falls back on the default of 3, gin and rhum include 0, jus
 * is inactive, and glace is counted apart, 1 per bottle.
 */
const { produits } = listesEssai({
  produits: [
    { _id: "whisky", nom: "Whisky", actif: true },
    { _id: "gin", nom: "Gin", actif: true, diluantsCompris: 0 },
    { _id: "rhum", nom: "Rhum", actif: true, diluantsCompris: 0 },
    { _id: "biere", nom: "Bière", actif: true },
    { _id: "cola", nom: "Cola", actif: true, diluant: avec("whisky", "gin") },
    { _id: "soda", nom: "Soda", actif: true, diluant: avec("whisky") },
    { _id: "jus", nom: "Jus", actif: false, diluant: avec("whisky") },
    { _id: "glace", nom: "Seau", actif: true, diluant: { ...avec("whisky", "rhum"), aPart: 1 } },
  ],
});
const produit = (id: string) => produits.find(({ _id }) => _id === id)!;
const droits = (id: string) => droitsDiluants(produit(id), produits);
const whisky = droits("whisky")!;

test.each([
  // [bottle, mixers of the pool per bottle, those of the pool, those apart]
  ["whisky", [3, ["cola", "soda"], ["glace"]]],
  ["rhum", [0, [], ["glace"]]],
  ["gin", undefined],
  ["biere", undefined],
  ["cola", undefined],
])("%s comes with its own mixers", (id, attendu) => {
  const { commun, aPart } = droits(id) ?? {};
  const lu = commun && [
    commun.nombre,
    commun.diluants.map(({ _id }) => _id),
    aPart?.map((un) => un.produit._id),
  ];
  expect(lu).toEqual(attendu);
});

// One bottle allows 3 from the pool and 1 glace. The choice of -1 and 4 adds up to 3, so only the
// check on each quantity refuses it. A jus at 0 passes because nothing of it is asked for.
test.each([
  [{ cola: 2, soda: 1, glace: 1 }, undefined],
  [{ cola: 2, soda: 2 }, "3 diluants compris au plus."],
  [{ cola: 1, glace: 2 }, "1 Seau compris au plus."],
  [{ cola: 0.5 }, "Quantités invalides."],
  [{ cola: -1, soda: 4 }, "Quantités invalides."],
  [{ jus: 1 }, "Ce diluant ne va pas avec cette bouteille."],
  [{ jus: 0 }, undefined],
])("a choice of %o", (choix, refus) => {
  expect(verifierDiluants(whisky, resteDiluants(whisky, 1), choix as Record<string, number>)).toBe(refus);
});

test("what a sent bottle may still be given follows what was served, cancelled and listed since", () => {
  const ligne = { _id: "ligne:1", produitId: "whisky", qte: 2 } as Ligne;
  const servi = (_id: string, produitId: string, qte: number) =>
    ({ _id, produitId, qte, parentId: "ligne:1", diluant: true }) as const;
  const donnees = listesEssai({
    produits,
    lignes: [
      ligne,
      servi("ligne:1:01", "cola", 2),
      servi("ligne:1:02", "soda", 3),
      servi("ligne:1:03", "glace", 1),
    ],
    annulations: [{ ligneId: "ligne:1:02" }],
  });
  // Two bottles give 2 × 3 = 6 from the pool; the 2 colas count and the 3 cancelled sodas don't,
  // which leaves 4. For glace, 2 × 1 - 1 leaves 1.
  expect(diluantsADonner(donnees, ligne)?.reste).toEqual({ commun: 4, aPart: new Map([["glace", 1]]) });

  const choix = { soda: 4, glace: 1 };
  const articles = lignesDiluants(whisky, choix, () => "bar").map((un) => ({ ...un, rattacheA: "ligne:1" }));
  expect(articles.map(({ nom, prix, qte }) => [nom, prix, qte])).toEqual([
    ["# Soda", 0, 4],
    ["# Seau", 0, 1],
  ]);
  // Articles still in the basket use up the rest just as served lines do, through `rattacheA`.
  expect(diluantsADonner(donnees, ligne, articles)).toBeUndefined();
  // Nine colas bring the pool to 0 and not to -6, so the glace still counts for 1.
  expect(totalReste(resteDiluants(whisky, 1, [{ produitId: "cola", qte: 9 }]))).toBe(1);
});
