/*
 * Follows one price rise through a write that fails, an edit made in between and a second run of
 * the same series, then checks prices, progress and what is left to do.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { nouveauxTarifs, serieTarifs, tarifsRestants } from "./changerPrix";
import { enregistrerProduitGestion } from "./gestionCatalogue";

const AWA = "utilisateur:awa" as const;

appareilNeuf("categorie:gros");

test("prices stopped half-way are changed once each, and what others changed meanwhile stays", async () => {
  for (const [nom, prix] of [
    ["Fer", 1000],
    ["Ciment", 2000],
    ["Sable", 3000],
    ["Conseil", 0],
  ] as const)
    await enregistrerProduitGestion({ nom, prix, categorieId: "categorie:gros" }, AWA);
  await charger();
  // Ten percent gives 1100, 2200 and 3300, already multiples of 25. Conseil stays at 0, so it
  // isn't in the series, whose total is 3.
  const hausse = { sens: "hausse", valeur: 10, unite: "%", arrondi: 25, gros: true } as const;
  const serie = serieTarifs(nouveauxTarifs(donneesLocales.getState().produits, hausse), AWA);

  vi.spyOn(baseCatalogue, "bulkDocs").mockRejectedValueOnce(new Error("Plus de place"));
  await expect(serie.mener()).rejects.toThrow("Plus de place");
  await charger();
  // The series still holds Ciment as it was before the brand: a run that wrote its own copy back
  // whole would lose "Roc".
  const [ciment] = donneesLocales.getState().produits;
  await enregistrerProduitGestion({ ...ciment!, marque: "Roc" }, AWA);
  await charger();
  const apresCoupure = tarifsRestants(donneesLocales.getState().produits);
  expect(apresCoupure).toHaveLength(3 - serie.etat.getState().faits);
  await serie.mener();
  await charger();

  const { produits } = donneesLocales.getState();
  expect(produits.map(({ nom, prix, marque }) => [nom, prix, marque])).toEqual([
    ["Ciment", 2200, "Roc"],
    ["Conseil", 0, undefined],
    ["Fer", 1100, undefined],
    ["Sable", 3300, undefined],
  ]);
  expect(serie.etat.getState()).toEqual({ total: 3, faits: 3, refuses: [] });
  // The list is still on the device, but no product stands at its old price any more, so nothing
  // remains.
  expect(tarifsRestants(produits)).toEqual([]);
});
