import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { ECRANS } from "@/app/start/TableRoutes";
import { SECTEURS } from "@/core/access/tables/secteurs";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { adresse, aEcran } from "./outils/ecrans";
import { essayerFenetres } from "./outils/essayerFenetres";
import { aller } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/** A screen and its tabs that have an address. */
async function vuesDe(page: Page, chemin: string): Promise<Set<string>> {
  const lire = () => new URL(page.url()).hash;
  await aller(page, `#${chemin}`);
  const corps = page.getByRole("main");
  await corps.locator("h1").first().waitFor({ state: "attached" });
  await corps.filter({ hasText: /\d/ }).waitFor();
  const vues = new Set([lire()]);
  const onglets = corps.getByRole("tab");
  for (let rang = 1; rang < (await onglets.count()); rang++) {
    await onglets.nth(rang).click();
    vues.add(lire());
  }
  return vues;
}

test.concurrent.each(SECTEURS.map((secteur) => [secteur.nom, secteur] as const))(
  "no window of %s stops when one types into each of its fields and presses its button",
  async (nom, secteur) => {
    const { page, erreurs } = await essayer(terrain, nom);
    await ouvrirSession(page);
    const essayees: string[] = [];
    const arrets: string[] = [];
    for (const chemin of Object.keys(ECRANS).filter((un) => aEcran(secteur, un)))
      for (const vue of await vuesDe(page, adresse(chemin))) {
        await aller(page, vue);
        const bilan = await page.evaluate(essayerFenetres, essayees);
        essayees.push(...bilan.fenetres);
        arrets.push(...bilan.arrets);
      }
    if (process.env.VOIR) console.log("VU", nom, essayees.join(" | "));
    // The preview of a paper runs nothing, not even what the tests bring along.
    expect([...arrets, ...erreurs.filter((erreur) => !erreur.includes("about:srcdoc"))]).toEqual([]);
    expect(essayees.length).toBeGreaterThan(40);
  },
  900_000,
);
