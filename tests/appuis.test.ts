import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { bouton, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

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
  await page.waitForTimeout(100);
}

test("a double tap does once what a single one does, and nothing to what took its place", async () => {
  const page = await terrain.appareilAppaire("Caisse", TELEPHONE);
  await materiel(page, "Bar", "Cuisine", "Terrasse");
  await toucherDeuxFois(page, bouton(page, /Mireille/));
  await page.getByRole("img", { name: "0 chiffre saisi" }).waitFor();
  await bouton(page, "Changer d'utilisateur").click();

  await seConnecter(page, "awa");
  await page.goto("/#/admin");
  const ticketAuto = page.getByRole("switch", { name: "Ticket à chaque addition soldée" });
  await toucherDeuxFois(page, ticketAuto);
  expect(await ticketAuto.getAttribute("aria-checked")).toBe("true");
  await toucherDeuxFois(page, bouton(page, "Retirer Bar"));
  expect(await bouton(page, /^Retirer/).count()).toBe(2);
  await page.getByText("Imprimante retirée").tap();
  await page.getByText("Imprimante retirée").waitFor({ state: "detached", timeout: 1_000 });
  await toucherDeuxFois(page, bouton(page, "Mon compte"));
  await page.getByRole("group", { name: "Mon compte" }).waitFor();
});

test("notices never keep the mouse waiting for the button that they hide", async () => {
  const page = await terrain.appareilAppaire();
  await materiel(page, "Bar", "Cuisine", "Terrasse", "Salle");
  await seConnecter(page, "awa");
  await page.goto("/#/admin");
  for (const nom of ["Bar", "Cuisine", "Terrasse"]) await bouton(page, `Retirer ${nom}`).click();
  const avis = page.getByRole("status").filter({ hasText: "Imprimante retirée" });
  expect(await avis.count()).toBe(3);
  const cadres = await Promise.all(
    [avis.last(), bouton(page, "Ajouter une imprimante")].map((un) => un.boundingBox()),
  );
  expect(cadres[0]!.y + cadres[0]!.height).toBeGreaterThan(cadres[1]!.y);
  await bouton(page, "Ajouter une imprimante").click({ timeout: 2_000 });
  await page.getByRole("dialog", { name: "Nouvelle imprimante" }).waitFor();
  expect(await avis.count()).toBe(3);
});
