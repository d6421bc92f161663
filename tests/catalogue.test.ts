/*
 * Takes an owner's first evening through a browser: a spreadsheet is imported, corrected across a
 * page reload, then its articles are sorted, priced and labelled, and a second device sells from
 * the result. The steps form one long scenario, so later figures rest on earlier ones, like the
 * corrected milk barcode that is scanned at the till. Actions go through the screen, and what was
 * saved is read back from the server of the terrain. Printing is caught by replacing the browser's
 * print function, so that labels can be compared as text.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Article, Categorie, Produit } from "@/core/data/documents/catalogue";
import type { Mouvement } from "@/core/data/documents/stock";
import type { Ticket } from "@/core/data/documents/ventes";
import { CODES, ouvrirEpicerie } from "./outils/epicerie";
import { aller, autreAction, bouton, fenetre, TELEPHONE } from "./outils/page";
import { ouvrirCaisse, scanner, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  ouvrirEpicerie(terrain);
});
// The question mark matters when opening failed in the setup: terrain is then undefined, and the
// first error stays the one that is reported.
afterEach(() => terrain?.fermer());

/**
 * Number of tins in the file. The totals derive from it: 42 lines ready at first (tins, soap,
 * scarf), 44 once milk and tea are corrected, 40 in the price change. The blank line of the file
 * counts in none of them.
 */
const RAYON = 40;

/** As a French spreadsheet saves it on Windows, with what it made of a barcode and a price that nobody typed. */
const FICHIER = {
  name: "Articles.csv",
  mimeType: "text/csv",
  buffer: Buffer.from(
    [
      "Désignation;Prix de vente;Catégorie;Sous-catégorie;Prix achat;Qté;Code-barres",
      `Savon de ménage;350;Hygiène;Savons;250;48;${CODES.savon}`,
      "Lait en poudre 400 g;2 650;Épicerie;;2 200;24;6,111E+12",
      "Thé vert;;Épicerie;;300;12;",
      ";;;;;;",
      "Foulard;1500;Vêtements;;900;10;",
      ...Array.from(
        { length: RAYON },
        (_, n) => `Conserve n° ${n + 1};${500 + n};Épicerie;Conserves;400;${n + 1};`,
      ),
    ].join("\r\n"),
    "latin1",
  ),
};

/**
 * Reads the terrain when called, not when defined, because the variable is filled before the test
 * runs.
 */
const surLeServeur = <D>(type: string) =>
  terrain.serveur.plateforme.catalogue(terrain.etablissement.id).documents<D>(type);
/**
 * Matches the whole name and gives undefined when there is none, hence the optional chaining where
 * it is used.
 */
const produit = (nom: string) => surLeServeur<Produit>("produit").find((un) => un.nom === nom);

/**
 * The row is found by a part of its name, so "Lait en poudre" is enough for the 400 g tin, while
 * the field label must match exactly. It returns once the window has left the page, so that the
 * next click cannot land on it.
 */
async function corriger(page: Page, nom: string, champ: string, texte: string): Promise<void> {
  await page.getByRole("row", { name: nom }).click();
  const correction = fenetre(page, /^Ligne/);
  await correction.getByLabel(champ, { exact: true }).fill(texte);
  await bouton(page, "Enregistrer").click();
  await correction.waitFor({ state: "detached" });
}

/**
 * Polls because the attribute is written when the page prints, some time after the click. It keeps
 * the last printout until another replaces it, so a pattern must tell its own printout from the
 * one before.
 */
const imprime = (page: Page, texte: RegExp) =>
  expect.poll(() => page.locator("html").getAttribute("data-papier")).toMatch(texte);

test("an owner with a spreadsheet and a phone puts a shop on sale in an evening", async () => {
  const page = await terrain.entrer("awa", TELEPHONE);
  // What the printer would get.
  await page.addInitScript(() => {
    // An init script runs in every frame and again after a reload. Writing to the top document
    // lets the test read the text in one place, whichever frame calls print.
    window.print = () => {
      top!.document.documentElement.dataset.papier = document.body.textContent ?? "";
    };
  });
  await page.goto("/#/admin?onglet=menu");

  await autreAction(page, "Importer");
  await page.getByLabel("Fichier CSV").setInputFiles(FICHIER);
  await bouton(page, `Importer ${RAYON + 2} lignes`).waitFor();
  await corriger(page, "Lait en poudre", "Code-barres", CODES.lait);
  // The power goes before the second correction.
  await page.reload();
  await seConnecter(page, "awa");
  await aller(page, "#/admin?onglet=menu");
  await page.getByText("Reprise de votre saisie").waitFor();
  // This is the second correction, yet the button then counts all 44 lines: the milk barcode
  // entered before the reload was kept with the draft.
  await corriger(page, "Thé vert", "Prix", "500");
  // By the key: a press where the window had its button would still be meant for that one.
  await bouton(page, `Importer ${RAYON + 4} lignes`).press("Enter");
  await page.getByText(`${RAYON + 4} lignes importées`).waitFor();
  // The five are Hygiène, Savons, Épicerie, Conserves and Vêtements: sub-categories count as well.
  await page.getByText(`5 catégories créées · stock de départ de ${RAYON + 4} articles`).waitFor();
  await bouton(page, "Terminé").click();
  expect(surLeServeur<Article>("article")).toHaveLength(RAYON + 4);
  // The price was written "2 650" in the file, so this also checks that the space between
  // thousands is read as part of the number.
  expect(produit("Lait en poudre 400 g")).toMatchObject({ prix: 2650, codeBarre: CODES.lait });

  await autreAction(page, "Importer");
  await page.getByLabel("Fichier CSV").setInputFiles(FICHIER);
  await page.getByText("Déjà enregistrées").waitFor();
  // The same file, still without its two corrections, must offer nothing to import. The state is
  // polled because isDisabled answers at once without waiting.
  await expect.poll(() => bouton(page, "Importer").last().isDisabled()).toBe(true);
  await bouton(page, "Annuler").click();

  await autreAction(page, "Catégories");
  await bouton(page, "Monter Épicerie").click();
  // Épicerie comes after Hygiène in the file, and one step up puts it first. Savons and Conserves
  // have a parent and are left out, as their order counts within that parent.
  await expect
    .poll(() =>
      surLeServeur<Categorie>("categorie")
        .filter(({ parentId }) => !parentId)
        .sort((a, b) => a.ordre - b.ordre)
        .map(({ nom }) => nom),
    )
    .toEqual(["Épicerie", "Hygiène", "Vêtements"]);
  await bouton(page, "Fermer").click();

  await autreAction(page, "Tailles et couleurs");
  await page.getByLabel("Nom du modèle").fill("Robe Ankara");
  await fenetre(page, /^Nouveau modèle/)
    .getByLabel("Catégorie", { exact: true })
    .selectOption("Vêtements");
  await page.getByLabel("Prix de vente").fill("15000");
  await page.getByLabel("Ajouter une taille").fill("36, 38, 40, 42, 44");
  await page.getByLabel("Ajouter une taille").press("Enter");
  for (const couleur of ["Noir", "Blanc", "Rouge", "Bleu"])
    await page.getByRole("button", { name: couleur, exact: true }).click();
  await page.getByRole("tab", { name: "Quantités reçues" }).click();
  // Five sizes by four colours make twenty variants, and this one alone receives pieces. That is
  // why three labels are offered for printing further down.
  await page.getByLabel("Robe Ankara · 38 · Rouge reçus").fill("3");
  await page.getByRole("radio", { name: /^Déjà en rayon/ }).click();
  await bouton(page, "Créer le modèle").click();
  await bouton(page, "Imprimer 3 étiquettes").click();
  // The text content of the labels has no separator between fields, so name, variant, price and
  // code follow one another directly. No barcode was typed for the dress: the 13 digits were made
  // for it.
  await imprime(page, /^(Robe Ankara38 · Rouge15 000 F\d{13}){3}$/);

  await autreAction(page, "Modifier les prix");
  await fenetre(page, "Modifier les prix en masse")
    .getByLabel("Catégorie", { exact: true })
    .selectOption("Épicerie › Conserves");
  // The pattern covers the whole row, which keeps n° 10 to 19 out. Both amounts read 500 F because
  // no change has been entered yet.
  await page
    .getByRole("row")
    .filter({ hasText: /^Conserve n° 1\s*500\sF\s*Prix actuel\s*500\sF$/ })
    .waitFor();
  await page.getByRole("textbox", { name: "Valeur du changement" }).fill("10");
  await bouton(page, `Appliquer à ${RAYON} articles`).click();
  await page.getByText(`${RAYON} prix modifiés`).waitFor();
  // The 10 is a percentage: 500 becomes 550, not 510. The soap belongs to another category and
  // must stay at 350.
  expect([produit("Conserve n° 1")?.prix, produit("Savon de ménage")?.prix]).toEqual([550, 350]);

  // Saved while its new place is only named: it waits for it.
  await page.getByPlaceholder("Rechercher un article").fill("Foulard");
  await bouton(page, "Modifier Foulard").click();
  const fiche = fenetre(page, "Modifier l'article");
  await fiche.getByLabel("Sous-catégorie").selectOption("+ Nouvelle sous-catégorie…");
  await fiche.getByLabel("Nom de la sous-catégorie").fill("Accessoires");
  await fiche.getByRole("button", { name: "Enregistrer" }).click();
  await page.getByText("Article modifié").waitFor();
  const accessoires = surLeServeur<Categorie>("categorie").find(({ nom }) => nom === "Accessoires");
  expect(produit("Foulard")?.categorieId).toBe(accessoires?._id);

  await autreAction(page, "Étiquettes de prix");
  const etiquettes = fenetre(page, "Étiquettes de prix");
  await etiquettes.getByPlaceholder("Rechercher un article").fill("Lait");
  // The row must show the corrected barcode beside the name, not the rounded one from the file.
  await etiquettes
    .getByRole("row", { name: new RegExp(`Lait en poudre.*${CODES.lait}`) })
    .getByRole("checkbox")
    .click();
  await etiquettes.getByText("1 étiquette · 1 planche").waitFor();
  await etiquettes.getByRole("button", { name: "Imprimer" }).click();
  await imprime(page, /^Lait en poudre 400 g2 650 F/);

  const caisse = await terrain.entrer("mireille");
  await aller(caisse, "/vente");
  await caisse.getByPlaceholder("Scanner ou chercher un article…").waitFor();
  await ouvrirCaisse(caisse, 10_000);
  // The dress code is read from the server since it was generated there or on the device, not
  // typed here. Milk at 2 650 and the dress at 15 000 make the 17 650 F to pay.
  await scanner(caisse, CODES.lait, produit("Robe Ankara · 38 · Rouge")?.codeBarre ?? "");
  await bouton(caisse, "Encaisser 17 650 F").click();
  await caisse
    .getByRole("dialog")
    .getByRole("button", { name: /^Valider le paiement/ })
    .click();
  await caisse.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  await expect.poll(() => terrain.recus<Ticket>("ticket").map(({ net }) => net)).toEqual([17_650]);
  // The pieces of the dress were on the shelf already.
  expect(terrain.recus<Mouvement>("mouvement").map(({ lignes }) => lignes.length)).toEqual([RAYON + 4]);
});
