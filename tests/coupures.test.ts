/** The power goes: a till is started again from what its disk surely held. */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { type AppareilBranche, brancher } from "./outils/courant";
import { garnirEpicerie } from "./outils/epicerie";
import { aller, bouton } from "./outils/page";
import { ouvrirCaisse, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
let caisse: AppareilBranche;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
  caisse = await brancher(terrain.serveur.adresse);
});
afterEach(async () => {
  await caisse?.fermer();
  await terrain?.fermer();
});

/** The device pairs with its code, as on its first day. */
async function associer(): Promise<Page> {
  const { page } = caisse;
  await page.goto("/");
  await page
    .getByLabel("Code d'appairage")
    .fill(terrain.serveur.plateforme.creerCode(terrain.etablissement.id, "Caisse"));
  await bouton(page, "Associer ce poste").click();
  await page.getByText("Qui prend le service ?").waitFor();
  return page;
}

async function vendre(page: Page): Promise<void> {
  await bouton(page, /Café moulu/).click();
  await bouton(page, /^Encaisser/).click();
  await bouton(page, /^Valider le paiement/).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
}

async function couper(): Promise<Page> {
  await caisse.couper();
  const page = await caisse.rallumer();
  await seConnecter(page, "mireille");
  await aller(page, "#/vente");
  return page;
}

test("a sale is still there when the power goes as soon as the screen says that it is paid", async () => {
  let page = await associer();
  await seConnecter(page, "mireille");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 10_000);
  caisse.relier(false);
  for (let vente = 1; vente <= 3; vente++) {
    await vendre(page);
    page = await couper();
  }
  expect(terrain.recus("paiement")).toEqual([]);
  caisse.relier(true);
  await expect.poll(() => terrain.recus<Paiement>("paiement")).toHaveLength(3);
  await expect.poll(() => new Set(terrain.recus<Ticket>("ticket").map(({ numero }) => numero)).size).toBe(3);
});
