/*
 * Checks two promises of the save: a try that failed halfway is completed by the next one rather
 * than repeated, and an edit writes only what was changed in the form. Both tests save through the
 * real function, then judge by the documents and the stock read back, not by what the save
 * returns.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Article } from "@/core/data/documents/catalogue";
import type { Inventaire } from "@/core/data/documents/stock";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { type SaisieArticle, saisieDArticle } from "@/domain/stock/articleSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerArticleGestion } from "@/writers/catalogue/gestionCatalogue";
import { lireCatalogueParType } from "@/writers/ecriture";
import { enregistrerMouvementStock } from "@/writers/stock/mouvements";
import { enregistrerArticleStock } from "./enregistrerArticleStock";

appareilNeuf();

const vide = saisieDArticle(undefined, undefined);
/**
 * A function, since each opening of a form needs its own key and its own record of what is
 * written. The first test passes one context to its three saves, which makes them tries of the
 * same form.
 */
const nouveau = () => ({ article: undefined, avant: vide, ecrites: new FichesEcrites(), cle: nouvelId() });
const huile = { ...vide, nom: "Huile", cout: 100, stock: 10 };

test("a first count that fails is made up for, without a second article", async () => {
  const contexte = nouveau();
  // Only the writing of the count is made to fail. The article is written before it, so the first
  // try leaves an article without a count.
  panneEcriture("Disque plein", "inventaire");
  await expect(enregistrerArticleStock(huile, contexte)).rejects.toThrow("Disque plein");
  // The name changes between the tries: the article already written must take the new one instead
  // of being joined by a second.
  await enregistrerArticleStock({ ...huile, nom: "Huile rouge" }, contexte);
  // Nothing is left to do here, and this save must add neither an article nor a count.
  await enregistrerArticleStock({ ...huile, nom: "Huile rouge" }, contexte);

  const articles = await lireCatalogueParType<Article>("article");
  expect(articles.map(({ nom }) => nom)).toEqual(["Huile rouge"]);
  const comptes = await lire<Inventaire>("inventaire");
  expect(comptes.map(({ note, lignes }) => [note, lignes])).toEqual([
    ["Stock initial", [{ articleId: articles[0]?._id, compte: 10, theorique: 0, cout: 100 }]],
  ]);
});

test("only what was typed changes: the average cost, and what another device has set, stay", async () => {
  await enregistrerArticleStock(huile, nouveau());
  const [{ _id: articleId } = { _id: "" }] = await lireCatalogueParType<Article>("article");
  // 10 at 100, then 10 at 201: (1000 + 2010) / 20 = 150.5, an average that the form shows rounded.
  const lignes = [{ articleId, quantite: 10, cout: 201 }];
  await enregistrerMouvementStock({ nature: "reception", lignes }, "utilisateur:awa", tirerId("mouvement"));
  const etat = async () => stockCourant(await lireListes()).get(articleId)!;

  // Plays one edit: the form is filled, another device writes, then the form is saved with the
  // article as it was before that write. The stale copy is the point of the test.
  const modifier = async (changement: Partial<SaisieArticle>) => {
    const avant = await etat();
    const montre = saisieDArticle(avant.article, avant);
    // Another device sets the level to watch meanwhile.
    await enregistrerArticleGestion({ ...avant.article, seuil: 2 }, "utilisateur:awa");
    await relireDonnees();
    const contexte = { ...nouveau(), article: avant.article, avant: montre };
    await enregistrerArticleStock({ ...montre, ...changement }, contexte);
    return (await etat()).coutMoyen;
  };
  // The form shows 151.
  expect(await modifier({ nom: "Huile rouge" })).toBe(150.5);
  // 151 is what the form already showed, so it counts as untouched and the average isn't rounded
  // in the store.
  expect(await modifier({ nom: "Huile de palme", cout: 151 })).toBe(150.5);
  // 180 differs from what was shown, so this time it replaces the average.
  expect(await modifier({ cout: 180 })).toBe(180);
  // The name comes from the second edit, as the third changed only the cost; the level set by the
  // other device has outlived all three.
  expect(await etat()).toMatchObject({ quantite: 20, article: { nom: "Huile de palme", seuil: 2 } });
});
