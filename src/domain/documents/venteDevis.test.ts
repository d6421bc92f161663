import { expect, it } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import { appareilsDevis, articlesDevis } from "./venteDevis";

const produit = (cle: string) => ({ _id: `produit:${cle}`, composition: [{ articleId: `article:${cle}` }] });
const donnees = {
  produits: [produit("a15"), produit("coque"), produit("pc")],
  articles: [
    { _id: "article:a15", serie: "imei" },
    { _id: "article:coque" },
    { _id: "article:pc", serie: "serie" },
  ],
  categories: [],
} as unknown as Collections;
const lignes = [
  { produitId: "produit:a15", nom: "Téléphone", prix: 85_000, qte: 2 },
  { produitId: "produit:coque", nom: "Coque", prix: 2000, qte: 2 },
  { produitId: "produit:pc", nom: "Ordinateur", prix: 300_000, qte: 1 },
  { nom: "Installation", prix: 5000, qte: 1 },
];

it("gives each device of a quote its own number, in the order in which they were asked", () => {
  expect(appareilsDevis(lignes, donnees).map(({ article }) => article._id)).toEqual([
    ...["article:a15", "article:a15", "article:pc"],
  ]);
  const vendus = articlesDevis(lignes, donnees, ["1", "2", "3"]);
  expect(
    vendus.map(({ series }) => series?.map(({ articleId, numero }) => `${articleId} ${numero}`)),
  ).toEqual([["article:a15 1", "article:a15 2"], undefined, ["article:pc 3"], undefined]);
});
