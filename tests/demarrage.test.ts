/*
 * Drives a browser through the start of the application and checks what a person sees when
 * scripts, catalogues, local data or the pairing are missing, slow or refused. A test takes a page
 * from `appareil` or, for a paired device, from `appareilAppaire`, then puts routes in place that
 * abort, hold or answer requests before the navigation that must meet them. What a page stores
 * lasts from one step to the next, so the order of the steps inside a test matters. Between tests
 * nothing is shared, since the terrain is opened anew for each.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
// Some tests slow the server down or fill it with thousands of documents, so none may inherit the
// terrain of another.
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
// When the very first opening fails, `terrain` is still undefined, and the optional call keeps
// this hook from adding an error of its own.
afterEach(() => terrain?.fermer());

const langue = (page: Page) => page.locator("html").getAttribute("lang");

test("the language of the address holds for the page, and stays on a device that is not paired", async () => {
  let page = await terrain.appareil();
  // Going through about:blank makes the next `goto` a full load even when the address is the same.
  // The local storage stays, as it belongs to the origin. The function reads the variable `page`,
  // so it follows when another device is put there.
  const ouvrir = async (adresse: string) => {
    await page.goto("about:blank");
    await page.goto(adresse);
    return langue(page);
  };
  expect(await ouvrir("/")).toBe("fr");
  expect(await ouvrir("/?langue=pt")).toBe("pt");
  expect(await ouvrir("/?langue=PT")).toBe("pt");
  // A language that isn't offered changes nothing: the `pt` kept from the step before still holds.
  expect(await ouvrir("/?langue=de")).toBe("pt");
  // The same unknown value, this time in the storage itself, is passed over as well, and the page
  // falls back to French.
  await page.evaluate(() => localStorage.setItem("mavek_langue", "de"));
  expect(await ouvrir("/")).toBe("fr");

  // On a paired device the address counts for that one load: `es` with the parameter, then `fr`
  // again without it.
  page = await terrain.appareilAppaire();
  expect(await ouvrir("/?langue=es")).toBe("es");
  expect(await ouvrir("/")).toBe("fr");
});

test("an application that can't load reloads once, then says so and offers to try again", async () => {
  const page = await terrain.appareil();
  let chargements = 0;
  // The second may begin before the first has ended.
  page.on("request", (demande) => demande.isNavigationRequest() && chargements++);
  // Must be in place before `goto`, or the first load would succeed and there would be nothing to
  // reload.
  await page.route("**/assets/principal-*.js", (route) => route.abort());
  await page.goto("/");
  const bouton = page.getByRole("button", { name: "Réessayer" });
  await bouton.waitFor();
  await expect
    .poll(() => page.locator("#root").innerText())
    .toContain("L’application n’a pas pu se charger. Vérifiez la connexion, puis réessayez.");
  // One navigation from `goto` and one that the page starts by itself. A third would mean that it
  // reloads in a loop.
  expect(chargements).toBe(2);

  await page.unroute("**/assets/principal-*.js");
  await bouton.click();
  await page.getByLabel("Code d'appairage").waitFor();
  expect(await page.evaluate(() => sessionStorage.length)).toBe(0);
});

test("a shop starts in its light theme, with the logo there before the scripts", async () => {
  const page = await terrain.appareil({ theme: "clair" });
  await page.goto("/");
  await page.getByLabel("Code d'appairage").waitFor();
  // A handler that neither continues nor aborts leaves the scripts pending for good, so the logo
  // awaited below can't come from them.
  await page.route("**/assets/*.js", () => {});
  // The default would wait for the load event, which the held scripts keep from coming.
  await page.reload({ waitUntil: "commit" });
  await page.locator("#root").getByText("Mavek", { exact: true }).waitFor();
  await expect.poll(() => page.locator("html").getAttribute("data-theme")).toBe("clair");
});

test("markup that found its way into the page, or into a printed one, runs nothing", async () => {
  const page = await terrain.appareil();
  await page.goto("/");
  await page.evaluate(() => {
    const cadre = document.createElement("iframe");
    document.body.append(cadre);
    // A frame without an address has the origin of its parent, so its script could reach the title
    // if it were allowed to run.
    cadre.contentDocument?.write("<script>parent.document.title = 'pris'</script>");
    // Listening starts before the image goes in, so that its refusal isn't missed. The source is
    // no valid image, which makes `onerror` due.
    const refus = new Promise((finir) => document.addEventListener("securitypolicyviolation", finir));
    document.body.insertAdjacentHTML("beforeend", `<img src="data:," onerror="document.title = 'pris'">`);
    // Without a refusal the handler gets three seconds to do its harm before the title is read.
    // The last `then` drops the event, so that nothing of it has to be carried out of the page.
    return Promise.race([refus, new Promise((finir) => setTimeout(finir, 3_000))]).then(() => {});
  });
  expect(await page.title()).toBe("Mavek");
});

test("a page in another language starts with the texts of its first screen, and brings the others for what it opens", async () => {
  const page = await terrain.appareil();
  const catalogues: string[] = [];
  page.on("request", (requete) => {
    // The group takes what stands between `pt-` and the next dash: `assets/pt-debut-x.js` gives
    // `debut`. Other addresses give an empty list and so no part.
    const [, part] = /assets\/pt-(\w+)-/.exec(requete.url()) ?? [];
    if (part && !catalogues.includes(part)) catalogues.push(part);
  });
  await page.goto("/?langue=pt");
  await page.getByLabel("Código de emparelhamento").waitFor();
  expect(catalogues).toEqual(["debut"]);
  await page.getByRole("button", { name: "Experimentar a demonstração" }).click();
  await page.getByRole("button", { name: "Restauração e bebidas" }).click();
  await expect.poll(() => catalogues).toEqual(["debut", "suite"]);
});

test("a missing catalogue leaves the application in French, with the formats of its language", async () => {
  const page = await terrain.appareil();
  await page.route("**/assets/en-*.js", (route) => route.abort());
  await page.goto("/?langue=en");
  await page.getByLabel("Code d'appairage").waitFor();
  // The attribute follows the language that was asked for, not the catalogue that arrived.
  expect(await langue(page)).toBe("en");
});

test("a paired device fetches the catalogue once, and says what stopped it", async () => {
  const page = await terrain.appareilAppaire();
  await page.route("**/couchdb/**", (route) => route.abort());
  await page.goto("/");
  await page.getByText("Démarrage impossible").waitFor();
  await page
    .getByText(
      "Impossible de télécharger les données de l'établissement. Vérifiez la connexion Internet du poste.",
    )
    .waitFor();

  await page.unroute("**/couchdb/**");
  // The message awaited below shows just while the download runs; slow answers keep it up long
  // enough to be seen.
  terrain.serveur.definirPannes({ lenteur: 150 });
  await page.getByRole("button", { name: "Réessayer" }).click();
  await page.getByText("Téléchargement du menu et de l'équipe…").waitFor();
  terrain.serveur.definirPannes({ lenteur: 0 });
  await page.getByText("Awa Mbarga").waitFor();

  // Cut again after a complete download: the names must now come from what the device has kept.
  await page.route("**/couchdb/**", (route) => route.abort());
  await page.reload();
  await page.getByText("Awa Mbarga").waitFor();
});

test("a new device shows how far its first download is, goes on after a cut, and says until when the past is missing", async () => {
  const ilYA = (jours: number) => new Date(Date.now() - jours * 86_400_000).toISOString();
  // 3,000 orders, each with its closing, make 6,000 documents. The remainder spreads them over 25
  // days: order 26 is dated one day ago, order 24 is the oldest kind, at 24 days.
  terrain.operations().recevoir(
    Array.from({ length: 3_000 }, (_, n) => {
      const [commandeId, creeLe] = [`commande:${n}`, ilYA(n % 25)];
      return [
        { _id: commandeId, type: "commande", tableId: "table:t1", creeLe, _rev: "1-abc" },
        { _id: `cloture:${commandeId}`, type: "cloture", commandeId, creeLe, _rev: "1-abc" },
      ];
    }).flat(),
  );
  const page = await terrain.appareilAppaire();
  const barre = page.getByRole("progressbar", { name: "Téléchargement des opérations en cours…" });
  await page.route("**/*_operations/**", (route) => route.abort());
  await page.goto("/");
  await barre.waitFor();
  // The names of the team are here already, but no screen.
  expect(await page.getByText("Awa Mbarga").count()).toBe(0);
  await page.getByText("Démarrage impossible").waitFor({ timeout: 60_000 });

  await page.unroute("**/*_operations/**");
  // What is open comes, and the rest of the past doesn't.
  let passe = false;
  // Requests whose body holds `"$nin"` are aborted until `passe` turns true. The handler reads the
  // variable at each request, so setting it later is enough to let the history through.
  await page.route("**/*_operations/_changes*", async (route) => {
    const corps = route.request().postData() ?? "";
    if (passe || !corps.includes('"$nin"')) await route.continue();
    else await route.abort();
  });
  await page.getByRole("button", { name: "Réessayer" }).click();
  await seConnecter(page, "awa");
  await page.getByText("Synchronisation…").first().waitFor();
  await page.goto("/#/stock");
  await page.getByText("L’historique arrive encore").waitFor();
  passe = true;
  await page.getByText("Synchronisé", { exact: true }).first().waitFor({ timeout: 60_000 });
  await page.getByText("L’historique arrive encore").waitFor({ state: "detached" });
});

// `efface` tells whether the refusal also wipes the data that the device holds.
test.each([
  { code: "poste_revoque", efface: true },
  { code: "poste_inconnu", efface: false },
])("a device refused with $code goes back to pairing", async ({ code, efface }) => {
  const page = await terrain.appareilAppaire();
  await page.goto("/");
  await page.getByText("Awa Mbarga").waitFor();
  // The refusal comes after a first successful start, so that there are databases to erase or to
  // keep.
  await page.route("**/v1/postes/jeton", (route) =>
    route.fulfill({ status: 401, json: { erreur: code, message: "Ce poste n’a plus accès." } }),
  );
  await page.reload();
  await page.getByText("Ce poste n’a plus accès.").waitFor();
  await expect
    .poll(() => page.getByText("Les données de l'établissement ont été effacées").count())
    .toBe(efface ? 1 : 0);
  const bases = () =>
    page.evaluate(async () => {
      // `mavek_commun` is left out of the count because it may outlive the erasure. Two others
      // remain when the data is kept.
      const noms = (await indexedDB.databases()).map(({ name }) => name);
      return noms.filter((nom) => nom !== "mavek_commun").length;
    });
  await expect.poll(bases).toBe(efface ? 0 : 2);
  // The route still refuses, yet the message has been shown once and the pairing form comes back
  // without it.
  await page.reload();
  await page.getByLabel("Code d'appairage").waitFor();
  expect(await page.getByText("Ce poste n’a plus accès.").count()).toBe(0);
});

test("the other window of a device that lost its pairing follows, rather than sell into databases that are gone", async () => {
  const page = await terrain.appareilAppaire();
  await page.goto("/");
  await page.getByText("Awa Mbarga").waitFor();
  // A page of the same context shares storage and databases with the first.
  const autre = await page.context().newPage();
  // The route belongs to `autre` alone: the first window gets no such answer from it and has to
  // learn of the loss through what the two share.
  await autre.route("**/v1/postes/jeton", (route) =>
    route.fulfill({ status: 401, json: { erreur: "poste_revoque", message: "Ce poste n’a plus accès." } }),
  );
  await autre.goto("/");
  await autre.getByText("Ce poste n’a plus accès.").waitFor();
  await page.getByLabel("Code d'appairage").waitFor();
});

test("access links and addresses win over the pairing, also when they arrive later", async () => {
  const page = await terrain.appareilAppaire();
  const lien = page.getByText("Accès du personnel").first();
  await page.goto("/");
  await page.getByText("Awa Mbarga").waitFor();
  // Changing the hash loads nothing, so this is a link that reaches an application already
  // running.
  await page.evaluate(() => {
    location.hash = `#/acces/${"a1_-".repeat(8)}`;
  });
  await lien.waitFor();
  await page.getByRole("button", { name: "Revenir à la connexion" }).click();
  await page.getByText("Awa Mbarga").waitFor();
  // A query or a closing slash does no harm to an address, but a capital letter or a double hyphen
  // makes it no access address, and the paired device opens as usual.
  for (const [adresse, attendu] of [
    ["/bar-central?code=123456", true],
    ["/bar-central/", true],
    ["/Bar-Central", false],
    ["/a--b", false],
  ] as const) {
    await page.goto(adresse);
    await (attendu ? lien : page.getByText("Awa Mbarga")).waitFor();
  }
});
