/*
 * Checks the theme functions without a browser, with plain objects in place of the root element
 * and the `theme-color` tag, from which the test reads back what was set.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test } from "vitest";
import { appliquerTheme, choisirTheme, suivreTheme } from "./theme";

const racine = { dataset: {} as Record<string, string> };
const barre = {
  content: "",
  setAttribute(_: string, couleur: string) {
    this.content = couleur;
  },
};

beforeEach(() => {
  localStorage.clear();
  Object.assign(globalThis, { document: { documentElement: racine, querySelector: () => barre } });
});

test("the theme follows the sector until somebody chooses one", () => {
  const barres: [string, boolean][] = [];
  const themes = [undefined, "commerce", "loisirs", "beaute", "restauration"].map((secteur) => {
    // Without a sector the one set before stays in force, so `undefined` has to come first in the
    // list.
    appliquerTheme(secteur);
    return racine.dataset.theme;
  });
  expect(themes).toEqual(["sombre", "clair", "sombre", "clair", "sombre"]);
  expect(barre.content).toBe("#0A0E16");

  const arreter = suivreTheme((couleur, clair) => barres.push([couleur, clair]));
  choisirTheme("clair");
  arreter();
  // The stored choice outweighs the sector, and the ended subscription adds no third entry to
  // `barres`.
  appliquerTheme("loisirs");
  expect(racine.dataset.theme).toBe("clair");
  expect(barres).toEqual([
    ["#0A0E16", false],
    ["#FFFFFF", true],
  ]);
});
