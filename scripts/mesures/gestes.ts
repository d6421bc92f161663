/** Gestures of a person on the application, timed from inside its page. */

import type { BrowserContext, Page } from "playwright-core";
import { PIN_MESURES } from "./mesure";

/** A cheap phone against this machine. */
const RALENTI = 4;

/** Signs in and opens a screen. */
export async function ouvrirEcran(
  contexte: BrowserContext,
  adresse: string,
  route: string,
  membre = "Chantal",
): Promise<Page> {
  const page = await contexte.newPage();
  await page.goto(adresse);
  await page.getByRole("button", { name: membre }).click();
  await page.getByText("Saisissez votre code personnel").waitFor();
  await page.keyboard.type(PIN_MESURES);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Mon compte" }).waitFor();
  await page.evaluate((vers) => {
    location.hash = `#${vers}`;
  }, route);
  return page;
}

/** Once the screen is at rest, slows its processor. */
export async function ralentir(page: Page): Promise<void> {
  await page.waitForTimeout(1_500);
  const lien = await page.context().newCDPSession(page);
  await lien.send("Emulation.setCPUThrottlingRate", { rate: RALENTI });
}

/**
 * Time from a gesture to the end of the frame that shows its effect; both are written as scripts of the page. Looks
 * when the page changes: asking at each frame would have it draw frames that nobody needs.
 */
export const jusquaAffichage = (page: Page, agir: string, attendu: string): Promise<number> =>
  page.evaluate(`new Promise((terminer, echouer) => {
    const debut = performance.now();
    const arreter = () => {
      clearTimeout(minuterie);
      observateur.disconnect();
    };
    const observateur = new MutationObserver(() => {
      if (!(${attendu})) return;
      arreter();
      requestAnimationFrame(() => setTimeout(() => terminer(performance.now() - debut)));
    });
    const minuterie = setTimeout(() => {
      arreter();
      echouer(new Error("Never shown: " + ${JSON.stringify(agir)}));
    }, 10000);
    observateur.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true });
    ${agir};
  })`);

/** Time from a gesture to the end of the next frame, for what changes no element: a key in a field. */
export const jusquaImage = (page: Page, agir: string): Promise<number> =>
  page.evaluate(`new Promise((terminer) => {
    const debut = performance.now();
    ${agir};
    requestAnimationFrame(() => setTimeout(() => terminer(performance.now() - debut)));
  })`);

export const bouton = (texte: string, parmi = "document") =>
  `[...${parmi}.querySelectorAll("button")].findLast((b) => b.innerText.includes(${JSON.stringify(texte)}))`;

export const DIALOGUE = `document.querySelector('[role="dialog"]')`;

/** Types in a field as a person does: React hears of it. */
export const ecrireDans = (champ: string, texte: string) =>
  `const champ = document.querySelector(${JSON.stringify(champ)});
   Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value").set.call(champ, ${JSON.stringify(texte)});
   champ.dispatchEvent(new Event("input", { bubbles: true }))`;
