/*
 * Looks for leaks by walking one page through the same screens twice and comparing what the
 * browser still holds. The first walk also pays for what is loaded once and then kept, so just the
 * growth after it counts.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

const ECRANS = [
  "/salle",
  "/table/table%3At1",
  "/station/bar",
  "/station/cuisine",
  "/disponibilites",
  "/caisse",
  "/reservations",
  "/admin?onglet=materiel",
  "/stock",
  "/table/table%3At2",
];

test("a page that stays open for days keeps nothing of the screens that were left", async () => {
  const page = await terrain.entrer("awa");
  const outils = await page.context().newCDPSession(page);
  const parcourir = async (tours: number) => {
    for (let i = 0; i < tours * ECRANS.length; i++) {
      await page.evaluate(
        (ecran) => {
          location.hash = `#${ecran}`;
        },
        ECRANS[i % ECRANS.length],
      );
      await page.waitForTimeout(60);
    }
    await page.waitForTimeout(1_000);
    // Collected before counting, so that the figures show what is still referenced rather than
    // what merely awaits collection.
    await outils.send("HeapProfiler.collectGarbage");
    await outils.send("HeapProfiler.collectGarbage");
    const { jsEventListeners, nodes } = await outils.send("Memory.getDOMCounters");
    const { usedSize } = await outils.send("Runtime.getHeapUsage");
    return { jsEventListeners, nodes, memoire: usedSize / 1_000_000 };
  };
  const avant = await parcourir(5);
  // 15 rounds of 10 screens are 150 more visits: a single listener left behind by each would far
  // exceed the margin of 50.
  const apres = await parcourir(15);
  expect(apres.jsEventListeners).toBeLessThan(avant.jsEventListeners + 50);
  expect(apres.nodes).toBeLessThan(avant.nodes + 200);
  expect(apres.memoire).toBeLessThan(avant.memoire + 2);
});
