import type { Page } from "playwright-core";
import { EQUIPE } from "../../server/exemple";

function membreExemple(id: string) {
  const membre = EQUIPE.find((un) => un.id === id);
  if (!membre) throw new Error(`Nobody of the example is called ${id}.`);
  return membre;
}

export const codeDe = (id: string): string => membreExemple(id).pin;

/** Signs a member of the example in, by the profile and the code, from the lock screen. */
export async function seConnecter(page: Page, id: string): Promise<void> {
  const membre = membreExemple(id);
  await page.getByRole("button", { name: membre.nom }).click();
  await page.getByText("Saisissez votre code personnel").waitFor();
  await page.keyboard.type(membre.pin);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Mon compte" }).waitFor();
}

/** What a barcode reader types when no field has the focus: all at once, whatever the page is doing. */
export const scanner = (page: Page, ...codes: string[]): Promise<void> =>
  page.evaluate((lus) => {
    // A page that is busy with one code hears of the next one late, but by the time at which it was read.
    const { timeStamp } = new Event("keydown");
    for (const code of lus)
      for (const key of [...code, "Enter"]) {
        const touche = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
        Object.defineProperty(touche, "timeStamp", { value: timeStamp });
        document.body.dispatchEvent(touche);
      }
  }, codes);

/** The same with real keys, which go where the focus is: 10 ms apart, however slow the machine. */
export async function lireCode(page: Page, code: string): Promise<void> {
  // As one aims at the next code. The browser takes no key from the future: the last one comes now.
  await page.waitForTimeout(300);
  const clavier = await page.context().newCDPSession(page);
  const debut = Date.now() / 1000 - code.length / 100;
  for (const [rang, key] of [...code, "Enter"].entries()) {
    const timestamp = debut + rang / 100;
    const text = key === "Enter" ? "\r" : key;
    const windowsVirtualKeyCode = key === "Enter" ? 13 : undefined;
    await clavier.send("Input.dispatchKeyEvent", {
      type: "keyDown",
      key,
      text,
      timestamp,
      windowsVirtualKeyCode,
    });
    await clavier.send("Input.dispatchKeyEvent", { type: "keyUp", key, timestamp, windowsVirtualKeyCode });
  }
  await clavier.detach();
}

/** Opens the till of the signed-in person from the screen that shows, its other accounts being empty. */
export async function ouvrirCaisse(page: Page, fond: number): Promise<void> {
  await page.getByRole("button", { name: "Ouvrir la caisse" }).click();
  const fenetre = page.getByRole("dialog");
  await fenetre.getByRole("textbox").first().waitFor();
  const [especes, ...soldes] = await fenetre.getByRole("textbox").all();
  await especes?.fill(String(fond));
  for (const solde of soldes) await solde.fill("0");
  await fenetre.getByRole("button", { name: "Ouvrir la caisse" }).click();
  await page.getByText("Caisse ouverte", { exact: true }).first().waitFor();
  // What is scanned over a window is not for the sale.
  await fenetre.waitFor({ state: "detached" });
}

/** The same from the payment that waits for a till, which opens empty. */
export async function ouvrirCaissePourPayer(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Ouvrir ma caisse" }).click();
  const fenetre = page.getByRole("dialog").last();
  const ouvrir = fenetre.getByRole("button", { name: "Ouvrir la caisse" });
  await ouvrir.waitFor();
  for (const champ of await fenetre.getByRole("textbox").all()) await champ.fill("0");
  await ouvrir.click();
}
