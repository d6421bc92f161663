import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { DOUBLE_APPUI } from "@/ui/blocks/doubleAppui";
import { bouton, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

const imprimante = (id: string) => ({ id, nom: id, type: "systeme", tickets: false, postes: [] });

/** The hardware settings of a device that has printers. */
async function materiel(page: Page, ...noms: string[]) {
  await page.addInitScript(
    (reglages) => localStorage.setItem("mavek_materiel", reglages),
    JSON.stringify({ imprimantes: noms.map(imprimante) }),
  );
  await page.goto("/#/connexion");
}

async function toucherDeuxFois(page: Page, cible: Locator) {
  await cible.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await cible.boundingBox())!;
  const [milieuX, milieuY] = [x + width / 2, y + height / 2];
  await page.touchscreen.tap(milieuX, milieuY);
  await page.waitForTimeout(100);
  await page.touchscreen.tap(milieuX, milieuY);
  // Nobody scrolls to the next one sooner.
  await page.waitForTimeout(DOUBLE_APPUI);
}

test("a double tap does once what a single one does, and nothing to what took its place", async () => {
  const page = await terrain.appareilAppaire("Caisse", TELEPHONE);
  await materiel(page, "Bar", "Cuisine", "Terrasse");
  await toucherDeuxFois(page, bouton(page, /Mireille/));
  await page.getByRole("img", { name: "0 chiffre saisi" }).waitFor();
  await bouton(page, "Changer d'utilisateur").click();

  await seConnecter(page, "awa");
  await page.goto("/#/admin?onglet=materiel");
  const ticketAuto = page.getByRole("switch", { name: "Ticket à chaque vente payée" });
  await toucherDeuxFois(page, ticketAuto);
  expect(await ticketAuto.getAttribute("aria-checked")).toBe("true");
  await toucherDeuxFois(page, bouton(page, "Retirer Bar"));
  expect(await bouton(page, /^Retirer/).count()).toBe(2);
  // What can still be undone doesn't leave with a tap on its text.
  const avis = page.getByRole("status").filter({ hasText: "Imprimante retirée" });
  await avis.getByText("Imprimante retirée").tap();
  await avis.getByRole("button", { name: "Annuler" }).tap();
  await avis.waitFor({ state: "detached", timeout: 1_000 });
  await bouton(page, "Retirer Bar").waitFor();
  await toucherDeuxFois(page, bouton(page, "Mon compte"));
  await page.getByRole("group", { name: "Mon compte" }).waitFor();
});

test("notices stand over the header, one at a time, and let the mouse through to what they hide", async () => {
  const page = await terrain.appareilAppaire();
  await materiel(page, "Bar", "Cuisine", "Terrasse", "Salle");
  await seConnecter(page, "awa");
  await page.goto("/#/admin?onglet=materiel");
  for (const nom of ["Bar", "Cuisine", "Terrasse"]) await bouton(page, `Retirer ${nom}`).click();
  const avis = page.getByRole("status").filter({ hasText: "Imprimante retirée" });
  expect(await avis.allInnerTexts()).toEqual([expect.stringContaining("Terrasse")]);
  const [cadre, entete] = await Promise.all([avis, page.getByRole("banner")].map((un) => un.boundingBox()));
  expect(cadre!.y + cadre!.height).toBeLessThanOrEqual(entete!.height);
  await bouton(page, "Rechercher partout").click({ timeout: 2_000, position: { x: 60, y: 20 } });
  await page.keyboard.press("Escape");
  await bouton(page, "Voir 2 autres avis").click();
  expect(await avis.count()).toBe(3);
});
