/*
 * Checks how an ordered article becomes till lines: the main line with its stock use, then one
 * line for each thing served with it. Shared constants hold what the expected lines have in
 * common.
 */
import { expect, it } from "vitest";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { construireLignes } from "./construireLignes";

const contexte = {
  commandeId: "c",
  tableId: "t",
  parId: "utilisateur:u" as const,
  creeLe: "2025-03-10T12:00:00.000Z",
  // A constant id is enough, since served lines add their own suffix to it.
  idLigne: () => "ligne:1",
};
const communs = {
  type: "ligne",
  commandeId: "c",
  tableId: "t",
  parId: "utilisateur:u" as const,
  creeLe: contexte.creeLe,
};
const article: ArticleCommande = { produitId: "p", nom: "Riz", prix: 1000, qte: 3, station: "cuisine" };

it("writes an article with its stock, and nothing of what it lacks", () => {
  const nu = {
    ...article,
    note: "  ",
    options: [],
    series: [],
    promoLot: [],
    composition: [],
    formule: false,
  };
  // `toEqual` ignores undefined keys, so blank fields may be absent or undefined here.
  expect(construireLignes(nu, contexte)).toEqual([{ ...communs, _id: "ligne:1", ...article }]);
  const conso = (composition: ArticleCommande["composition"], champs = {}) =>
    construireLignes({ ...article, composition, ...champs }, contexte)[0]?.conso;
  // Three times 0.3333 is 0.9999, expected rounded to 1.
  expect(conso([{ articleId: "a", quantite: 0.3333 }])).toEqual([{ articleId: "a", quantite: 1 }]);
  expect(conso([{ articleId: "a", quantite: 1 }], { qte: 1, poids: 1.25 })).toEqual([
    { articleId: "a", quantite: 1.25 },
  ]);
});

it("follows it with what is served with it, free and in its own quantity", () => {
  // Without its own `qte`, it takes the article's 3.
  const servi = {
    produitId: "s",
    nom: "Sauce",
    station: "bar",
    composition: [{ articleId: "b", quantite: 0.1 }],
  };
  const [principale, ...servies] = construireLignes(
    { ...article, rattacheA: "bouteille", servis: [servi, { ...servi, qte: 1, diluant: true }] },
    contexte,
  );
  expect(principale?.parentId).toBe("bouteille");
  // Served lines hang from the main line, not from "bouteille".
  const sousLigne = {
    ...communs,
    produitId: "s",
    nom: "Sauce",
    station: "bar",
    prix: 0,
    parentId: "ligne:1",
  };
  // Stock follows each line's own quantity; 0.1 × 3 needs rounding to equal 0.3 exactly.
  expect(servies).toEqual([
    { ...sousLigne, _id: "ligne:1:01", qte: 3, conso: [{ articleId: "b", quantite: 0.3 }] },
    { ...sousLigne, _id: "ligne:1:02", qte: 1, conso: [{ articleId: "b", quantite: 0.1 }], diluant: true },
  ]);
});
