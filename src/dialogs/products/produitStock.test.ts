/*
 * Saves products together with their stock article through enregistrerProduitStock, then reads the
 * documents back. The cases cover a save that breaks off and is pressed again, a product taken out
 * of use, and mixers in different trades. A context stands for one opening of the form: its
 * FichesEcrites and key tie repeated presses together.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Inventaire } from "@/core/data/documents/stock";
import { nouvelId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerProduitGestion } from "@/writers/catalogue/gestionCatalogue";
import { lireCatalogueParType } from "@/writers/ecriture";
import {
  enregistrerProduitStock,
  type SaisieProduitStock,
  saisieDeProduitStock,
  verifierProduitStock,
} from "./produitStock";

appareilNeuf("categorie:bieres", "categorie:plats");

/**
 * Each call starts a new form session, so a test of repeated presses has to keep one result and
 * pass it again. The constant vide is declared further down, which works because the tests call
 * this only after the module has run.
 */
const contexte = (secteur = "restauration") => ({
  article: undefined,
  produit: undefined,
  secteur,
  avant: vide,
  ecrites: new FichesEcrites(),
  cle: nouvelId(),
});
const vide = saisieDeProduitStock(undefined, undefined, {}, "restauration");
/**
 * The spaces around the name are there on purpose: the saved name is expected without them.
 */
const biere: SaisieProduitStock = {
  ...vide,
  nom: " Bière blonde ",
  prix: 800,
  cout: 500,
  stock: 24,
  categorieId: "categorie:bieres",
  codeBarre: "6001",
};
const catalogue = async () => ({
  articles: await lireCatalogueParType<Article>("article"),
  produits: await lireCatalogueParType<Produit>("produit"),
});
const comptes = async () =>
  (await lire<Inventaire>("inventaire")).flatMap(({ lignes }) => lignes.map(({ compte }) => compte));

test("a save that fails at the product, then at the count, ends with one of each", async () => {
  const ici = contexte();
  // Bound before the spy is set; taken afterwards, it would be the mock, which would call itself.
  const ecrire = baseCatalogue.bulkDocs.bind(baseCatalogue);
  // Only the first write of a product fails. Other documents go through to the real function, and
  // the mock removes itself before it throws, so the second press gets past the product and fails
  // at the count.
  const espion = vi.spyOn(baseCatalogue, "bulkDocs").mockImplementation((async (documents: Produit[]) => {
    if (documents[0]?.type !== "produit") return ecrire(documents as never);
    espion.mockRestore();
    throw new Error("Disque plein");
  }) as never);
  await expect(enregistrerProduitStock(biere, ici)).rejects.toThrow("Disque plein");
  panneEcriture("Encore plein", "inventaire");
  await expect(enregistrerProduitStock({ ...biere, prix: 850 }, ici)).rejects.toThrow("Encore plein");

  const { produits, articles } = await catalogue();
  // Its own barcode doesn't stand in the way of the next press.
  const refus = verifierProduitStock(biere, produits, ici.ecrites.id("produits"));
  expect(Object.values(refus).filter(Boolean)).toEqual([]);
  await enregistrerProduitStock({ ...biere, prix: 900 }, ici);

  // The last press changes nothing but the price, so the article must equal the one read before
  // it. The single count of 24 further down shows that three presses didn't count the stock three
  // times.
  expect((await catalogue()).articles).toEqual(articles);
  expect(articles).toMatchObject([{ nom: "Bière blonde", cout: 500, famille: "Divers", unite: "bouteille" }]);
  expect((await catalogue()).produits).toMatchObject([
    { nom: "Bière blonde", prix: 900, composition: [{ articleId: articles[0]?._id, quantite: 1 }] },
  ]);
  expect(await comptes()).toEqual([24]);
});

test("a line that was imported by mistake leaves the stock and the till", async () => {
  await enregistrerProduitStock(biere, contexte());
  await charger();
  const [article] = (await catalogue()).articles;
  const [produit] = (await catalogue()).produits;
  const avant = saisieDeProduitStock(article, undefined, produit ?? {}, "restauration");
  const ici = { ...contexte(), article, produit, avant };
  // Two separate switches: actif belongs to the article, while enVente becomes the actif of the
  // product in produitDecrit.
  await enregistrerProduitStock({ ...avant, actif: false, enVente: false }, ici);
  const { articles, produits } = await catalogue();
  expect([articles[0]?.actif, produits[0]?.actif]).toEqual([false, false]);
});

test("mixers are set in a bar only, and taken away with their switch", async () => {
  const soda = { ...biere, estDiluant: true, liqueurs: ["produit:gin"], aPart: true, nombre: 2 };
  await enregistrerProduitStock(soda, contexte());
  const [produit] = (await catalogue()).produits;
  const [article] = (await catalogue()).articles;
  expect(produit?.diluant).toEqual({ liqueurs: ["produit:gin"], aPart: 2 });

  const modifier = async (secteur: string) => {
    // Somebody raises the price while the form stands open.
    await enregistrerProduitGestion({ ...produit!, prix: 950 }, "utilisateur:awa");
    await charger();
    // The product passed here was read before the price went up, and the form holds 800 both
    // before and after. As the user didn't touch the price, the 950 must survive.
    const ouvert = { ...contexte(secteur), article, produit, avant: soda };
    await enregistrerProduitStock({ ...soda, estDiluant: false }, ouvert);
    const [enregistre] = (await catalogue()).produits;
    return [enregistre?.prix, enregistre?.diluant];
  };
  // Outside a bar the mixer fields aren't part of what is saved, so the stored mixer stays
  // although the switch is off. In « loisirs » diluant is named with the value undefined, which
  // removes it.
  expect(await modifier("commerce")).toEqual([950, { liqueurs: ["produit:gin"], aPart: 2 }]);
  expect(await modifier("loisirs")).toEqual([950, undefined]);
});
