/*
 * Fills a device under a lowered storage quota and follows it from refusal to recovery. The first
 * start writes many small documents, and after a second load they stand in blocks. Large writes
 * then run until one is refused, by which time the blocks are gone. Once the quota is lifted, a
 * sale must pass on the same page.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Appareil } from "./outils/appareil.page";
import { type Flotte, ouvrirFlotte } from "./outils/flotte";

declare const appareil: Appareil;

const PAGE = "/tests/outils/appareil.html";

let flotte: Flotte;
beforeEach(async () => {
  flotte = await ouvrirFlotte();
});
afterEach(() => flotte?.fermer());

test("a full device gives up its blocks for sales, says what is wrong, and sells again without a reload", async () => {
  const page = await flotte.appareilAppaire("Pleine");
  const session = await page.context().newCDPSession(page);
  // Called without a size, it gives the browser's default quota back.
  const limiter = (quotaSize?: number) =>
    session.send("Storage.overrideQuotaForOrigin", { origin: flotte.serveur.adresse, quotaSize });
  await limiter(12_000_000);
  await page.goto(PAGE);
  await page.evaluate(async () => {
    await appareil.demarrer();
    for (let n = 0; n < 1100; n++)
      await appareil.ecrire({ _id: `ligne:${n}`, type: "ligne", texte: "x".repeat(1500) } as never);
  });
  await page.goto(PAGE);
  await page.evaluate(() => appareil.demarrer());
  await expect.poll(() => page.evaluate(() => appareil.aDesBlocs())).toBe(true);

  // Each document holds about 60,000 random characters, so more than 20 stored means some 1.2
  // million were accepted before the refusal.
  const plein = await page.evaluate(() => appareil.remplir("a", 60_000));
  expect(plein.refus).toBe("La mémoire de cet appareil est pleine. Libérez de la place, puis réessayez.");
  expect(plein.ecrits).toBeGreaterThan(20);
  expect(await page.evaluate(() => appareil.aDesBlocs())).toBe(false);
  const etatAffiche = () => page.evaluate(() => appareil.etatAffiche());
  expect(await etatAffiche()).toBe("Mémoire pleine");

  await limiter();
  // The browser looks at the space left every half minute.
  await expect
    .poll(() => page.evaluate(() => appareil.vendre("apres").catch(() => "refusée")), { timeout: 60_000 })
    .toBeUndefined();
  // Refused tries sold under the same name, and must not leave a second ticket.
  await expect.poll(() => page.evaluate(() => appareil.liste("tickets"))).toHaveLength(1);
  await expect.poll(etatAffiche).toBe("Synchronisé");
});
