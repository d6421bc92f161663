import { afterEach, beforeEach, expect, test } from "vitest";
import type { Produit } from "@/core/data/documents/catalogue";
import { garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, fenetre, TELEPHONE } from "./outils/page";
import { scanner } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
afterEach(() => terrain?.fermer());

test("an article that the owner creates on a phone is scanned at the counter a moment later", async () => {
  const [telephone, caisse] = await Promise.all([
    terrain.entrer("awa", TELEPHONE),
    terrain.entrer("mireille"),
  ]);
  await aller(caisse, "#/vente");
  await aller(telephone, "#/admin?onglet=menu");
  await bouton(telephone, "Nouvel article").click();
  const article = fenetre(telephone, "Nouvel article");
  await article.getByRole("button", { name: "Enregistrer" }).click();
  await article.getByText("À corriger : Nom, Prix de vente, Catégorie").waitFor();

  await article.getByRole("textbox", { name: "Nom", exact: true }).fill("Savon noir");
  await article.getByRole("textbox", { name: "Prix de vente" }).fill("700");
  await article.getByRole("combobox", { name: "Catégorie", exact: true }).selectOption("Hygiène");
  const sousCategorie = article.getByRole("combobox", { name: "Sous-catégorie" });
  await sousCategorie.selectOption("+ Nouvelle sous-catégorie…");
  await article.getByRole("textbox", { name: "Nom de la sous-catégorie" }).fill("Savons");
  await telephone.keyboard.press("Enter");
  await article.getByText("Rangé dans Hygiène › Savons").waitFor();

  await article.getByRole("switch", { name: "Suivi du stock" }).click();
  await article.getByRole("button", { name: "Nouvel article de stock" }).click();
  const stock = fenetre(telephone, "Nouvel article de stock");
  await stock.getByRole("textbox", { name: "Stock actuel" }).fill("12");
  await stock.getByRole("button", { name: "Créer l'article" }).click();
  await article.getByRole("button", { name: "Générer" }).click();
  await article.getByRole("button", { name: "Enregistrer" }).click();
  await telephone.getByRole("searchbox", { name: "Rechercher un article" }).fill("savon noir");
  await telephone.getByText("12 en stock").waitFor();

  const { plateforme } = terrain.serveur;
  const produits = plateforme.catalogue(terrain.etablissement.id).documents<Produit>("produit");
  const code = produits.find(({ nom }) => nom === "Savon noir")?.codeBarre ?? "";
  const vente = caisse.getByRole("list", { name: "Articles de la vente" });
  await expect
    .poll(async () => {
      await scanner(caisse, code);
      return vente.getByText("Savon noir").count();
    })
    .toBeGreaterThan(0);
});
