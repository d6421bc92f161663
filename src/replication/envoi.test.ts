/*
 * Puts the sending of a device's operations to the test against a real server, started anew for
 * each test and reached through `fetch`. Sales are written into the local database, `Envoi` sends
 * them, call by call or through `envoyerEnContinu`, and the server's own store then shows what
 * arrived. Faults are put in between: stubs of `fetch` for the network and the server, spies on
 * IndexedDB for the device. `avis` and `arrets` live as long as the module, so they are emptied
 * between tests.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { couperCourant } from "@/core/data/disqueEssai";
import type { Paiement } from "@/core/data/documents/ventes";
import { lireVersions } from "@/core/data/versionsEcartees";
import { notificationsEnCours } from "@/core/device/notifications";
import { enregistrerPoste } from "@/core/device/poste";
import { BaseDocuments } from "../../server/baseDocuments";
import { demarrerServeur, type Serveur } from "../../server/serveur";
import { baseDistante } from "./baseDistante";
import { Envoi, envoyerEnContinu } from "./envoi";
import { repliquer } from "./repliquer";
import { copier } from "./tirages";

let serveur: Serveur;
let id: string;
let envoi: Envoi;
const arrets: (() => void)[] = [];
/** What people were told. */
const avis = new Set<number>();
// Subscribed once for the whole run. A notice that is still listed at the next change comes again
// under the same id, and the set counts it once.
notificationsEnCours.subscribe(({ liste }) => {
  for (const { id } of liste) avis.add(id);
});

beforeEach(async () => {
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
  localStorage.clear();
  avis.clear();
  const poste = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  enregistrerPoste({ api: serveur.adresse, ...poste } as never);
  ouvrirBases();
  // Made without a central sending, so `trancher` settles refusals through `suivreCentrale`. Its
  // remote database is the one that `recus` reads.
  envoi = new Envoi(baseOperations, baseDistante(`${id}_operations`));
});
afterEach(async () => {
  // The loops stop first, or they would go on reading databases that are being destroyed.
  // `splice(0)` also empties the list, so that no later test stops them again.
  for (const arreter of arrets.splice(0)) arreter();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  await detruireBases();
  await serveur.arreter();
});

/**
 * Reads the server's store in memory, not over the network: a stubbed `fetch` can't distort it.
 */
const recus = () => serveur.plateforme.operations(id).ids();
const vendre = async (...noms: string[]) => {
  const ids = noms.map((nom) => `ligne:${nom}`);
  await baseOperations.bulkDocs(ids.map((_id) => ({ _id, type: "ligne" })));
  return ids;
};
/**
 * Starting from 100 keeps three digits up to 900 names, so the order of the text is that of the
 * numbers.
 */
const numeros = (nombre: number) => Array.from({ length: nombre }, (_, n) => String(100 + n));

/** Sends in a time that runs fast; returns the states that it tells. */
function envoyer() {
  // `performance` must run with the timers, since `Envoi` dates its next offer on that clock.
  // `setImmediate` stays real, which lets the database and the network move on between two steps.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  const etats: string[] = [];
  arrets.push(envoyerEnContinu(envoi, baseOperations, (etat) => etats.push(etat)));
  return {
    etats,
    plusTard: async (delai = 5_000) => {
      await vi.advanceTimersByTimeAsync(delai);
      return recus();
    },
  };
}

/** The server answers with an error, or the connection drops, whenever the test says so. */
function refuserRequetes(refuse: (adresse: string, options: RequestInit) => number | undefined) {
  // Taken when the stub is set, to pass on what isn't refused. A status of 0 stands for a dropped
  // connection, which `fetch` tells by a TypeError; undefined lets the request through.
  const reseau = fetch;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit = {}) => {
    const statut = refuse(adresse, options);
    if (statut === 0) throw new TypeError("Failed to fetch");
    return statut ? Response.json({ error: "refus" }, { status: statut }) : reseau(adresse, options);
  });
}

/**
 * Kept before any spy replaces them: a mock that called the prototype's method would call itself.
 */
const lire = IDBIndex.prototype.get;
const ouvrirTransaction = IDBDatabase.prototype.transaction;

it.each([
  [
    "fail",
    (panne: () => boolean) =>
      vi.spyOn(IDBDatabase.prototype, "transaction").mockImplementation(function (
        this: IDBDatabase,
        ...args
      ) {
        // `panne` is asked, and so counts, only for transactions over three stores; the others go
        // through uncounted.
        if ([args[0]].flat().length === 3 && panne())
          throw new DOMException("Internal error.", "UnknownError");
        return ouvrirTransaction.apply(this, args);
      }),
  ],
  [
    "are interrupted and never answer",
    (panne: () => boolean) =>
      vi.spyOn(IDBIndex.prototype, "get").mockImplementation(function (this: IDBIndex, cle) {
        if (panne()) this.objectStore.transaction.abort();
        return lire.call(this, cle);
      }),
  ],
])("sends every sale although some reads of the device %s", async (_, abimer) => {
  vi.spyOn(console, "error").mockReturnValue();
  const ventes = await vendre(...numeros(30));
  let lectures = 0;
  // The count rises before it is compared: the first 10 reads succeed, those from 11 to 19 fail,
  // and from 20 on they succeed again.
  abimer(() => ++lectures > 10 && lectures < 20);
  const { etats, plusTard } = envoyer();
  await expect.poll(() => plusTard()).toEqual(ventes);
  expect(lectures).toBeGreaterThan(30);
  expect(etats[0]).toBe("coupee");
  await expect.poll(() => etats.at(-1)).toBe("en-cours");
});

it.each([
  ["answers with an error", 413],
  ["drops the connection for", 0],
  ["is too busy for", 503],
])(
  "sends all but a document that the server %s, tells it after minutes, and offers it again",
  async (_, statut) => {
    const ventes = await vendre(...numeros(30));
    const [lourde = ""] = await vendre("lourde");
    const suivantes = await vendre("a", "b");
    let prend = false;
    refuserRequetes((adresse, { body }) =>
      !prend && adresse.includes("_bulk_docs") && String(body).includes(lourde) ? statut : undefined,
    );
    const { etats, plusTard } = envoyer();
    await expect.poll(() => plusTard()).toEqual([...ventes, ...suivantes]);
    expect(avis).toEqual(new Set());
    // Once set aside, the document is offered after about 5, 10, 20, 40, 80, 160 and 320 seconds.
    // Only at the last of these has the delay passed five minutes, and `sansEspoir` then gives the
    // reason that turns "coupee" into "refusee".
    await expect.poll(() => plusTard(60_000).then(() => etats.at(-1))).toBe("refusee");
    expect(avis.size).toBe(1);

    prend = true;
    // The next offer is now minutes away, hence the steps of a minute.
    await expect.poll(() => plusTard(60_000)).toContain(lourde);
    await expect.poll(() => plusTard().then(() => etats.at(-1))).toBe("en-cours");
  },
);

it.each([
  ["503", () => new Response("<html>Busy</html>", { status: 503 })],
  ["429", () => Response.json({ error: "too_many_requests", reason: "" }, { status: 429 })],
  ["500", () => Response.json({ error: "timeout", reason: "The request timed out" }, { status: 500 })],
  [
    "an error for each document",
    (docs: { _id: string }[]) =>
      Response.json(
        docs.map(({ _id: id }) => ({ id, error: "internal_server_error", reason: "{timeout,[]}" })),
        { status: 201 },
      ),
  ],
])("sends a sale within seconds of a busy server that answered %s, and tells nobody", async (_, repondre) => {
  const reseau = fetch;
  let occupe = true;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit = {}) =>
    occupe && adresse.includes("_bulk_docs")
      ? repondre(JSON.parse(String(options.body)).docs)
      : reseau(adresse, options),
  );
  const ventes = await vendre("a");
  const { etats, plusTard } = envoyer();
  // Twelve steps of a second, rather than one of twelve, give the retries the time to be answered
  // and to set their next timer.
  for (let seconde = 0; seconde < 12; seconde++) {
    await new Promise((suite) => setImmediate(suite));
    expect(await plusTard(1_000)).toEqual([]);
  }
  occupe = false;
  let attente = 0;
  // A power of zero is 1, so each poll moves the time by one second while `attente` counts the
  // polls.
  await expect.poll(() => plusTard(1_000 * (++attente) ** 0)).toEqual(ventes);
  expect(attente).toBeLessThan(30);
  await expect.poll(() => etats.at(-1)).toBe("en-cours");
  expect(etats).not.toContain("refusee");
  expect(avis).toEqual(new Set());
});

it.each([{}, [], { ok: true }])("takes %j for no word of the database on what it holds", async (reponse) => {
  const ventes = await vendre(...numeros(3));
  const reseau = fetch;
  vi.stubGlobal("fetch", (adresse: string, options?: RequestInit) =>
    adresse.includes("_revs_diff") ? Promise.resolve(Response.json(reponse)) : reseau(adresse, options),
  );
  // Read as it stands, an empty object would tell `remettre` that nothing is missing, and the
  // batch would be noted as sent. The call has to fail before `noter`, so that the next one takes
  // up the same batch.
  await expect(envoi.avancer()).rejects.toThrow();
  vi.stubGlobal("fetch", reseau);
  await envoi.avancer();
  expect(recus()).toEqual(ventes);
});

it("sends what is sold after a power cut took what the device had received", async () => {
  const distante = baseDistante(`${id}_operations`);
  serveur.plateforme
    .operations(id)
    .ecrire(numeros(20).map((nom) => ({ _id: `ligne:${nom}`, type: "ligne" })));
  await repliquer(distante, baseOperations);
  while (await envoi.avancer());
  // The server still notes how far the device had come before.
  couperCourant(baseOperations.name);
  const [vente = ""] = await vendre("apres");
  // A new one, as after a restart: the first still holds its position in memory. It has to start
  // from the lower of the two notes, because the server's would skip the low sequence of the new
  // sale.
  const suivant = new Envoi(baseOperations, distante);
  while (await suivant.avancer());
  expect(recus()).toContain(vente);
});

it("takes the house's word when the disk has lost what was sent, and something else was written in its place", async () => {
  const appareil = "Caisse";
  const paiement = { _id: "paiement:1", type: "paiement", appareil, montant: 5_000, creeLe: "2027-01-01" };
  const depense = { _id: "mouvement_caisse:1", type: "mouvement_caisse", appareil, montant: 800 };
  // The revisions are given, not drawn: "1-a" for both documents, and "1-b" for a second branch of
  // the expense, written by another device.
  serveur.plateforme.operations(id).recevoir(
    [paiement, depense, { ...depense, _rev: "1-b", appareil: "Terrasse", montant: 900 }].map((envoye) => ({
      _rev: "1-a",
      ...envoye,
    })),
  );
  const refaits = [
    { ...paiement, montant: 4_000 },
    { ...depense, montant: 700 },
  ];
  await baseOperations.bulkDocs(refaits);
  const { plusTard, etats } = envoyer();
  const montants = async () => {
    await plusTard();
    const versions = await lireVersions(baseOperations, { keys: refaits.map(({ _id }) => _id) });
    return versions.map((unes) => unes.map((une) => (une as Partial<Paiement>).montant).sort());
  };
  // The local 4,000 and 700 have given way to the server's 5,000 and 800. The 900 stays beside the
  // 800 as the other branch of the same document.
  await expect.poll(montants).toEqual([[5_000], [800, 900]]);
  expect(etats).not.toContain("refusee");
  expect(avis.size).toBe(2);
});

it("is refused nothing that it writes again after it had forgotten it", async () => {
  const fin = { _id: "cloture:1", type: "cloture", appareil: "Caisse" };
  const envoyerTout = async () => {
    while (await envoi.avancer());
  };
  const { rev } = await baseOperations.put({ ...fin, creeLe: "2027-01-01" });
  await envoyerTout();
  // `seTransmet` holds this deletion back, so the server still has the first version when the
  // second one is offered.
  await baseOperations.remove(fin._id, rev);
  await baseOperations.put({ ...fin, creeLe: "2027-03-01" });
  await envoyerTout();
  expect(await envoi.relancer()).toBeUndefined();
  expect(await baseOperations.get(fin._id)).toMatchObject({ creeLe: "2027-01-01" });
});

it("tells the server nothing of all that it has just sent to a new device, whose first sale leaves at once", async () => {
  const distante = baseDistante(`${id}_operations`);
  const surServeur = serveur.plateforme.operations(id);
  surServeur.ecrire(numeros(300).map((nom) => ({ _id: `ligne:${nom}`, type: "ligne" })));
  await copier(distante, {}, 0);
  surServeur.ecrire(numeros(300).map((nom) => ({ _id: `ticket:${nom}`, type: "ticket" })));
  await repliquer(distante, baseOperations);
  const [vente = ""] = await vendre("premiere");
  const compares: string[] = [];
  refuserRequetes((adresse, { body }) => {
    if (adresse.includes("_revs_diff")) compares.push(...Object.keys(JSON.parse(String(body))));
    return undefined;
  });
  while (await envoi.avancer());
  expect(recus()).toContain(vente);
  // Received documents stay out of the question because `avancer` leaves out the revisions that
  // `vientDe` recognises. The sale comes behind hundreds of them in the feed, in batches of 200.
  expect(compares.filter((un) => un.includes(":"))).toEqual([vente]);
});

it("sets nothing aside while the server takes no writes at all", async () => {
  const ventes = await vendre(...numeros(3));
  let pleine = true;
  // Notes are refused along with documents. In `ecrire` the failed note throws the first error
  // again, so no single document gets the blame.
  refuserRequetes((adresse, { method }) =>
    pleine && (method === "PUT" || adresse.includes("_bulk_docs")) ? 507 : undefined,
  );
  const { etats, plusTard } = envoyer();
  await expect.poll(async () => (await plusTard()) && etats.length).toBeGreaterThan(5);
  expect(new Set(etats)).toEqual(new Set(["coupee"]));
  pleine = false;
  await expect.poll(() => plusTard()).toEqual(ventes);
  expect(await envoi.reoffrir()).toBe(false);
});

it("finds once a week what the server has lost of the sales that it had taken", async () => {
  const jamais = () => false;
  const ventes = await vendre(...numeros(5));
  while (await envoi.avancer());
  // The first call compares nothing: it only writes the note from which the week is counted.
  await envoi.comparer(jamais);
  const base = serveur.plateforme.operations(id);
  const copie = new BaseDocuments(base.nom);
  // Only the notes are copied, not the sales: the server believes that it has taken what it no
  // longer holds. Without the note of the progress, `comparer` would return at once.
  for (const [cle, note] of base.locaux) copie.locaux.set(cle, note);
  vi.spyOn(serveur.plateforme, "base").mockReturnValue(copie);

  await envoi.comparer(jamais);
  expect(copie.ids()).toEqual([]);
  const maintenant = Date.now();
  // Eight days later, past the period of seven; the call before it fell within the week and sent
  // nothing.
  vi.spyOn(Date, "now").mockReturnValue(maintenant + 8 * 86_400_000);
  await envoi.comparer(jamais);
  expect(copie.ids()).toEqual(ventes);
});
