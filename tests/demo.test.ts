/*
 * Plays the demonstration as its different roles would, from the choice of a trade to a paid sale.
 * Tests go through `essayer`, which gives a page and the list of its errors, then `ouvrirSession`,
 * which enters under a function such as the cashier. They end by expecting that list to be empty,
 * so an error that leaves the screen intact still fails them. One terrain serves the whole run.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { aller } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/**
 * The locator is evaluated anew at each use, so it follows the menu of whoever is in session.
 */
const liens = (page: Page) => page.getByRole("navigation").first().getByRole("link");

test.each([
  { secteur: "Restauration et boissons", patron: "Propriétaire" },
  { secteur: "Alimentation et commerce", patron: "Propriétaire" },
  { secteur: "Pharmacie et santé", patron: "Pharmacienne titulaire" },
])("every screen of the demonstration has something to show: $secteur", async ({ secteur, patron }) => {
  const { page, erreurs } = await essayer(terrain, secteur);
  for (const fonction of [patron, "Caissière"]) {
    await ouvrirSession(page, fonction);
    const nombre = await liens(page).count();
    // Without this floor, an empty menu would let the loop below pass with no screen looked at.
    expect(nombre).toBeGreaterThan(3);
    for (let rang = 0; rang < nombre; rang++) {
      const lien = liens(page).nth(rang);
      await lien.click();
      // From then on the screen before it is gone.
      await expect.poll(() => lien.getAttribute("aria-current")).toBe("page");
      // A digit stands for content: an amount, a count or a time. The name of the link goes into
      // the message, to tell which screen stayed empty.
      await expect
        .poll(() => page.getByRole("main").innerText(), { message: await lien.innerText() })
        .toMatch(/\d/);
    }
    // Gives the choice of a person back, which the next turn needs to enter under the other
    // function.
    await page.getByRole("button", { name: "Verrouiller la session" }).click();
  }
  expect(erreurs).toEqual([]);
});

test("a customer is served in the grocery a few taps after the first screen", async () => {
  const { page, erreurs } = await essayer(terrain, "Alimentation et commerce");
  await ouvrirSession(page, "Caissière");
  await page.getByText("Caisse ouverte").waitFor();
  await page
    .getByRole("button", { name: /Huile végétale 1 L/ })
    .first()
    .click();
  // The dots accept whatever kind of space stands between the thousands and before the F.
  await page.getByRole("button", { name: /^Encaisser 1.500.F$/ }).click();
  const paiement = page.getByRole("dialog");
  await paiement.getByRole("button", { name: /Valider/ }).click();
  await page
    .getByText(/DEMO-\d{6}/)
    .first()
    .waitFor();
  expect(erreurs).toEqual([]);
});

test("a table of the restaurant orders from its waitress and pays the cashier", async () => {
  const { page, erreurs } = await essayer(terrain, "Restauration et boissons");
  const bouton = (name: string | RegExp) => page.getByRole("button", { name });
  await ouvrirSession(page, "Serveuse");
  await bouton(/^Table 1/).click();
  const recherche = page.getByPlaceholder("Rechercher un article");
  for (const article of ["Ndolé crevettes", "Bière blonde 65 cl"]) {
    // `fill` replaces the text of the search before, so the second article is looked for by its
    // own name.
    await recherche.fill(article);
    await bouton(new RegExp(article)).click();
  }
  await bouton("Envoyer en préparation · 6 500 F").click();
  await page.getByText("Commande envoyée", { exact: true }).waitFor();
  await bouton("Verrouiller la session").click();

  await ouvrirSession(page, "Caissière");
  await bouton(/^1 commande à valider · 1 addition demandée/).click();
  const attente = page.getByRole("dialog", { name: "À valider par la caisse" });
  await attente.getByRole("button", { name: "Valider et envoyer en préparation" }).click();
  // Once the group of table 4 has gone, the validation has been taken in and the dialog can be
  // closed.
  await attente.getByRole("group", { name: "Table 4" }).waitFor({ state: "detached" });
  await attente.getByRole("button", { name: "Fermer" }).click();

  // The name of the button carries both the table and its amount, so this also checks that the
  // waitress's order reached the cashier at the same total.
  await bouton(/^Table 1.*6 500 F/).click();
  await bouton("Encaisser · 6 500 F").click();
  await page
    .getByRole("dialog")
    .getByRole("button", { name: /^Valider le paiement/ })
    .click();
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  await bouton(/^Table 1.*Libre/).waitFor();
  expect(erreurs).toEqual([]);
});

test("a till that slept through the end of the day opens its screens in the morning", async () => {
  const { page, erreurs } = await essayer(terrain, "Restauration et boissons");
  await ouvrirSession(page);
  // The date jumps while the page stays open and its timers go on running. Nothing is reloaded, so
  // the report must find the new day by itself.
  await page.clock.setFixedTime(new Date("2027-03-13T09:00:00Z"));
  await aller(page, "/rapports");
  await page.getByText("Journée de service du samedi 13 mars 2027").waitFor();
  expect(erreurs).toEqual([]);
});
