/*
 * Runs several browser devices against one server, and a local server beside it, to check that
 * their copies converge whatever happens to the network. The first test follows a few sales
 * through known cuts and counts what each device shows. The second sells without pause while pages
 * die and connections drop, then compares each device with the server. The fleet is opened for
 * each test, and faults are lifted before the final comparisons.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Appareil } from "./outils/appareil.page";
import { type Flotte, ouvrirFlotte, type Poste } from "./outils/flotte";

/**
 * Lives in the page, not in the test process: it can be used only inside functions handed to
 * evaluate.
 */
declare const appareil: Appareil;

let flotte: Flotte;
beforeEach(async () => {
  flotte = await ouvrirFlotte();
});
afterEach(() => flotte?.fermer());

/**
 * Catching up after a cut takes time, so polls may last 90 seconds, with a look every 200 ms.
 */
const patiemment = { timeout: 90_000, interval: 200 };

test("devices that sold offline show everything once when they come back, also through the local server", async () => {
  const { serveur, etablissement } = flotte;
  const [caisse, tablette] = await Promise.all([flotte.ajouter("Caisse"), flotte.ajouter("Tablette")]);
  const local = await serveur.demarrerServeurLocal(etablissement.id);
  // Added once the local server runs, so it connects through it, unlike the two devices before.
  const bar = await flotte.ajouter("Bar");
  await expect.poll(bar.sync, patiemment).toBe("relais");

  await Promise.all([caisse.couperReseau(), tablette.couperReseau()]);
  await Promise.all([caisse.vendre("caisse"), tablette.vendre("tablette"), bar.vendre("bar")]);
  // Both waiters close the same bill.
  await Promise.all(
    [caisse, tablette].map(({ page }) =>
      page.evaluate(() =>
        appareil.ecrire({ _id: "cloture:commande:commune", type: "cloture", commandeId: "commande:commune" }),
      ),
    ),
  );
  await tablette.page.evaluate(() => appareil.joindre("document_employe:1", "Contrat de travail signé"));
  // Offline, a device knows its own sale and nothing of the others'.
  await expect.poll(() => caisse.liste("commandes")).toEqual(["commande:caisse"]);

  await Promise.all([caisse.rendreReseau(), tablette.rendreReseau()]);
  const postes = [caisse, tablette, bar];
  for (const poste of postes) {
    await expect
      .poll(async () => (await poste.liste("commandes")).sort(), patiemment)
      .toEqual(["commande:bar", "commande:caisse", "commande:tablette"]);
    await expect.poll(async () => (await poste.liste("tickets")).length, patiemment).toBe(3);
    // Three sales close one bill each, and the shared bill adds a fourth: both waiters wrote the
    // same id, which must not count twice.
    await expect.poll(async () => (await poste.liste("clotures")).length, patiemment).toBe(4);
    expect(await poste.liste("lignes")).toHaveLength(9);
    expect(await poste.liste("paiements")).toHaveLength(3);
    // Reading fails until the attachment has arrived; the empty text lets the poll try again.
    const lire = () => poste.page.evaluate(() => appareil.lireFichier("document_employe:1").catch(() => ""));
    await expect.poll(lire, patiemment).toBe("Contrat de travail signé");
  }
  await expect.poll(caisse.contenu, patiemment).toEqual(await tablette.contenu());

  // Without Internet the room goes on through the local server.
  serveur.definirPannes({ coupe: true });
  // The server is cut off and the local one loses its link to it, so the sale can only land
  // locally first, then go up once both are restored.
  local.definirLiaison(false);
  await bar.vendre("sans-internet");
  await expect.poll(() => local.operations.ids(), patiemment).toContain("ticket:commande:sans-internet");
  serveur.definirPannes({ coupe: false });
  local.definirLiaison(true);
  await expect
    .poll(() => serveur.plateforme.operations(etablissement.id).ids(), patiemment)
    .toContain("ticket:commande:sans-internet");
  await expect.poll(() => caisse.liste("tickets"), patiemment).toContain("ticket:commande:sans-internet");
  await Promise.all(postes.map(({ contexte }) => contexte.close()));
  await local.arreter();
});

test("nothing is lost nor doubled by dropped connections, dead pages and a slow server", async () => {
  const { serveur, etablissement } = flotte;
  const operations = serveur.plateforme.operations(etablissement.id);
  const postes = await Promise.all(["A", "B", "C", "D"].map((nom) => flotte.ajouter(nom)));
  const attendre = (ms: number) => new Promise((suite) => setTimeout(suite, ms));
  // 4 devices, 4 rounds and 40 sales make 640 sales asked for.
  const SALVES = 4;
  const VENTES = 40;

  // The devices that start again from now on go through it, the others straight to the server.
  const local = await serveur.demarrerServeurLocal(etablissement.id);
  for (const lieu of [serveur, local]) lieu.definirPannes({ lenteur: 40, tauxCoupure: 0.15 });
  await Promise.all(
    postes.map(async (poste, rang) => {
      for (let salve = 0; salve < SALVES; salve++) {
        // Not awaited yet, so that the cut falls in the middle of the sales. Device and round in
        // the label keep the batches apart.
        const ventes = poste.vendreEnContinu(`${poste.nom}${salve}`, VENTES);
        // From 400 to 850 ms depending on the device, so they don't all fail at the same instant.
        await attendre(400 + 150 * rang);
        // Each device alternates, and neighbours are out of step: the first loses its network in
        // round 0 and its page in round 1, the second the other way round.
        if ((salve + rang) % 2) await poste.tuer();
        else {
          await poste.couperReseau();
          await attendre(500);
          await poste.rendreReseau();
        }
        await ventes;
      }
    }),
  );
  // One last full cut makes the devices reconnect before the faults are lifted.
  for (const lieu of [serveur, local]) lieu.definirPannes({ coupe: true });
  await attendre(1000);
  for (const lieu of [serveur, local]) lieu.definirPannes({ coupe: false, lenteur: 0, tauxCoupure: 0 });

  const ecrits = postes.flatMap((poste) => poste.ecrits);
  // A floor, so that the comparison can't pass on a run where hardly anything was written.
  expect(ecrits.length).toBeGreaterThan(2000);
  /** What one side holds and the other doesn't, or holds otherwise. */
  const ecarts = async (poste: Poste) => {
    const cles = (contenu: (string | undefined)[][]) => new Set(contenu.map((ligne) => ligne.join(" ")));
    // Id and revision form one key: a document held in two revisions counts as two gaps, one
    // missing on one side counts as one.
    const ici = cles(await poste.contenu());
    const la = cles(operations.ids().map((id) => [id, operations.lire(id)?._rev]));
    return [...ici, ...la].filter((cle) => !ici.has(cle) || !la.has(cle)).length;
  };
  for (const poste of postes) await expect.poll(() => ecarts(poste), patiemment).toBe(0);
  // A second look once all have caught up: the last devices to settle must not have upset the
  // first.
  for (const poste of postes) expect(await ecarts(poste)).toBe(0);
  const presents = new Set(operations.ids());
  // Both sides could agree and still lack a document, so the ids noted at writing are checked
  // apart.
  expect(ecrits.filter((id) => !presents.has(id))).toEqual([]);

  const types = { lignes: "ligne:", paiements: "paiement:", tickets: "ticket:" } as const;
  // The page's lists are sorted but the server's ids are taken as they come, so ids() has to give
  // them in that same order. A doubled line would show here.
  for (const poste of postes)
    for (const [liste, prefixe] of Object.entries(types) as [keyof typeof types, string][])
      await expect
        .poll(async () => (await poste.liste(liste)).sort())
        .toEqual(operations.ids().filter((id) => id.startsWith(prefixe)));
  await local.arreter();
}, 300_000);
