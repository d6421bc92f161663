import type { Page } from "playwright-core";
import type { Langue } from "@/core/i18n/traduire";
import { dans } from "./langue";
import { presserVu } from "./page";
import type { OptionsAppareil, Terrain } from "./terrain";

/** In the afternoon, when every trade is at work. */
const APRES_MIDI = new Date("2027-03-12T15:00:00Z");

/** The demonstration of a sector on a new device, and what went wrong on its page. */
export async function essayer(
  terrain: Pick<Terrain, "appareil">,
  secteur: string,
  options?: OptionsAppareil,
  langue: Langue = "fr",
): Promise<{ page: Page; erreurs: string[] }> {
  const page = await terrain.appareil(options);
  const erreurs: string[] = [];
  page.on("pageerror", ({ message }) => erreurs.push(message));
  page.on("console", (message) => {
    if (message.type() === "error") erreurs.push(`${message.text()} ${message.location().url}`);
  });
  await page.clock.setFixedTime(APRES_MIDI);
  await page.goto(`/?langue=${langue}`);
  const nom = dans(langue, secteur);
  await page.getByRole("button", { name: dans(langue, "Découvrir en mode démonstration") }).click();
  await presserVu(page.getByRole("button", { name: nom }));
  // Months of business are written first.
  const pret = page.getByText(dans(langue, "Démonstration : {secteur}").replace("{secteur}", nom));
  await pret.waitFor({ timeout: 60_000 });
  return { page, erreurs };
}

/** `fonction`: words of the profile's job; the owner is the first of the list. */
export async function ouvrirSession(page: Page, fonction?: string, langue: Langue = "fr"): Promise<void> {
  const profils = page.getByRole("main").getByRole("listitem");
  await (fonction ? profils.filter({ hasText: fonction }) : profils).first().click();
  const [debut = ""] = dans(langue, "Démonstration : le code de chaque profil est {code}.").split("{");
  const aide = await page.getByText(debut).innerText();
  await page.keyboard.type(/\d{4}/.exec(aide)?.[0] ?? "");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: dans(langue, "Mon compte") }).waitFor();
}
