/** `npm run images`: the pictures at the head of the README, taken of the demonstration. */

import { join } from "node:path";
import { chromium } from "playwright-core";
import { demarrerServeur } from "../server/serveur";
import { essayer, ouvrirSession } from "../tests/outils/demonstration";
import { aller, TELEPHONE } from "../tests/outils/page";
import { ARGUMENTS_CHROMIUM, trouverChromium } from "./chromium";
import { construireAuBesoin, DOSSIER_CONSTRUIT } from "./construire";

const IMAGES = join(import.meta.dirname, "../images");

// Has to come first: the server below hands out the folder that this fills.
await construireAuBesoin();
const serveur = await demarrerServeur({ statique: DOSSIER_CONSTRUIT });
const navigateur = await chromium.launch({ executablePath: trouverChromium(), args: ARGUMENTS_CHROMIUM });
/**
 * Each call opens a context of its own, so devices share no storage or session. The options come
 * last and win over the desktop size. Reduced motion asks the pages for fewer animations, which a
 * picture could catch halfway.
 */
const appareil = async (options = {}) => {
  const contexte = await navigateur.newContext({
    baseURL: serveur.adresse,
    viewport: { width: 1366, height: 768 },
    reducedMotion: "reduce",
    ...options,
  });
  return contexte.newPage();
};
const photographier = (page: Awaited<ReturnType<typeof appareil>>, nom: string) =>
  page.screenshot({ path: join(IMAGES, `${nom}.jpg`), type: "jpeg", quality: 85 });

const { page: comptoir } = await essayer({ appareil }, "Alimentation et commerce");
await ouvrirSession(comptoir, "Caissière");
await aller(comptoir, "#/vente");
// A pattern can fit several buttons, and a click on more than one is an error: `first()` settles
// it.
for (const article of [/Huile végétale/, /Riz/, /Savon/])
  await comptoir.getByRole("main").getByRole("button", { name: article }).first().click();
// A click scrolls its button into view, so every list is put back to its top before the picture.
await comptoir.evaluate(() => {
  for (const element of document.querySelectorAll("main *")) element.scrollTop = 0;
});
await photographier(comptoir, "comptoir");

const { page: table } = await essayer({ appareil }, "Restauration et boissons", TELEPHONE);
await ouvrirSession(table);
await aller(table, "#/salle");
// Takes the first button that shows an amount, such as "500 F".
await table
  .getByRole("main")
  .getByRole("button", { name: /\d F\b/ })
  .first()
  .click();
// The order must be on screen and the network quiet before the picture is taken.
await table.getByRole("button", { name: /^Commande ·/ }).waitFor();
await table.waitForLoadState("networkidle");
await photographier(table, "table");

await navigateur.close();
await serveur.arreter();
// Ends the process even if something still holds it open.
process.exit();
