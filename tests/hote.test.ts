/*
 * Runs a page with a native host's script injected and checks what is handed to the host and what
 * stays in the page. Links are clicked one at a time, then window.open is tried, and the addresses
 * collected by the host are compared with what was expected.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import { demarrerHote } from "../server/hote/hote";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
let hote: Awaited<ReturnType<typeof demarrerHote>>;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  hote = await demarrerHote({ centrale: terrain.serveur.plateforme });
});
afterAll(async () => {
  await terrain?.fermer();
  await hote?.arreter();
});

test("inside a native host, what leaves the application opens outside it and the screen stays on", async () => {
  const page = await terrain.appareil();
  // Must come before the navigation, since an init script takes effect on the next page load.
  await page.addInitScript(hote.script);
  await page.goto("/");
  await page.getByLabel("Code d'appairage").waitFor();
  await expect.poll(() => hote.ecranAllume).toBe(true);

  const ici = terrain.serveur.adresse;
  // The second value says whether the link must leave. The same address of the application stays
  // inside, but leaves once it targets a new window; downloads and blobs stay.
  const liens: [attributs: Record<string, string>, dehors: boolean][] = [
    [{ href: "https://ailleurs.example/menu" }, true],
    [{ href: "tel:+237699000000" }, true],
    [{ href: "WhatsApp://send?text=Bonjour" }, true],
    [{ href: `${ici}/menu`, target: "_blank" }, true],
    [{ href: `${ici}/menu` }, false],
    [{ href: "#/salle" }, false],
    [{ href: "https://ailleurs.example/ticket.pdf", download: "" }, false],
    [{ href: "blob:x", target: "_blank" }, false],
  ];
  for (const [attributs, dehors] of liens) {
    hote.liens.length = 0;
    const retenu = await page.evaluate((proprietes) => {
      const lien = document.createElement("a");
      for (const [nom, valeur] of Object.entries(proprietes)) lien.setAttribute(nom, valeur);
      const texte = lien.appendChild(document.createElement("span"));
      document.body.append(lien);
      let empeche = false;
      // Reads whether the click was already cancelled by the time it reaches the link, then
      // cancels it anyway so the test page never navigates. The click starts on the inner span, so
      // the script has to find the link around it.
      lien.addEventListener("click", (evenement) => {
        empeche = evenement.defaultPrevented;
        evenement.preventDefault();
      });
      texte.click();
      return empeche;
    }, attributs);
    expect(retenu, attributs.href).toBe(dehors);
    if (dehors) await expect.poll(() => hote.liens).toHaveLength(1);
  }

  hote.liens.length = 0;
  const fenetres = await page.evaluate(() =>
    ["mailto:a@b.example", "about:blank"].map((adresse) => window.open(adresse) !== null),
  );
  expect(fenetres).toEqual([false, true]);
  await expect.poll(() => hote.liens).toEqual(["mailto:a@b.example"]);
});
