/*
 * Checks the journal of the stock: which entries each kind keeps and in what order, the search by
 * article, the number of a delivery note and the rounding of values. A movement of each of five
 * natures, one count and one cost change serve several tests, and their ids make the expected
 * lists readable.
 */
import { expect, it } from "vitest";
import type { Article } from "@/core/data/documents/catalogue";
import type { CoutArticle, Inventaire, Mouvement } from "@/core/data/documents/stock";
import { documentEssai } from "@/core/data/listesEssai";
import type { EtatsStock } from "@/domain/stock/niveaux";
import {
  chercherJournal,
  ecartsInventaire,
  type GenreJournal,
  journalStock,
  numeroBon,
  valeurMouvement,
} from "./journalStock";

const articles = ["Café moulu", "Riz"].map((nom) => documentEssai<Article>({ _id: nom, nom }));
const mouvement = (nature: Mouvement["nature"], articleId = "Riz", quantite = 1) =>
  documentEssai<Mouvement>({
    _id: nature,
    type: "mouvement",
    nature,
    lignes: [{ articleId, quantite }],
  });
/**
 * No creation date is set on these documents, yet the expected lists run from the last one built
 * to the first, so moving a fixture changes them.
 */
const mouvements = [
  mouvement("reception"),
  mouvement("perte", "Café moulu"),
  mouvement("reprise"),
  mouvement("envoi"),
  mouvement("arrivee"),
];
/**
 * In floating point 0.1 + 0.2 is slightly more than 0.3, which leaves a tiny gap on the second
 * line that must not count as one.
 */
const compte = documentEssai<Inventaire>({
  _id: "compte",
  type: "inventaire",
  lignes: [
    { articleId: "Riz", compte: 9.7, theorique: 10, cout: 1005 },
    { articleId: "Café moulu", compte: 0.3, theorique: 0.1 + 0.2, cout: 500 },
  ],
});
const cout = documentEssai<CoutArticle>({ _id: "cout", type: "cout_article", articleId: "Café moulu" });
const ids = (entrees: readonly { _id: string }[]) => entrees.map(({ _id }) => _id).join(" ");

it.each<[GenreJournal, string]>([
  ["tous", "cout compte arrivee envoi reprise perte reception"],
  ["entrees", "reprise reception"],
  ["sorties", "perte"],
  ["transferts", "arrivee envoi"],
  ["comptages", "compte"],
])("tells what happened to the stock, newest first: %s", (genre, attendus) => {
  expect(ids(journalStock(genre, mouvements, [compte], [cout]))).toBe(attendus);
});

// The loss and the cost change concern Café moulu directly, the count through its second line. The
// other movements are of Riz and drop out.
it("finds what concerns an article, whatever the accents", () => {
  const journal = journalStock("tous", mouvements, [compte], [cout]);
  expect(ids(chercherJournal(journal, articles, " cafe "))).toBe("cout compte perte");
  expect(chercherJournal(journal, articles, "sucre")).toEqual([]);
});

it("gives the number of a delivery note, and neither the reason of a return nor the origin of an import", () => {
  const bon = (nature: Mouvement["nature"], reference: string) =>
    numeroBon({ ...mouvement(nature), reference });
  expect([bon("reception", "BL 58"), bon("retourFournisseur", "Cassé"), bon("reception", "Import")]).toEqual([
    "BL 58",
    undefined,
    undefined,
  ]);
});

// 3 × 333.4 at the article's cost, 2 × 100 at the line's own and 4 × 0 for the unknown article
// make 1200.2, hence 1200. The count is short of 0.3 at 1005, about −301.5, which rounds to −302.
it("values a movement and a count to the franc", () => {
  const etats = new Map([["Riz", { cout: 333.4 }]]) as unknown as EtatsStock;
  const lignes = [
    { articleId: "Riz", quantite: 3 },
    { articleId: "Riz", quantite: 2, cout: 100 },
    { articleId: "parti", quantite: 4 },
  ];
  expect(valeurMouvement({ ...mouvement("reception"), lignes }, etats)).toBe(1200);
  // The second line differs by what computers make of decimals only.
  expect(ecartsInventaire(compte)).toEqual({ nombre: 1, valeur: -302 });
});
