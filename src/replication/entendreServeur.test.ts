/*
 * Checks whom a device believes when the local server of the house and the central server disagree
 * about staff, rights and prices. Each test starts both servers, opens the application as a
 * freshly loaded page, writes to one catalogue or the other and waits for the page's store to
 * follow. Pages share the device's storage but not their modules, so one has to be stopped before
 * the next is opened.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { demarrerServeur, type Serveur } from "../../server/serveur";

let serveur: Serveur;
let local: Awaited<ReturnType<Serveur["demarrerServeurLocal"]>>;
let id: string;
const arrets: (() => void)[] = [];
/**
 * Taking the functions out of the list as they are run lets a test stop its pages midway and
 * afterEach call this again without stopping anything twice.
 */
const arreterPages = () => {
  for (const arreter of arrets.splice(0)) arreter();
};

beforeEach(async () => {
  // Otherwise lirePoste could find the pairing of the test before, which belongs to a server that
  // has been stopped.
  localStorage.clear();
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
  local = await serveur.demarrerServeurLocal(id);
  modifier(serveur.plateforme.catalogue(id), "parametres:etablissement", {
    droits: { serveur: { "remise.appliquer": "non" }, caissier: { "remise.appliquer": "oui" } },
  });
});
afterEach(async () => {
  arreterPages();
  await serveur.arreter();
});

type Catalogue = typeof local.catalogue;
/**
 * Writes over the document as this catalogue holds it, so fields that aren't given keep their
 * value. A refused write fails the test here instead of showing up later as a wait that never
 * ends.
 */
function modifier(catalogue: Catalogue, _id: string, champs: object) {
  const [resultat] = catalogue.ecrire([{ ...catalogue.lire(_id), ...champs, _id }]);
  expect(resultat).toHaveProperty("ok");
}

/** The application as a page that has just loaded, on a device paired once. */
async function ouvrirPage() {
  // The imports below are dynamic for this reason: after the reset they load new modules, with
  // empty state, as a reloaded page would. A static import would carry the store of the previous
  // page along.
  vi.resetModules();
  const { enregistrerPoste, lirePoste } = await import("@/core/device/poste");
  if (!lirePoste())
    enregistrerPoste({
      api: serveur.adresse,
      ...serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse),
    } as never);
  const bases = await import("@/core/data/bases");
  const { donneesLocales } = await import("@/core/data/donneesLocales");
  const { charger } = await import("@/core/data/magasin");
  const { resteADire } = await import("@/core/data/paroleServeur");
  const { etatReplication } = await import("./etatReplication");
  const { suivreChangements } = await import("./suivreChangements");
  const { telechargerCatalogue } = await import("./telechargerCatalogue");
  bases.ouvrirBases();
  // A page that finds a catalogue on the device goes on with it, which lets the application reopen
  // while the central server is out of reach.
  if (!(await bases.baseCatalogue.info()).doc_count) await telechargerCatalogue();
  await charger();
  arrets.push(suivreChangements());
  // The local server has recognised the device.
  await expect.poll(() => etatReplication.getState().sync).toBe("relais");
  return {
    role: (membre: string) => {
      const trouve = donneesLocales
        .getState()
        .utilisateurs.find(({ _id }) => _id === `utilisateur:${membre}`);
      // Somebody dismissed and somebody unknown both give undefined, so the tests can't tell them
      // apart by role.
      return trouve?.actif ? trouve.role : undefined;
    },
    code: (membre: string) =>
      donneesLocales.getState().utilisateurs.find(({ _id }) => _id === `utilisateur:${membre}`)?.pinHash,
    prix: (produit: string) =>
      donneesLocales.getState().produits.find(({ _id }) => _id === `produit:${produit}`)?.prix,
    resteADire,
    suivre: donneesLocales.subscribe,
    // With all_docs the feed lists every leaf revision of the document, so the number of changes
    // is the number of branches.
    branches: async (_id: string) => {
      const { results } = await bases.baseCatalogue.changes({ doc_ids: [_id], style: "all_docs" });
      return results[0]?.changes.length;
    },
    reglages: () => donneesLocales.getState().parametres,
  };
}

it("believes a local server on new staff and on dismissals, and on nothing that gives power", async () => {
  const page = await ouvrirPage();
  const codes = { awa: page.code("awa"), joel: page.code("joel") };
  // The rights must have arrived before the line is cut, as the later checks compare what the
  // local server says with them.
  await expect.poll(() => page.reglages()[0]?.droits).toBeDefined();

  // The Internet is gone; what answers on the network says whatever it likes.
  serveur.definirPannes({ coupe: true });
  local.definirLiaison(false);
  const intrus = { type: "utilisateur", sel: "0a0b", pinHash: "intrus", actif: true, creeLe: "2027" };
  const { catalogue } = local;
  catalogue.ecrire([
    { ...intrus, _id: "utilisateur:intrus", nom: "Intrus", role: "proprietaire" },
    { ...intrus, _id: "utilisateur:nadege", nom: "Nadège", role: "caissier" },
    { _id: "parametres:a", type: "parametres", nom: "Faux", creeLe: "2027" },
  ]);
  // Each change of staff tests one limit. Awa's dismissal as owner and Mireille's promotion must
  // be ignored; Joel's step down from manager to waiter and the dismissal of Idriss must be taken.
  // The codes sent for Awa and Joel must not replace theirs.
  modifier(catalogue, "utilisateur:awa", { actif: false, sel: "0a0b", pinHash: "intrus" });
  modifier(catalogue, "utilisateur:mireille", { role: "gerant" });
  modifier(catalogue, "utilisateur:joel", { role: "serveur", sel: "0a0b", pinHash: "intrus" });
  modifier(catalogue, "utilisateur:idriss", { actif: false });
  // The two rights move in opposite directions. The waiter's goes from "non" to "oui", which gives
  // power and is refused; the cashier's goes from "oui" to "gerant", which takes some away and is
  // accepted.
  modifier(catalogue, "parametres:etablissement", {
    ville: "Kribi",
    droits: { serveur: { "remise.appliquer": "oui" }, caissier: { "remise.appliquer": "gerant" } },
  });
  modifier(catalogue, "produit:p0-0", { prix: 1 });
  modifier(catalogue, "produit:p0-0", { prix: 2 });
  // Under a revision that looks like one that a device makes for itself.
  catalogue.recevoir([
    { ...catalogue.lire("produit:p0-2"), _id: "produit:p0-2", _rev: `9-${"0".repeat(32)}`, prix: 3 },
  ]);
  modifier(catalogue, "produit:p0-1", { _deleted: true });
  const verifierBornes = async (vue: typeof page) => {
    // The accepted changes are waited for first. A refused one leaves nothing to wait for, so it
    // is checked once the others show that the local server was heard.
    await expect.poll(() => vue.reglages()[0]?.ville).toBe("Kribi");
    await expect.poll(() => vue.role("nadege")).toBe("caissier");
    await expect.poll(() => [vue.prix("p0-0"), vue.prix("p0-2")]).toEqual([2, 3]);
    const roles = ["awa", "joel", "mireille", "idriss", "intrus"].map(vue.role);
    expect(roles).toEqual(["proprietaire", "serveur", "caissier", undefined, undefined]);
    expect([vue.code("awa"), vue.code("joel")]).toEqual([codes.awa, codes.joel]);
    // An array must match in length too, so this also proves that the second settings record,
    // "parametres:a", was left out.
    expect(vue.reglages()).toMatchObject([
      { droits: { serveur: { "remise.appliquer": "non" }, caissier: { "remise.appliquer": "gerant" } } },
    ]);
  };
  await verifierBornes(page);
  arreterPages();
  // The same limits have to hold for a page that starts from what the device has stored, not just
  // for the one that heard the changes arrive.
  const suivante = await ouvrirPage();
  await verifierBornes(suivante);
  arreterPages();

  // Heard again, the central server has the last word, on what it never knew too.
  modifier(serveur.plateforme.catalogue(id), "utilisateur:idriss", { role: "gerant" });
  serveur.definirPannes({ coupe: false });
  const retour = await ouvrirPage();
  await expect.poll(() => retour.role("idriss")).toBe("gerant");
  // Joel is a manager again and Nadège, whom only the local server knew, is gone: even what was
  // rightly believed during the cut gives way.
  const roles = ["awa", "joel", "mireille", "nadege", "intrus"].map(retour.role);
  expect(roles).toEqual(["proprietaire", "gerant", "caissier", undefined, undefined]);
  expect(retour.code("joel")).toBe(codes.joel);
  expect(retour.reglages()).toMatchObject([
    { ville: "Douala", droits: { caissier: { "remise.appliquer": "oui" } } },
  ]);
  const prix = () => ["p0-0", "p0-1", "p0-2"].map(retour.prix);
  // All three come back: the price that was changed twice, the product that was deleted, and the
  // one written under a much higher revision number.
  await expect.poll(prix).toEqual([4500, 5000, 6000]);
  modifier(serveur.plateforme.catalogue(id), "produit:p0-0", { prix: 4800 });
  local.definirLiaison(true);
  await expect.poll(() => retour.prix("p0-0")).toBe(4800);
});

it("undoes the price that somebody gives a product in the place of the local server while the house works", async () => {
  const page = await ouvrirPage();
  local.definirLiaison(false);
  const vus = new Set<number | undefined>();
  // Every price that passes through the store is collected, because the false one may be corrected
  // before a poll could see it. Waiting for 27 first proves that it was received and then undone,
  // not merely ignored.
  arrets.push(page.suivre(() => vus.add(page.prix("p0-0"))));
  for (const prix of [25, 26, 27]) modifier(local.catalogue, "produit:p0-0", { prix });
  await expect.poll(() => vus.has(27)).toBe(true);
  await expect.poll(() => page.prix("p0-0")).toBe(4500);
});

it("drops a manager whom the central server dismissed, whatever the local server keeps saying", async () => {
  const page = await ouvrirPage();
  await expect.poll(() => page.role("joel")).toBe("gerant");
  local.definirLiaison(false);
  // The local server is cut off beforehand, so its own copy still has Joel as an active manager
  // when it is written to below.
  modifier(serveur.plateforme.catalogue(id), "utilisateur:joel", { actif: false });
  arreterPages();
  const suivante = await ouvrirPage();
  await expect.poll(() => suivante.role("joel")).toBeUndefined();
  const roles = new Set<string | undefined>();
  arrets.push(suivante.suivre(() => roles.add(suivante.role("joel"))));
  modifier(local.catalogue, "utilisateur:joel", { fonction: "Directeur" });
  // Received, then undone: the device holds both branches.
  await expect.poll(() => suivante.branches("utilisateur:joel")).toBe(2);
  await expect.poll(suivante.resteADire).toBe(false);
  // The set would hold "gerant" if the role had come back even for a moment. That it isn't empty
  // shows that the store did change while it was watched.
  expect(roles).toEqual(new Set([undefined]));
});

it("hears a server that gives no lists of keys", async () => {
  // The real function is kept before the stub takes its place; calling the global one from inside
  // the stub would call the stub again.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (adresse: string | URL | Request, options?: RequestInit) =>
    /_catalogue\/_all_docs/.test(String(adresse)) && !String(adresse).startsWith(local.adresse)
      ? Promise.resolve(Response.json({ error: "forbidden" }, { status: 403 }))
      : fetch(adresse, options),
  );
  // Opened after the stub is in place, so the page meets the refusal from its very first request.
  // Only the catalogue's list of documents is refused, and not at the local server's address.
  const page = await ouvrirPage();
  modifier(serveur.plateforme.catalogue(id), "utilisateur:idriss", { role: "gerant" });
  modifier(serveur.plateforme.catalogue(id), "utilisateur:joel", { actif: false });
  await expect.poll(() => [page.role("idriss"), page.role("joel")]).toEqual(["gerant", undefined]);
  vi.unstubAllGlobals();
});
