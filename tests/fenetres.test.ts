/*
 * Checks that windows sharing one till's storage end up with the same documents, even when one is
 * killed around the moment it saves. Sales are made first, two windows start together, one is
 * killed, both sell again, and a third starts from what they left. The third window's content is
 * then the reference for the lists of the three.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Appareil } from "./outils/appareil.page";
import { type Flotte, ouvrirFlotte, Poste } from "./outils/flotte";

/**
 * Exists only in the page that allumer loads, so it can be used inside evaluate callbacks and not
 * in the test itself.
 */
declare const appareil: Appareil;

let flotte: Flotte;
beforeEach(async () => {
  flotte = await ouvrirFlotte();
});
afterEach(() => flotte?.fermer());

const allumer = async (page: Page) => {
  await page.goto("/tests/outils/appareil.html");
  await page.evaluate(() => appareil.demarrer());
};

/** Whether the store has written its documents in blocks beside the operations. */
const blocsEcrits = (page: Page) =>
  page.evaluate(async () => {
    const nom = (await indexedDB.databases()).find(({ name }) => name?.endsWith("_operations"))
      ?.name as string;
    return new Promise<boolean>((repondre) => {
      const ouverture = indexedDB.open(nom);
      ouverture.onsuccess = () => {
        const lecture = ouverture.result
          .transaction("local-store")
          .objectStore("local-store")
          .get("_local/magasin");
        lecture.onsuccess = () => {
          // Closed before answering, as a connection left open can block an upgrade or a deletion
          // of the database.
          ouverture.result.close();
          repondre(lecture.result !== undefined);
        };
      };
    });
  });

test("two windows of one till, one of them killed while it saves, leave a start that misses nothing", async () => {
  const caisse = await flotte.ajouter("Caisse");
  await caisse.vendreEnContinu("midi", 110);

  const ouvrir = async () => {
    const page = await caisse.contexte.newPage();
    await allumer(page);
    return new Poste("Caisse", page, caisse.contexte, allumer);
  };
  const [premiere, seconde] = await Promise.all([ouvrir(), ouvrir()]);
  // Both save their blocks 5 s after a start that had to read everything.
  await premiere.page.waitForTimeout(4_900);
  await premiere.tuer();
  await expect.poll(() => blocsEcrits(seconde.page)).toBe(true);
  // The killed window sells again through the same Poste, at the same time as the other one.
  await Promise.all([premiere.vendreEnContinu("soir-1", 10), seconde.vendreEnContinu("soir-2", 10)]);

  const troisieme = await ouvrir();
  const ids = (await troisieme.contenu()).map(([id]) => id);
  for (const [liste, type] of [
    ["commandes", "commande:"],
    ["lignes", "ligne:"],
    ["paiements", "paiement:"],
    ["tickets", "ticket:"],
    ["clotures", "cloture:"],
  ] as const) {
    // Compared below with sorted lists, so contenu() has to give its ids in that same order.
    const attendus = ids.filter((id) => id.startsWith(type));
    // 110 sales at noon and twice 10 in the evening make at least 130 of each type. Without this
    // floor, lists that all lost the same documents would still agree.
    expect(attendus.length).toBeGreaterThanOrEqual(130);
    for (const fenetre of [premiere, seconde, troisieme])
      await expect.poll(async () => (await fenetre.liste(liste)).sort()).toEqual(attendus);
  }
});
