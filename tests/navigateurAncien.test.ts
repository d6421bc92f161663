/*
 * Takes a grocery sale, a restaurant demonstration and an interrupted screen through an old
 * Chromium, given to a new terrain before each test. The first two check their screens in both
 * themes on the way; the last aborts the asset requests, then lets them through again.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { deballerChromiumAncien } from "../scripts/chromium";
import { verifierThemes } from "./outils/accessibilite";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { CODES, garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, presserVu } from "./outils/page";
import { ouvrirCaisse, scanner } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain({ executable: await deballerChromiumAncien() });
});
afterEach(() => terrain?.fermer());

test("a shop that keeps Windows 7 sells, and reads everything on the way", async () => {
  garnirEpicerie(terrain);
  const page = await terrain.entrer("mireille");
  await aller(page, "#/vente");
  await page.getByPlaceholder("Scanner ou chercher un article…").waitFor();
  await ouvrirCaisse(page, 20_000);
  await scanner(page, CODES.lait, CODES.savon);
  // Leaves the page in the dark theme, so the payment dialog opens in it; the next check sets the
  // light one before it measures.
  await verifierThemes(page);

  await bouton(page, /^Encaisser/).click();
  const paiement = page.getByRole("dialog");
  await paiement.getByLabel("Somme remise par le client").fill("5000");
  await verifierThemes(page, "[role=dialog]");
  await paiement.getByRole("button", { name: /^Valider le paiement/ }).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  // 5000 was handed over for 3000 of goods: the ticket carries the net.
  await expect.poll(() => terrain.recus<{ net: number }>("ticket").map(({ net }) => net)).toEqual([3000]);
});

test("a restaurant that keeps an old tablet sees the state of its tables", async () => {
  const { page, erreurs } = await essayer(terrain, "Restauration");
  await ouvrirSession(page);
  await aller(page, "#/salle");
  await page.getByText("Addition demandée", { exact: true }).first().waitFor();
  await verifierThemes(page);
  // The listeners set by essayer go on filling this array, so it is read last.
  expect(erreurs).toEqual([]);
});

test("a screen whose files were cut off comes at the next try, and nobody signs in again", async () => {
  const page = await terrain.entrer("mireille");
  // Without this wait, the files of the first screen could be cut off too.
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  await page.route("**/assets/**", (demande) => demande.abort());
  await aller(page, "#/caisse");
  const echec = page.getByRole("heading", { name: "Cet écran n’a pas pu se charger" });
  await echec.waitFor();
  await bouton(page, "Réessayer").click();
  await echec.waitFor();
  await page.unroute("**/assets/**");
  // So soon after the last press, a plain click could be taken for the second half of a double
  // one.
  await presserVu(bouton(page, "Réessayer"));
  await page.getByRole("heading", { name: "Ouvrir ma caisse" }).waitFor();
});
