import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Page } from "playwright-core";
import { expect } from "vitest";

const AXE = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

/**
 * Rules broken on the page, or on the part that a selector names, each with the first elements at fault. `regles`: only
 * these are asked.
 */
export async function fautesAccessibilite(
  page: Page,
  partie?: string,
  regles?: readonly string[],
): Promise<string[]> {
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(AXE);
  // What is in order isn't described element by element.
  const demande = { partie, options: { resultTypes: ["violations"], ...(regles && { runOnly: regles }) } };
  return page.evaluate(async ({ partie, options }) => {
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
            options: object,
          ): Promise<{ violations: { id: string; nodes: { html: string }[] }[] }>;
        };
      }
    ).axe.run(partie ?? document, options);
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map((n) => n.html.slice(0, 160)).join("\n  ")}`);
  }, demande);
}

/** Pixels by which the page is wider than its screen. */
const debordement = (page: Page): Promise<number> =>
  page.evaluate(() => document.documentElement.scrollWidth - document.documentElement.clientWidth);

/** Words that run out of the button, the tab or the link that they stand in, or up to its edge. */
const textesSortis = (page: Page, partie = "body"): Promise<string[]> =>
  page.evaluate((selecteur) => {
    /** Cut by an ellipsis, for screen readers, or told by the name of the button. */
    const voulu = (element: HTMLElement) =>
      getComputedStyle(element).textOverflow === "ellipsis" || element.offsetWidth < 2 || element.ariaHidden;
    const sortis = (bouton: Element) => {
      const cadre = bouton.getBoundingClientRect();
      const marge = Math.min(4, Number.parseFloat(getComputedStyle(bouton).paddingLeft)) - 1;
      const textes = document.createTreeWalker(bouton, NodeFilter.SHOW_TEXT);
      const portee = document.createRange();
      while (textes.nextNode()) {
        portee.selectNodeContents(textes.currentNode);
        const { left, right, top, bottom, width } = portee.getBoundingClientRect();
        const dedans =
          left > cadre.left + marge &&
          right < cadre.right - marge &&
          top > cadre.top - 3 &&
          bottom < cadre.bottom + 3;
        if (dedans || width < 2) continue;
        let parent = textes.currentNode.parentElement;
        while (parent && parent !== bouton && !voulu(parent)) parent = parent.parentElement;
        if (parent === bouton) return true;
      }
      return false;
    };
    return [...document.querySelectorAll(`:is(${selecteur}) :is(button, a, [role="tab"])`)]
      .filter((bouton) => bouton.checkVisibility() && sortis(bouton))
      .map((bouton) => `text out of its button: ${bouton.textContent}`);
  }, partie);

/**
 * Words and amounts that are cut at the side of whatever scrolls or clips them, with nothing that tells it: an ellipsis,
 * an edge that fades out, a row of tabs, where half a name tells that others follow, or a grid under its hours or days.
 */
export const textesCoupes = (page: Page, partie = "body"): Promise<string[]> =>
  page.evaluate((selecteur) => {
    const dit = ({ textOverflow, maskImage }: CSSStyleDeclaration) =>
      textOverflow === "ellipsis" || maskImage !== "none";
    const coupePar = (texte: Node, { left, right, top, bottom }: DOMRect) => {
      for (let cadre = texte.parentElement; cadre; cadre = cadre.parentElement) {
        const style = getComputedStyle(cadre);
        if (dit(style)) return false;
        if (style.overflowX === "visible") continue;
        const bord = cadre.getBoundingClientRect();
        // What lies wholly beyond the edge isn't read as something else.
        if (right <= bord.left + 1 || left >= bord.right - 1) return false;
        if (bottom <= bord.top + 1 || top >= bord.bottom - 1) return false;
        if (left < bord.left - 1 || right > bord.right + 1) return true;
      }
      return false;
    };
    const coupes: string[] = [];
    const portee = document.createRange();
    for (const racine of document.querySelectorAll(selecteur)) {
      const textes = document.createTreeWalker(racine, NodeFilter.SHOW_TEXT);
      while (textes.nextNode()) {
        const texte = textes.currentNode;
        portee.selectNodeContents(texte);
        const place = portee.getBoundingClientRect();
        const lu = place.width > 2 && texte.parentElement?.checkVisibility();
        if (lu && !texte.parentElement?.closest('[role="tab"], .grille') && coupePar(texte, place))
          coupes.push(`cut at the side: ${texte.textContent}`);
      }
    }
    return coupes;
  }, partie);

/** Amounts whose end stands on the next line: "164 000 F" reads as 164 there. */
export const montantsCoupes = (page: Page, partie: string): Promise<string[]> =>
  page.evaluate((selecteur) => {
    const coupes: string[] = [];
    const portee = document.createRange();
    const place = (texte: Text, rang: number) => {
      portee.setStart(texte, rang);
      portee.setEnd(texte, rang + 1);
      return portee.getBoundingClientRect();
    };
    for (const racine of document.querySelectorAll(selecteur)) {
      const textes = document.createTreeWalker(racine, NodeFilter.SHOW_TEXT);
      while (textes.nextNode()) {
        const texte = textes.currentNode as Text;
        for (const { index } of texte.data.matchAll(/(?<=\d) (?=\d{3}(?!\d)|F\b|\p{Sc})/gu))
          if (place(texte, index + 1).top > place(texte, index - 1).bottom)
            coupes.push(`amount over two lines: ${texte.data}`);
      }
    }
    return coupes;
  }, partie);

/** What has no room at the page's present size. */
export async function fautesPlace(page: Page, partie?: string): Promise<string[]> {
  const pixels = await debordement(page);
  const sortis = await textesSortis(page, partie);
  return pixels > 0 ? [`${pixels} px wider than the screen`, ...sortis] : sortis;
}

const fautesVue = async (page: Page, partie?: string): Promise<string[]> => [
  ...(await fautesPlace(page, partie)),
  ...(await fautesAccessibilite(page, partie)),
];

/** Everybody can read the page, or the part that a selector names, and nothing is cut at its side. */
export async function verifierVue(page: Page, partie?: string): Promise<void> {
  expect(await fautesVue(page, partie)).toEqual([]);
}

/** What is wrong in either theme; they differ by their colours only. */
export async function fautesThemes(page: Page, partie?: string): Promise<string[]> {
  const passerAu = (theme: string) =>
    page.evaluate((choisi) => {
      document.documentElement.dataset.theme = choisi;
    }, theme);
  await passerAu("clair");
  const fautes = await fautesVue(page, partie);
  await passerAu("sombre");
  return [...fautes, ...(await fautesAccessibilite(page, partie, ["color-contrast"]))];
}

export async function verifierThemes(page: Page, partie?: string): Promise<void> {
  expect(await fautesThemes(page, partie)).toEqual([]);
}
