import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe } from "vitest";
import { deballerChromiumAncien } from "../../scripts/chromium";
import { type OptionsAppareil, ouvrirTerrain, type Terrain } from "./terrain";

/** What an old PC prints too; `ouvrir` gives a page in the browser of the moment. */
export function surDeuxNavigateurs(essais: (ouvrir: (options?: OptionsAppareil) => Promise<Page>) => void) {
  describe.each([
    ["the browser of today", undefined],
    ["the one of Windows 7", deballerChromiumAncien],
  ])("printed by %s", (_, deballer) => {
    let terrain: Terrain;
    beforeAll(async () => {
      terrain = await ouvrirTerrain({ executable: await deballer?.() });
    });
    afterAll(() => terrain?.fermer());
    essais((options) => terrain.appareil(options));
  });
}
