import "@/core/data/navigateurEssai";
import { afterAll, beforeAll, expect, test } from "vitest";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { aller } from "./outils/page";
import { lireCode } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/** Where a shop of telephones reads codes into a field, and the button that opens it. */
const ENDROITS = [
  ["#/stock?onglet=series"],
  ["#/atelier", "Nouveau dépôt"],
  ["#/admin?onglet=menu", "Nouvel article"],
  ["#/admin?onglet=materiel"],
] as const;

test("a field that takes codes keeps the one that is read there, and no window closes for it", async () => {
  const { page } = await essayer(terrain, "Électronique et mobile");
  await ouvrirSession(page);
  for (const [adresse, geste] of ENDROITS) {
    await aller(page, adresse);
    if (geste) await page.getByRole("button", { name: geste }).first().click();
    const zone = geste ? page.getByRole("dialog", { name: geste }) : page.getByRole("main");
    // The search of a form takes what it finds, and is empty again.
    const champs = zone.locator(`[data-code-barres]:visible${geste ? "" : ', [type="search"]:visible'}`);
    await champs.first().waitFor();
    for (const champ of await champs.all()) {
      await champ.focus();
      await lireCode(page, "356938035643809");
      expect(await champ.inputValue(), adresse).toBe("356938035643809");
    }
    if (!geste) continue;
    await page.keyboard.press("Escape");
    await page.getByRole("button", { name: "Fermer sans enregistrer" }).click();
    await zone.waitFor({ state: "detached" });
  }
});
