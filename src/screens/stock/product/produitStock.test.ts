/*
 * Saves stock products and puts existing ones under stock follow-up against a test database, with
 * writes made to fail at chosen points. A failed save is repeated with the same context, so its
 * key and its record of written documents carry over from one press to the next. What counts is
 * what can be read back afterwards: articles and products from the catalogue, counted quantities
 * from the inventories. The bare import comes first because modules are evaluated in import order.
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
import { suiviInitial, suivreProduits } from "./suivreProduits";

appareilNeuf("categorie:bieres", "categorie:plats");

const AWA = "utilisateur:awa" as const;
/**
 * A fresh `ecrites` and `cle` per call stand for a newly opened form; passing the same returned
 * object again stands for another press of its save button. `vide` is declared further down, which
 * works because this function only runs inside the tests, once the module is evaluated.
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
 * The name has spaces around it, and the first test expects it back as "Bière blonde", so the save
 * has to trim it.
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
/**
 * Flattens the lines of every inventory: a count recorded twice would show up as [24, 24] instead
 * of [24].
 */
const comptes = async () =>
  (await lire<Inventaire>("inventaire")).flatMap(({ lignes }) => lignes.map(({ compte }) => compte));

test("a save that fails at the product, then at the count, ends with one of each", async () => {
  // Shared by all three presses; a new context for each would lose track of what the earlier ones
  // wrote.
  const ici = contexte();
  // Taken before the spy replaces the method, and bound so that it keeps its `this` when called on
  // its own.
  const ecrire = baseCatalogue.bulkDocs.bind(baseCatalogue);
  const espion = vi.spyOn(baseCatalogue, "bulkDocs").mockImplementation((async (documents: Produit[]) => {
    // Batches that start with anything but a product go through, so the first press gets its
    // article written before it fails.
    if (documents[0]?.type !== "produit") return ecrire(documents as never);
    // Restored before throwing, so the failure happens once and the second press reaches the real
    // write.
    espion.mockRestore();
    throw new Error("Disque plein");
  }) as never);
  await expect(enregistrerProduitStock(biere, ici)).rejects.toThrow("Disque plein");
  // The second press now gets past the product and stops at the count, which leaves the count for
  // the third.
  panneEcriture("Encore plein", "inventaire");
  await expect(enregistrerProduitStock({ ...biere, prix: 850 }, ici)).rejects.toThrow("Encore plein");

  const { produits, articles } = await catalogue();
  // Its own barcode doesn't stand in the way of the next press.
  const refus = verifierProduitStock(biere, produits, ici.ecrites.id("produits"));
  // Fields without a refusal hold a falsy value, so the filter keeps just the messages.
  expect(Object.values(refus).filter(Boolean)).toEqual([]);
  await enregistrerProduitStock({ ...biere, prix: 900 }, ici);

  // Compares whole articles with those read before the third press: a duplicate or a rewritten
  // field would both fail here.
  expect((await catalogue()).articles).toEqual(articles);
  expect(articles).toMatchObject([{ nom: "Bière blonde", cout: 500, famille: "Divers", unite: "bouteille" }]);
  expect((await catalogue()).produits).toMatchObject([
    { nom: "Bière blonde", prix: 900, composition: [{ articleId: articles[0]?._id, quantite: 1 }] },
  ]);
  // The stock was 24 on each of the three presses, yet it is recorded once.
  expect(await comptes()).toEqual([24]);
});

test("mixers are set in a bar only, and taken away with their switch", async () => {
  // The form keeps the switch and the number apart, while the product stores one value: `aPart:
  // true` with `nombre: 2` comes back as `aPart: 2`.
  const soda = { ...biere, estDiluant: true, liqueurs: ["produit:gin"], aPart: true, nombre: 2 };
  await enregistrerProduitStock(soda, contexte());
  const [produit] = (await catalogue()).produits;
  const [article] = (await catalogue()).articles;
  expect(produit?.diluant).toEqual({ liqueurs: ["produit:gin"], aPart: 2 });

  const modifier = async (secteur: string) => {
    // Somebody raised the price while the form stood open.
    const ouvert = {
      ...contexte(secteur),
      article,
      produit: produit && { ...produit, prix: 950 },
      avant: soda,
    };
    // The price is 800 both in `avant` and in what is submitted, so it counts as untouched and the
    // 950 of the current product has to survive.
    await enregistrerProduitStock({ ...soda, estDiluant: false }, ouvert);
    const [enregistre] = (await catalogue()).produits;
    return [enregistre?.prix, enregistre?.diluant];
  };
  // The same edit under two trades: in "commerce" the switch is ignored and the mixer stays as
  // stored, in "loisirs" it is removed.
  expect(await modifier("commerce")).toEqual([950, { liqueurs: ["produit:gin"], aPart: 2 }]);
  expect(await modifier("loisirs")).toEqual([950, undefined]);
});

test("products followed at once keep what was counted, even when the count has to be tried again", async () => {
  const ids: string[] = [];
  for (const nom of ["Ndolé", "Eru", "Bissap"]) {
    const champs = { nom, prix: 500, categorieId: "categorie:plats", actif: true };
    ids.push((await enregistrerProduitGestion(champs, AWA)).id);
  }
  await charger();
  const [ndole = "", eru = "", bissap = ""] = ids;
  const suivi = suiviInitial({ station: "bar" }, { secteur: "restauration", modules: ["restauration"] });
  // Ndolé is counted and found empty, Eru is followed without a count; the two must not be
  // confused.
  const suivis = new Map([
    [ndole, { ...suivi, stock: 0 }],
    [eru, suivi],
  ]);
  const cle = nouvelId();
  panneEcriture("Disque plein", "inventaire");
  await expect(suivreProduits(suivis, new Map(), cle)).rejects.toThrow("Disque plein");
  suivis.set(bissap, { ...suivi, stock: 12 });
  // As after an answer of the server that got lost.
  await charger();
  // Two counts, Ndolé at 0 and Bissap at 12. Eru gets an article but no inventory line.
  expect(await suivreProduits(suivis, new Map(), cle)).toEqual({ comptes: 2 });

  expect((await catalogue()).articles.map(({ nom }) => nom).sort()).toEqual(["Bissap", "Eru", "Ndolé"]);
  expect(await comptes()).toEqual([0, 12]);
});
