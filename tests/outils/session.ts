import type { Page } from "playwright-core";
import { EQUIPE } from "../../server/exemple";

/** Signs a member of the example in, by the profile and the code, from the lock screen. */
export async function seConnecter(page: Page, id: string): Promise<void> {
  const membre = EQUIPE.find((un) => un.id === id);
  if (!membre) throw new Error(`Nobody of the example is called ${id}.`);
  await page.getByRole("button", { name: membre.nom }).click();
  await page.getByText("Saisissez votre code personnel").waitFor();
  await page.keyboard.type(membre.pin);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Mon compte" }).waitFor();
}
