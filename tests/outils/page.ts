import type { BrowserContextOptions, Locator, Page } from "playwright-core";

export const TELEPHONE = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
} satisfies BrowserContextOptions;

export const bouton = (page: Page, name: string | RegExp): Locator => page.getByRole("button", { name });
export const fenetre = (page: Page, name: string | RegExp): Locator => page.getByRole("dialog", { name });

/** What a phone keeps in the menu beside the main action. */
export async function autreAction(page: Page, name: string): Promise<void> {
  await bouton(page, "Autres actions").click();
  await page.getByRole("menuitem", { name }).click();
}

/** Presses what comes up where one has just pressed: no press counts before there was time to see it, so that it may take two. */
export async function presserVu(cible: Locator): Promise<void> {
  const page = cible.page();
  for (;;) {
    const appui = await page.evaluateHandle(() => {
      const suivi = { compte: false };
      const compter = () => {
        suivi.compte = true;
      };
      // A press that doesn't count gets no further than the window.
      document.addEventListener("click", compter, { capture: true, once: true });
      return suivi;
    });
    await cible.click();
    // A page that has been left took it.
    if (await appui.evaluate(({ compte }) => compte).catch(() => true)) return;
    await page.waitForTimeout(600);
  }
}

/** Value of a row of a balance. */
export const ligneBilan = (page: Page, libelle: string): Locator =>
  page.locator("dl > div", { has: page.getByText(libelle, { exact: true }) }).locator("dd");

/** Changes screens as a link does, without loading the page again. */
export const aller = (page: Page, hash: string): Promise<void> =>
  page.evaluate((chemin) => {
    location.hash = chemin;
  }, hash);

/** What depends on the lists of a screen, or on the size of its page, is drawn a moment later. */
export const dessinee = (page: Page): Promise<void> =>
  page.evaluate(async () => {
    for (let n = 0; n < 3; n++) await new Promise((finir) => requestIdleCallback(finir, { timeout: 500 }));
  });
