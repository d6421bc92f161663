/*
 * Runs one device through its life against a server started for the test: pairing, clock,
 * management session, local server, revocation. Device modules are imported inside the test
 * because they read the stubbed API address and the key-value storage as they load. The steps
 * share that server and the stored pairing, so each relies on the ones before it. `nouvellePage`
 * marks where a page begins with fresh modules.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { demarrerServeur, type Serveur } from "../../../server/serveur";
import { nouvellePage } from "./pageEssai";

let serveur: Serveur;
beforeAll(async () => {
  serveur = await demarrerServeur();
  // Must come before the first import of `poste`, which fixes `ADRESSE_API` once as it loads.
  vi.stubEnv("VITE_ADRESSE_API", serveur.adresse);
});
afterAll(async () => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  await serveur.arreter();
});

it("a device pairs, manages the catalogue, finds the local server, and is revoked", async () => {
  nouvellePage({});
  const { appairerPoste } = await import("./appairage");
  const { apiGestion, ouvrirSessionGestion } = await import("./apiGestion");
  const { appelPoste } = await import("./appelServeur");
  const { maintenantServeur } = await import("./horloge");
  const { enregistrerPoste, lirePoste } = await import("./poste");
  const etablissementId = serveur.plateforme.etat.etablissements[0]?.id ?? "";

  await expect(appairerPoste("XXXX-XXXX")).rejects.toMatchObject({
    name: "ErreurApi",
    status: expect.any(Number),
  });
  enregistrerPoste(await appairerPoste(serveur.plateforme.creerCode(etablissementId, "Caisse")));
  expect(lirePoste()).toMatchObject({ api: serveur.adresse, etablissement: { id: etablissementId } });

  serveur.definirDecalage(600_000);
  await appelPoste("GET", "/v1/momo/config");
  // The offset is far above the 5 s that `horloge` rounds down to 0, so it has to show; the minute
  // of tolerance absorbs the time requests take.
  expect(Math.abs(maintenantServeur() - Date.now() - 600_000)).toBeLessThan(60_000);

  await expect(ouvrirSessionGestion("utilisateur:awa", "000000")).rejects.toMatchObject({
    name: "ErreurApi",
  });
  await ouvrirSessionGestion("utilisateur:awa", "258025");
  expect(await apiGestion.enregistrerArticle({ nom: "Riz 25 kg", unite: "sac" })).toHaveProperty("id");

  const local = await serveur.demarrerServeurLocal(etablissementId);
  const poste = lirePoste()!;
  enregistrerPoste({
    ...poste,
    etablissement: { ...poste.etablissement, relais: { adresses: [local.adresse] } },
  });
  const { obtenirJetonRelais, trouverRelais } = await import("./relais");
  const relais = await trouverRelais();
  expect(relais).toMatchObject({ adresse: local.adresse, sante: { appaire: true } });
  const acces = await fetch(`${local.adresse}/couchdb/${poste.bases.operations}`, {
    headers: { Authorization: `Bearer ${await obtenirJetonRelais(local.adresse)}` },
  });
  expect(acces.status).toBe(200);

  // A device that works through the local server hears of its revocation there; only the central server is believed.
  serveur.revoquerPoste(poste.poste.id);
  // Resets the modules, so `surPosteRevoque` and `relais` imported below share one new instance of
  // `appelServeur`, and the pairing is read again from storage.
  nouvellePage({ mavek_poste: JSON.stringify(poste) });
  const { surPosteRevoque } = await import("./appelServeur");
  const page = await import("./relais");
  const surRevocation = vi.fn();
  surPosteRevoque(surRevocation);
  serveur.definirPannes({ coupe: true });
  await expect(page.obtenirJetonRelais(local.adresse)).rejects.toThrow("pas reconnu");
  // An absent call can't be polled for: this leaves a wrong one time to happen.
  await new Promise((suite) => setTimeout(suite, 100));
  expect(surRevocation).not.toHaveBeenCalled();
  serveur.definirPannes({ coupe: false });
  await expect(page.obtenirJetonRelais(local.adresse)).rejects.toThrow("pas reconnu");
  // The notice may come after the rejection, hence the polling.
  await expect.poll(() => surRevocation.mock.lastCall).toEqual([expect.any(String), "poste_revoque"]);
});
