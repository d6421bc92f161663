/*
 * Checks how the stock list orders, splits and searches articles, and which products it offers to
 * follow. One small shop is built at the top: articles, categories, products and a single count.
 * The classifier and the ordered lines computed from it serve the first test and the search cases,
 * while the others add data of their own. Results are compared as joined names, so a wrong order
 * fails as much as a missing article.
 */
import { expect, it } from "vitest";
import type { Article, Categorie, Produit } from "@/core/data/documents/catalogue";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { classementArticleStock } from "@/domain/stock/marges";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { valoriserStock } from "@/domain/stock/valorisation";
import { chercherArticles, produitsNonSuivis, ranger, repartir } from "./listeArticles";

const article = (_id: string, champs: Partial<Article> = {}) =>
  documentEssai<Article>({
    _id,
    nom: _id,
    famille: "Fournitures",
    actif: true,
    seuil: 0,
    cout: 0,
    ...champs,
  });
const vendu = (articleId: string, categorieId: string, champs: Partial<Produit> = {}) =>
  documentEssai<Produit>({
    nom: articleId,
    categorieId,
    actif: true,
    prix: 500,
    composition: [{ articleId, quantite: 1 }],
    ...champs,
  });

const categories = [
  documentEssai<Categorie>({ _id: "epicerie", nom: "Épicerie", ordre: 1 }),
  documentEssai<Categorie>({ _id: "boissons", nom: "Boissons", ordre: 2 }),
  documentEssai<Categorie>({ _id: "bieres", nom: "Bières", ordre: 3, parentId: "boissons" }),
];
const articles = [
  article("Ancien", { actif: false }),
  article("Bière"),
  article("Bouteille vide", { consigne: true }),
  article("Café moulu"),
  article("Gobelets"),
  article("Jus"),
  article("Riz"),
];
/**
 * Riz is sold twice, by 25 under a barcode and by one without, so finding it by that code goes
 * through the product that takes 25. The code of Jus sits on its pack, not on the product itself.
 */
const produits = [
  vendu("Bière", "bieres", { marque: "Brasseries du Littoral" }),
  vendu("Café moulu", "epicerie", { codeBarre: "9520000712716" }),
  vendu("Jus", "boissons", {
    unitesVente: [{ id: "p", nom: "Pack", quantite: 6, prix: 2500, codeBarre: "6111000000031" }],
  }),
  vendu("Riz", "epicerie", { codeBarre: "6111000000048", composition: [{ articleId: "Riz", quantite: 25 }] }),
  vendu("Riz", "epicerie"),
];
/**
 * Bière is left out of the count. With the same threshold of 0 as the articles counted at 0, it is
 * expected among the followed ones but not among those to order.
 */
const donnees = listesEssai({
  articles,
  categories,
  produits,
  inventaires: [
    {
      lignes: Object.entries({ Riz: 4, "Café moulu": 0, Jus: 0, Gobelets: 0 }).map(([articleId, compte]) => ({
        articleId,
        compte,
        theorique: 0,
        cout: 0,
      })),
    },
  ],
});
const classer = classementArticleStock(donnees);
const lignes = ranger(valoriserStock(calculerStock(donnees).values(), donnees.produits, 0), donnees, classer);
const noms = (liste: readonly { article: Article }[]) => liste.map((ligne) => ligne.article.nom).join(", ");

// Épicerie (1) gives Café moulu and Riz, Boissons (2) Jus, Bières (3) Bière, and the family of
// Gobelets closes the list. Bouteille vide is active but returnable, so it is in none of the three
// lists.
it("lists articles in the order of the menu, what isn't sold as it is after it", () => {
  const { suivies, aCommander, archivees } = repartir(lignes);
  expect(noms(suivies)).toBe("Café moulu, Riz, Jus, Bière, Gobelets");
  expect(noms(aCommander)).toBe("Café moulu, Jus, Gobelets");
  expect(noms(archivees)).toBe("Ancien");
});

// Sizes follow the model's own list, S, M, L, and colours too, Vert before Bleu. By name alone,
// Robe L en lin would fall between Robe L Bleu and Robe M Bleu and split the model.
it("keeps the sizes of a model together, from the first to the last, whatever sorts between them", () => {
  const variante = (taille: string, couleur: string) =>
    vendu(`Robe ${taille} ${couleur}`, "epicerie", { variante: { modeleId: "robe", taille, couleur } });
  const vendues = [
    variante("L", "Bleu"),
    variante("S", "Vert"),
    variante("S", "Bleu"),
    variante("M", "Bleu"),
  ];
  const avecModele = listesEssai({
    articles: ["Robe L Bleu", "Robe L en lin", "Robe M Bleu", "Robe S Bleu", "Robe S Vert"].map((nom) =>
      article(nom),
    ),
    categories,
    produits: [...vendues, vendu("Robe L en lin", "epicerie")],
    modeles: [{ _id: "robe", tailles: ["S", "M", "L"], couleurs: ["Vert", "Bleu"] }],
  });
  const etats = valoriserStock(calculerStock(avecModele).values(), avecModele.produits, 0);
  expect(noms(ranger(etats, avecModele, classementArticleStock(avecModele)))).toBe(
    "Robe S Vert, Robe S Bleu, Robe M Bleu, Robe L Bleu, Robe L en lin",
  );
});

// A barcode must match whole: its first nine digits find nothing. A parent category brings its
// children, so Boissons gives Bière too. Text and category must both agree, hence no Riz in
// Boissons.
it.each([
  [" cafe ", "toutes", "Café moulu"],
  ["littoral", "toutes", "Bière"],
  ["9520000712716", "toutes", "Café moulu"],
  ["952000071", "toutes", ""],
  ["6111000000031", "toutes", "Jus"],
  ["6111000000048", "toutes", "Riz"],
  ["", "c:boissons", "Jus, Bière"],
  ["", "c:bieres", "Bière"],
  ["gob", "f:Fournitures", "Gobelets"],
  ["riz", "c:boissons", ""],
])("finds %j in %s: %s", (recherche, categorie, attendus) => {
  expect(noms(chercherArticles(repartir(lignes).suivies, recherche, categorie, classer))).toBe(attendus);
});

// Each product but Pain fails one condition: Tissu has a free price, Coupe a duration, Vieux is no
// longer active. The shared products all take something from the stock.
it("offers to follow what is sold by the piece and takes nothing from the stock", () => {
  const libres = [
    vendu("Pain", "epicerie", { composition: [] }),
    vendu("Tissu", "epicerie", { composition: [], prixLibre: true }),
    vendu("Coupe", "epicerie", { composition: undefined, duree: 30 }),
    vendu("Vieux", "epicerie", { composition: undefined, actif: false }),
  ];
  expect(produitsNonSuivis([...produits, ...libres]).map(({ nom }) => nom)).toEqual(["Pain"]);
});
