import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Page } from "playwright-core";
import { expect } from "vitest";

const AXE = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

/** Rules broken on the page, or on the part that a selector names, each with the first elements at fault. */
export async function fautesAccessibilite(page: Page, partie?: string): Promise<string[]> {
  await page.evaluate(AXE);
  return page.evaluate(async (selecteur) => {
    // Half faded in, a text has not its contrast yet; the end of one transition may begin those of its children.
    const enCours = () =>
      document
        .getAnimations()
        .filter((a) => a.playState === "running" && a.effect?.getComputedTiming().endTime !== Infinity);
    for (let animations = enCours(); animations.length; animations = enCours())
      await Promise.allSettled(animations.map((animation) => animation.finished));
    const { violations } = await (
      window as unknown as {
        axe: {
          run(
            partie: string | Document,
          ): Promise<{ violations: { id: string; nodes: { html: string }[] }[] }>;
        };
      }
    ).axe.run(selecteur ?? document);
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map((n) => n.html.slice(0, 160)).join("\n  ")}`);
  }, partie);
}

/** Pixels by which the page is wider than its screen. */
const debordement = (page: Page): Promise<number> =>
  page.evaluate(() => document.documentElement.scrollWidth - document.documentElement.clientWidth);

/** Everybody can read the page, or the part that a selector names, and nothing is cut at its side. */
export async function verifierVue(page: Page, partie?: string): Promise<void> {
  expect([await debordement(page), await fautesAccessibilite(page, partie)]).toEqual([0, []]);
}

export async function verifierThemes(page: Page, partie?: string): Promise<void> {
  for (const theme of ["clair", "sombre"]) {
    await page.evaluate((choisi) => {
      document.documentElement.dataset.theme = choisi;
    }, theme);
    await verifierVue(page, partie);
  }
}
