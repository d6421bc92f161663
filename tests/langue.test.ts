/*
 * Changes the language in the middle of a task and checks that the person finds their work again,
 * with no page error collected on the way. `parler` does the change and signs back in, so the
 * tests compare what was on the screen before and after it. One `terrain` serves both tests, and
 * each opens its own demonstration on it.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Langue } from "@/core/i18n/traduire";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { dans } from "./outils/langue";
import { aller, bouton, fenetre } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

const NOMS: Record<Langue, string> = { fr: "Français", en: "English", es: "Español", pt: "Português" };

/** From the account menu, or from the lock screen: the person types their code again. */
async function parler(page: Page, de: Langue, langue: Langue, fonction?: string): Promise<void> {
  // The button of the account menu tells the two cases apart. When it isn't visible, the page is
  // locked and already shows the languages. The `lang` of the page is awaited before the code is
  // typed, because `ouvrirSession` is told the new language.
  const compte = bouton(page, dans(de, "Mon compte"));
  if (await compte.isVisible()) await compte.click();
  await page.getByRole("radio", { name: NOMS[langue] }).click();
  await page.locator(`html[lang=${langue}]`).waitFor();
  await ouvrirSession(page, fonction, langue);
}

test("another language finds the counter with its cart, and says how one can pay", async () => {
  const { page, erreurs } = await essayer(terrain, "Alimentation et commerce");
  await ouvrirSession(page, "Caissière");
  await aller(page, "#/vente");
  await bouton(page, /Huile végétale 1 L/)
    .first()
    .click();
  await bouton(page, /^Encaisser 1.500.F$/).waitFor();
  await parler(page, "fr", "pt", "Caissière");
  // Same cart and same 1 500: the wording and the way the currency is written change with the
  // language.
  await bouton(page, /^Cobrar 1.500.FCFA$/).click();
  await fenetre(page, /./).getByRole("radio", { name: "Numerário" }).waitFor();
  expect(erreurs).toEqual([]);
});

test("another language finds the same table with what isn't sent yet, and a client half typed in a window", async () => {
  const { page, erreurs } = await essayer(terrain, "Restauration et boissons");
  await ouvrirSession(page);
  await bouton(page, /^Table 1\b/).click();
  await bouton(page, /Bière blonde 65 cl/)
    .first()
    .click();
  const envoyer = bouton(page, /^Envoyer en préparation/);
  await envoyer.waitFor();
  // The hash names the open table, so finding it unchanged proves that the person is back at the
  // same place.
  const table = new URL(page.url()).hash;
  await parler(page, "fr", "en");
  await bouton(page, new RegExp(`^${dans("en", "Envoyer en préparation")}`)).waitFor();
  expect(new URL(page.url()).hash).toBe(table);

  // A window covers the account menu: the language changes on the way back in.
  await aller(page, "#/clients");
  await bouton(page, dans("en", "Nouveau client")).first().click();
  // The window and its field are looked up by their translated names, hence a locator built per
  // language.
  const nom = (langue: Langue) =>
    fenetre(page, dans(langue, "Nouveau client")).getByLabel(dans(langue, "Nom"), { exact: true });
  await nom("en").fill("Fatou Sali");
  await page.reload();
  await parler(page, "en", "es");
  await aller(page, "#/clients");
  await expect.poll(() => nom("es").inputValue()).toBe("Fatou Sali");
  expect(erreurs).toEqual([]);
});
