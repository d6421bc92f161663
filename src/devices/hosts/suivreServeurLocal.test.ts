/*
 * Plays a Windows PC whose local server is governed from the online space: a test sets `consigne`
 * on the device's record, runs `suivreConsigne`, then checks the report sent back, the state of
 * the host or what the person sees. Server and host are new for each test. `ouvrirPc` registers
 * the device, puts its configuration in the storage of a new page and runs the host's script
 * before it imports the code under test. Failures are set by command in `hote.echecs`, and
 * `hote.accord` is the answer of the person whom Windows asks.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { nouvellePage } from "@/core/device/pageEssai";
import { demarrerHote, type Hote } from "../../../server/hote/hote";
import { demarrerServeur, type Serveur } from "../../../server/serveur";

let serveur: Serveur;
let hote: Hote;
beforeEach(async () => {
  serveur = await demarrerServeur();
  serveur.publier("serveurLocal", "serveur.zip");
  hote = await demarrerHote({ centrale: serveur.plateforme });
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await Promise.all([hote.arreter(), serveur.arreter()]);
});

/** The application on a Windows PC that the online space asks something of. */
async function ouvrirPc({ consigne }: { consigne?: "actif" | "arret" } = {}) {
  const { plateforme } = serveur;
  const id = plateforme.etat.etablissements[0]?.id ?? "";
  const configuration = { ...plateforme.creerPoste(id, "Bureau", serveur.adresse), api: serveur.adresse };
  const stockage = nouvellePage({ mavek_poste: JSON.stringify(configuration) });
  new Function(hote.script)();
  // `creerPoste` has just added this device, so it is the last one; the tests read and change the
  // record that the platform itself holds.
  const poste = plateforme.etat.postes.at(-1)!;
  poste.consigne = consigne;
  // Imported together once the page is ready, so that the stores read below are those that the
  // followed code writes to.
  const [suivi, { alerteServeurLocal }, { notificationsEnCours }] = await Promise.all([
    import("./suivreServeurLocal"),
    import("./avisServeurLocal"),
    import("@/core/device/notifications"),
  ]);
  return {
    ...suivi,
    poste,
    stockage,
    avis: () => alerteServeurLocal.getState(),
    notices: () => notificationsEnCours.getState().liste.map(({ titre }) => titre),
  };
}

it("installs, starts, opens the firewall and pairs when the online space asks for it, and stops when it no longer does", async () => {
  const pc = await ouvrirPc({ consigne: "actif" });
  await pc.suivreConsigne();
  const adresse = hote.serveurLocal.local()?.adresse;
  expect(pc.poste.rapport).toEqual({ etat: "actif", detail: adresse });
  expect(pc.notices()).toEqual([
    "Ce PC devient le serveur local",
    "Ce PC est le serveur local de l’établissement",
  ]);
  expect(pc.avis()).toBeUndefined();
  expect(pc.stockage.get("mavek_serveur_local")).toBe("1");
  expect(pc.serveurLocalConfie()).toBe(true);

  pc.poste.consigne = "arret";
  await pc.suivreConsigne();
  expect(hote.serveurLocal.actif).toBe(false);
  expect(pc.poste.rapport).toEqual({ etat: "arrete" });
  expect(pc.notices().at(-1)).toBe("Serveur local arrêté");
  expect(pc.stockage.has("mavek_serveur_local")).toBe(false);

  // Started again by hand while the request to stop still stands.
  await hote.serveurLocal.commandes.serveur_local_activer?.({}, () => {});
  // An order to stop counts once: it was obeyed above, so the server started since is left alone
  // and reported as active.
  await pc.suivreConsigne();
  expect(hote.serveurLocal.actif).toBe(true);
  expect(pc.poste.rapport?.etat).toBe("actif");
});

it("says why an activation failed, waits 10 minutes, and tries at once when asked", async () => {
  // Only the date is faked; real timers still drive the requests and `expect.poll`.
  vi.useFakeTimers({ toFake: ["Date"] });
  const pc = await ouvrirPc({ consigne: "actif" });
  hote.echecs.serveur_local_activer = { code: "port-occupe" };
  await pc.suivreConsigne();
  const detail =
    "Le port 7000 de ce PC est déjà utilisé par un autre programme. Fermez-le ou redémarrez le PC, puis réessayez.";
  expect(pc.poste.rapport).toEqual({ etat: "erreur", detail });
  expect(pc.avis()).toMatchObject({ titre: "Serveur local non installé", detail });

  hote.echecs.serveur_local_activer = undefined;
  // One second short of the 10 minutes: the cause is gone, yet nothing is tried until the notice's
  // own action asks for it.
  vi.setSystemTime(Date.now() + 599_000);
  await pc.suivreConsigne();
  expect(hote.serveurLocal.actif).toBe(false);
  pc.avis()?.action?.();
  await expect.poll(() => pc.poste.rapport?.etat).toBe("actif");
  await expect.poll(pc.avis).toBeUndefined();
});

it.each([
  { dejaActif: false, apres: "a server that it started" },
  { dejaActif: true, apres: "nothing when the server ran before" },
])("a pairing that fails stops $apres", async ({ dejaActif }) => {
  Object.assign(hote.serveurLocal, { installe: dejaActif, actif: dejaActif });
  // The package that is there serves when no newer one can be had.
  if (dejaActif) hote.echecs.serveur_local_installer = { code: "hors-ligne" };
  hote.echecs.serveur_local_appairer = { code: "refuse", detail: "Code périmé." };
  const pc = await ouvrirPc({ consigne: "actif" });
  await pc.suivreConsigne();
  expect(pc.poste.rapport).toEqual({ etat: "erreur", detail: "Le serveur local refuse : Code périmé." });
  expect(hote.serveurLocal.actif).toBe(dejaActif);
});

it("asks once for the firewall, says what is missing, and gives the role up when stopped here", async () => {
  hote.accord = false;
  const pc = await ouvrirPc({ consigne: "actif" });
  await pc.suivreConsigne();
  // The second round must not bring the question back, though the agreement is still missing.
  await pc.suivreConsigne();
  expect(hote.questions).toBe(1);
  expect(pc.poste.rapport).toEqual({ etat: "pare-feu" });
  expect(pc.avis()?.titre).toBe("Serveur local : accord de Windows nécessaire");
  hote.accord = true;
  pc.avis()?.action?.();
  await expect.poll(() => pc.poste.rapport?.etat).toBe("actif");

  // With the connection cut the call fails, but the wish to give up stays in storage, which the
  // new page takes over; the next round delivers it and removes the key.
  serveur.definirPannes({ coupe: true });
  await expect(pc.renoncerServeurLocal()).rejects.toThrow();
  serveur.definirPannes({ coupe: false });
  // The PC was switched off before Internet came back.
  const cles = nouvellePage(Object.fromEntries(pc.stockage));
  await (await import("./suivreServeurLocal")).suivreConsigne();
  expect(pc.poste.consigne).toBeUndefined();
  expect(cles.has("mavek_consigne_serveur_local")).toBe(false);
});

it("hands this establishment a local server that served another one", async () => {
  const { plateforme } = serveur;
  const autre = plateforme.creerEtablissement({});
  const { serveur_local_activer, serveur_local_appairer } = hote.serveurLocal.commandes;
  hote.serveurLocal.installe = true;
  // Called on the host directly, as no page is open yet: the server runs and belongs to the other
  // establishment before this PC looks at it.
  await serveur_local_activer?.({}, () => {});
  await serveur_local_appairer?.({ code: plateforme.creerCode(autre.id) }, () => {});
  const pc = await ouvrirPc();
  await pc.suivreConsigne();
  // Without an order the server is not taken over; the order below is what pairs it with this
  // establishment.
  expect(pc.poste.rapport).toEqual({ etat: "en-cours" });
  pc.poste.consigne = "actif";
  await pc.suivreConsigne();
  expect(pc.poste.rapport?.etat).toBe("actif");
  expect(plateforme.etat.etablissements[0]?.relais).toContain(hote.serveurLocal.local()?.adresse);
});

it("an activation by hand keeps the online space's own from starting beside it", async () => {
  const pc = await ouvrirPc({ consigne: "actif" });
  // Replaced when the activation begins, which then stays open until the test calls it.
  let finir = () => {};
  const surPlace = pc.activationExclusive(() => new Promise<void>((fini) => (finir = fini)));
  await pc.suivreConsigne();
  expect(pc.poste.rapport).toBeUndefined();
  finir();
  // The activation by hand must have ended before the next round, or that one would be skipped as
  // well.
  await surPlace;
  await pc.suivreConsigne();
  expect(pc.poste.rapport?.etat).toBe("actif");
});

it("does nothing on a PC that is not paired, nor in a browser, and follows what the host runs at start", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "setInterval"] });
  const pc = await ouvrirPc();
  pc.stockage.set("mavek_serveur_local", "1");
  await pc.suivreServeurLocal();
  expect(pc.stockage.has("mavek_serveur_local")).toBe(false);
  expect(hote.serveurLocal.libelles).toMatchObject({ quitter: "Quitter" });
  vi.useRealTimers();

  // Without `hoteMavek` the page is like one in a browser: the round sends no report.
  vi.stubGlobal("hoteMavek", undefined);
  await pc.suivreConsigne();
  expect(pc.poste.rapport).toBeUndefined();
});
