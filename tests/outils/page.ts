import type { BrowserContextOptions, Locator, Page } from "playwright-core";

export const TELEPHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
};

export const bouton = (page: Page, name: string | RegExp): Locator => page.getByRole("button", { name });
export const fenetre = (page: Page, name: string | RegExp): Locator => page.getByRole("dialog", { name });

/** Value of a row of a balance. */
export const ligneBilan = (page: Page, libelle: string): Locator =>
  page.locator("dl > div", { has: page.getByText(libelle, { exact: true }) }).locator("dd");

/** Changes screens as a link does, without loading the page again. */
export const aller = (page: Page, hash: string): Promise<void> =>
  page.evaluate((chemin) => {
    location.hash = chemin;
  }, hash);
