import { gzipSync } from "node:zlib";
import type { MesureNavigateur } from "./mesure";

/** What a paired device loads before it shows who can sign in. The frame around the screens comes after it. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await contexte.newPage();
  const tailles: Promise<number>[] = [];
  page.on("response", (reponse) => {
    if (reponse.request().resourceType() === "script")
      tailles.push(reponse.body().then((corps) => gzipSync(new Uint8Array(corps)).length));
  });
  await page.goto(adresse);
  // Someone of the team, to be chosen before typing the PIN.
  await page.getByText("Blaise").first().waitFor();
  // What comes later would be read from a page that is gone.
  page.removeAllListeners("response");
  const total = (await Promise.all(tailles)).reduce((somme, taille) => somme + taille, 0);
  await page.close();
  return [{ quoi: "Script of the first screen, compressed", valeur: total / 1000, unite: "kB", auPlus: 250 }];
};
export default mesurer;
