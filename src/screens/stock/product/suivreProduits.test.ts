/*
 * Follows several products at once, makes the inventory write fail, then tries again with one more
 * product added. The articles made by the first try have to be found again, not created twice, and
 * the counts typed before the failure must still be recorded.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Article } from "@/core/data/documents/catalogue";
import type { Inventaire } from "@/core/data/documents/stock";
import { nouvelId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { enregistrerProduitGestion } from "@/writers/catalogue/gestionCatalogue";
import { lireCatalogueParType } from "@/writers/ecriture";
import { suiviInitial, suivreProduits } from "./suivreProduits";

appareilNeuf("categorie:plats");

const AWA = "utilisateur:awa" as const;

test("products followed at once keep what was counted, even when the count has to be tried again", async () => {
  const ids: string[] = [];
  for (const nom of ["Ndolé", "Eru", "Bissap"]) {
    const champs = { nom, prix: 500, categorieId: "categorie:plats", actif: true };
    ids.push((await enregistrerProduitGestion(champs, AWA)).id);
  }
  await charger();
  const [ndole = "", eru = "", bissap = ""] = ids;
  const suivi = suiviInitial({ station: "bar" }, { secteur: "restauration", modules: ["restauration"] });
  // A stock of 0 is a real count and gives a line; a missing stock, as for Eru, gives none.
  const suivis = new Map([
    [ndole, { ...suivi, stock: 0 }],
    [eru, suivi],
  ]);
  const cle = nouvelId();
  panneEcriture("Disque plein", "inventaire");
  // Each try gets an empty map of created articles, so the second can't learn from the first
  // through it. It has to read the links from the products' compositions, hence the reload in
  // between.
  await expect(suivreProduits(suivis, new Map(), cle)).rejects.toThrow("Disque plein");
  suivis.set(bissap, { ...suivi, stock: 12 });
  // As after an answer of the server that got lost.
  await charger();
  expect(await suivreProduits(suivis, new Map(), cle)).toEqual({ comptes: 2 });

  // Three names and no repeats: Bissap is the only article the second try had to create.
  expect((await lireCatalogueParType<Article>("article")).map(({ nom }) => nom).sort()).toEqual([
    "Bissap",
    "Eru",
    "Ndolé",
  ]);
  // The lines follow the order in which articles enter the map: Ndolé, already linked, comes
  // before Bissap, which is new.
  const [inventaire] = await lire<Inventaire>("inventaire");
  expect(inventaire?.lignes.map(({ compte }) => compte)).toEqual([0, 12]);
});
