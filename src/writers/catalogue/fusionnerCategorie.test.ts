/*
 * Merges categories on a local catalogue and checks where their contents end up. `boissons` builds
 * two trees that share a sub-category name, and `fusionner` reloads the store around the merge,
 * because the merge plans from the store. The tests cover a failure half-way, a price changed
 * during the move, and the refusals that must leave the categories as they were.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { fusionnerCategorie } from "./fusionnerCategorie";
import {
  enregistrerCategorieGestion,
  enregistrerModeleGestion,
  enregistrerProduitGestion,
  enregistrerPromotionGestion,
} from "./gestionCatalogue";

const AWA = "utilisateur:awa" as const;

appareilNeuf();

const categorie = async (nom: string, parentId?: string) =>
  (await enregistrerCategorieGestion({ nom, station: "bar", parentId }, AWA)).id;

/** Drinks with beers and juices, to merge into a bar that has beers too. */
async function boissons() {
  // Awaited one after the other, because the sub-categories below need these ids as their parents.
  const [vieille, bar] = [await categorie("Boissons"), await categorie("Bar")];
  const [bieres, jus, jumelle] = [
    await categorie("BIÈRES", vieille),
    await categorie("Jus", vieille),
    await categorie("Bières", bar),
  ];
  return { vieille, bar, bieres, jus, jumelle };
}

/**
 * The first load shows the merge what was just saved, the second shows the test its result. When
 * the merge fails, the second is skipped.
 */
const fusionner = async (id: string, versId: string) => {
  await charger();
  await fusionnerCategorie(id, versId, AWA);
  await charger();
};

test("a merged category leaves its articles, sub-categories and promotions in the other one, also after a failure", async () => {
  const { vieille, bar, bieres, jus, jumelle } = await boissons();
  const articles = [vieille, bieres, jus].map((categorieId, rang) => ({
    nom: `Article ${rang}`,
    prix: 500,
    categorieId,
    codeBarre: `6${rang}`,
  }));
  for (const article of articles) await enregistrerProduitGestion(article, AWA);
  const remise = { type: "pourcentage" as const, valeur: 10 };
  const heureux = { nom: "Heure joyeuse", jours: [], produits: [], remise };
  // `bieres` becomes its twin `jumelle` and `vieille` becomes `bar`, which is listed already:
  // three entries must come out as two.
  await enregistrerPromotionGestion({ ...heureux, categories: [bieres, bar, vieille] }, AWA);

  // Deletions come last, so this failure strikes once the articles, "Jus" and the promotion have
  // moved. The second merge finds both old categories still there and deletes them.
  vi.spyOn(baseCatalogue, "remove").mockRejectedValueOnce(new Error("Plus de place"));
  await expect(fusionner(vieille, bar)).rejects.toThrow("Plus de place");
  await fusionner(vieille, bar);

  const { categories, produits, promotions } = donneesLocales.getState();
  expect(categories.map(({ _id, parentId }) => [_id, parentId])).toEqual([
    [bar, undefined],
    [jus, bar],
    [jumelle, bar],
  ]);
  expect(produits.map(({ categorieId, codeBarre }) => [categorieId, codeBarre])).toEqual([
    [bar, "60"],
    [jumelle, "61"],
    [jus, "62"],
  ]);
  expect(promotions[0]?.categories).toEqual([jumelle, bar]);
});

test("a price that another till changes while the articles move stays", async () => {
  const { bieres, bar } = await boissons();
  await enregistrerProduitGestion({ nom: "Brune", prix: 500, categorieId: bieres }, AWA);
  await charger();
  // The callback runs once the series holds its articles at 500 and before it starts. The move
  // must change the category alone, or it would put 500 back.
  await fusionnerCategorie(bieres, bar, AWA, () =>
    donneesLocales.setState(({ produits }) => ({ produits: produits.map((un) => ({ ...un, prix: 600 })) })),
  );
  await charger();
  expect(donneesLocales.getState().produits).toMatchObject([{ prix: 600, categorieId: bar }]);
});

test("a category stays while a bale is sold in it or a model is kept there, its merged sub-categories too", async () => {
  const { vieille, bar, bieres } = await boissons();
  const balle = {
    _id: "balle:1",
    type: "balle",
    numero: "B-001",
    nom: "Robes",
    categorieId: bieres,
    cout: 1,
  };
  // The bale is in the sub-category, which has a twin in `bar` and would therefore disappear too.
  await baseOperations.put(balle);
  await expect(fusionner(vieille, bar)).rejects.toThrow("Une balle est ouverte sur « BIÈRES »");
  // This closes the bale, so that the next refusal can come from the model alone.
  await baseOperations.put({ _id: "balle_fin:1", type: "balle_fin", balleId: "balle:1" } as never);
  const modele = { nom: "Boubou", categorieId: bieres, tailles: [], couleurs: [], prix: 1, variantes: [{}] };
  await enregistrerModeleGestion(modele, AWA);
  await expect(fusionner(vieille, bar)).rejects.toThrow("Le modèle « Boubou » est rangé dans « BIÈRES »");
  await expect(fusionner(vieille, bieres)).rejects.toThrow("Choisissez une autre catégorie.");
  // The plan is checked before the first write, so the refused merges leave the five categories in
  // place.
  expect(donneesLocales.getState().categories).toHaveLength(5);
});
