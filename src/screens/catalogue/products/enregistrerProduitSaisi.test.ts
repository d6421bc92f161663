import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Produit } from "@/core/data/documents/catalogue";
import { charger } from "@/core/data/magasin";
import { saisieDeProduit } from "@/domain/catalogue/produitSaisi";
import { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerProduitGestion } from "@/writers/catalogue/gestionCatalogue";
import { lireCatalogueParType } from "@/writers/ecriture";
import { enregistrerProduitSaisi } from "./enregistrerProduitSaisi";

appareilNeuf("categorie:bar");

test("a form that stood open changes what was changed in it, and empties what was emptied", async () => {
  const champs = { nom: "Gin", prix: 9000, categorieId: "categorie:bar", actif: true, marque: "Éclat" };
  const bouteille = { ...champs, diluantsCompris: 2, garantieMois: 12 };
  const { id } = await enregistrerProduitGestion(bouteille, "utilisateur:awa");
  // The snapshot still says 9000. The form below sends that same price, so it counts as unchanged
  // and the later 9500 must survive.
  const avant = saisieDeProduit({ ...bouteille, _id: id });

  await enregistrerProduitGestion({ ...bouteille, _id: id, prix: 9500 }, "utilisateur:joel");
  await charger();
  await enregistrerProduitSaisi(
    { ...avant, nom: "Gin 70 cl", marque: " ", garantieMois: 0 },
    avant,
    new FichesEcrites(),
  );

  const [produit] = await lireCatalogueParType<Produit>("produit");
  expect(produit).toMatchObject({ nom: "Gin 70 cl", prix: 9500, diluantsCompris: 2 });
  // A brand of blanks and a warranty of 0 months must both end up as absent fields, not as " " and
  // 0.
  expect([produit?.marque, produit?.garantieMois]).toEqual([undefined, undefined]);
});
