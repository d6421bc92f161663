/*
 * Checks how a scanned code changes the quantity of a form line, counted in pieces or in packs.
 */
import { expect, test } from "vitest";
import type { Article } from "@/core/data/documents/catalogue";
import { ajouterPieces } from "./lignesScannees";

const article = (reste: Partial<Article> = {}) => ({ _id: "a", ...reste }) as Article;
const casier = article({ conditionnement: { nom: "casier", quantite: 12 } });

// Two packs of 12 and 12 pieces make 36, still 3 whole packs. Two packs and 1 piece make 25, which
// 12 doesn't divide, so the line switches to pieces.
test.each([
  ["the first piece", { quantite: undefined }, article(), 1, { quantite: 1 }],
  ["one more", { quantite: 0.5 }, article(), 1, { quantite: 1.5 }],
  ["a whole pack", { quantite: 2, parLot: true }, casier, 12, { quantite: 3, parLot: true }],
  ["a piece beside whole packs", { quantite: 2, parLot: true }, casier, 1, { quantite: 25, parLot: false }],
  ["a device", { quantite: undefined }, article({ serie: "imei" }), 1, { quantite: undefined }],
])("a code adds to its line: %s", (_, ligne, de, pieces, attendue) => {
  expect(ajouterPieces({ articleId: "a", ...ligne }, de, pieces)).toEqual({ articleId: "a", ...attendue });
});
