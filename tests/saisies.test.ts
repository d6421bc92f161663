/*
 * Walks through every screen of each sector and its tabs, and runs in the page a routine that
 * tries the windows found there. Each pass hands over the windows already tried and brings back
 * new ones, those that stopped and those that forgot what was typed. The lists grow over the whole
 * walk and are judged at its end.
 */
import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { adresse, ecransParSecteur, ouvrirEcran } from "./outils/ecrans";
import { essayerFenetres } from "./outils/essayerFenetres";
import { aller, dessinee } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

/**
 * One for all the sectors, which run side by side; each gets its own page from it.
 */
let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/** Opens a screen. Returns its address and those of its tabs. */
async function vuesDe(page: Page, chemin: string): Promise<string[]> {
  await ouvrirEcran(page, chemin);
  await dessinee(page);
  return page.evaluate(async () => {
    // Addresses are kept in a set, so a tab that doesn't change the address adds no second visit.
    const vues = new Set([location.hash]);
    // Looked up again at each turn, since a click may redraw the tabs.
    const onglets = () => document.querySelectorAll<HTMLElement>('main [role="tab"]');
    for (let rang = 1; rang < onglets().length; rang++) {
      onglets()[rang]?.click();
      await new Promise((suite) => setTimeout(suite, 50));
      vues.add(location.hash);
    }
    return [...vues];
  });
}

test.concurrent.each([...ecransParSecteur()])(
  "no window of %s stops when one types into each of its fields and presses its button, or loses them with the power",
  async (nom, chemins) => {
    const { page, erreurs } = await essayer(terrain, nom);
    await ouvrirSession(page);
    // Its length is also the proof that the walk found something: 5 screens need more than 10
    // windows, 13 or more need over 25.
    const essayees: string[] = [];
    const arrets: string[] = [];
    const oubliees: string[] = [];
    for (const chemin of chemins)
      for (const vue of await vuesDe(page, adresse(chemin))) {
        await aller(page, vue);
        await dessinee(page);
        const bilan = await page.evaluate(essayerFenetres, essayees);
        essayees.push(...bilan.fenetres);
        arrets.push(...bilan.arrets);
        oubliees.push(...bilan.oubliees);
      }
    // The preview of a paper runs nothing, not even what the tests bring along.
    expect([...arrets, ...erreurs.filter((erreur) => !erreur.includes("about:srcdoc"))]).toEqual([]);
    expect(oubliees).toEqual([]);
    // Screens open some windows each; a walk that no longer finds them tries nothing.
    expect(essayees.length).toBeGreaterThan(Math.min(25, 2 * chemins.length));
  },
  900_000,
);
