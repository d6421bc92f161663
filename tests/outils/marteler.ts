import type { Locator, Page } from "playwright-core";

interface Endroit {
  x: number;
  y: number;
}

export async function milieu(cible: Locator): Promise<Endroit> {
  await cible.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await cible.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

/** When the page first shows a text that isn't there yet: the instant of `Date.now()`. */
export const parution = (page: Page, texte: string): Promise<number> =>
  page.evaluate(
    (attendu) =>
      new Promise<number>((voir) => {
        new MutationObserver((_, observateur) => {
          if (!document.body.textContent.includes(attendu)) return;
          observateur.disconnect();
          requestAnimationFrame(() => voir(Date.now()));
        }).observe(document.body, { childList: true, subtree: true, characterData: true });
      }),
    texte,
  );

/**
 * Presses a spot at `debut`, and again after each pause in ms, whatever has come up there meanwhile: with a finger where
 * the device has a touchscreen. Each press says when the hand made it, however slow the machine.
 */
export async function marteler(
  page: Page,
  { x, y }: Endroit,
  pauses: readonly number[] = [],
  debut = Date.now(),
): Promise<void> {
  const tactile = await page.evaluate(() => navigator.maxTouchPoints > 0);
  const main = await page.context().newCDPSession(page);
  let timestamp = debut / 1000;
  for (const pause of [0, ...pauses]) {
    timestamp += pause / 1000;
    // The browser takes no press from the future.
    await page.waitForTimeout(Math.max(0, timestamp * 1000 - Date.now()));
    if (tactile) {
      await main.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [{ x, y }], timestamp });
      await main.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [], timestamp });
    } else
      for (const type of ["mouseMoved", "mousePressed", "mouseReleased"] as const)
        await main.send("Input.dispatchMouseEvent", { type, x, y, timestamp, button: "left", clickCount: 1 });
  }
  await main.detach();
}
