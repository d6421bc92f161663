/*
 * Sends sales from a device's operations database to a server started afresh for each test, and
 * compares what arrives with what was sold. Faults are injected on either side: in the reads of
 * IndexedDB, or in `fetch`. The tests drive `envoi` step by step, or let `envoyer` run the
 * continuous sending in fast time. After a test the sendings stop first, then timers, stubs and
 * spies are restored, and only then do the databases and the server go.
 */
import "../navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { notificationsEnCours } from "@/core/device/notifications";
import { enregistrerPoste } from "@/core/device/poste";
import { BaseDocuments } from "../../../../server/baseDocuments";
import { demarrerServeur, type Serveur } from "../../../../server/serveur";
import { baseOperations, detruireBases, ouvrirBases } from "../bases";
import { baseDistante } from "./baseDistante";
import { Envoi, envoyerEnContinu } from "./envoi";

let serveur: Serveur;
let id: string;
let envoi: Envoi;
const arrets: (() => void)[] = [];

beforeEach(async () => {
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
  localStorage.clear();
  notificationsEnCours.setState({ liste: [] });
  const poste = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  enregistrerPoste({ api: serveur.adresse, ...poste } as never);
  ouvrirBases();
  envoi = new Envoi(baseOperations, baseDistante(`${id}_operations`));
});
afterEach(async () => {
  for (const arreter of arrets.splice(0)) arreter();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  await detruireBases();
  await serveur.arreter();
});

const recus = () => serveur.plateforme.operations(id).ids();
const vendre = async (...noms: string[]) => {
  const ids = noms.map((nom) => `ligne:${nom}`);
  await baseOperations.bulkDocs(ids.map((_id) => ({ _id, type: "ligne" })));
  return ids;
};
/**
 * Starting at 100 keeps three digits, so that text order is number order: 30 gives "100" to "129".
 * The tests compare whole lists, order included.
 */
const numeros = (nombre: number) => Array.from({ length: nombre }, (_, n) => String(100 + n));

/** Sends in a time that runs fast; returns the states that it tells. */
function envoyer() {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const etats: string[] = [];
  arrets.push(envoyerEnContinu(envoi, baseOperations, (etat) => etats.push(etat)));
  return {
    etats,
    // Each try of `expect.poll` moves the clock on by another 5 s, so that twelve tries get past a
    // wait of a minute.
    plusTard: async () => {
      await vi.advanceTimersByTimeAsync(5_000);
      return recus();
    },
  };
}

/** The server answers with an error, or the connection drops, whenever the test says so. */
function refuserRequetes(refuse: (adresse: string, options: RequestInit) => number | undefined) {
  // From `refuse`, 0 drops the connection the way `fetch` itself reports it, another number is the
  // status of the answer, and undefined lets the request through.
  const reseau = fetch;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit = {}) => {
    const statut = refuse(adresse, options);
    if (statut === 0) throw new TypeError("Failed to fetch");
    return statut ? Response.json({ error: "refus" }, { status: statut }) : reseau(adresse, options);
  });
}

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
        // Only transactions over three stores count as reads: `panne` comes second, so the others
        // neither fail nor raise the count.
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
  // Reads 11 to 19 fail, nine in a row; the first ten and those from the twentieth on go through.
  abimer(() => ++lectures > 10 && lectures < 20);
  const { etats, plusTard } = envoyer();
  await expect.poll(plusTard).toEqual(ventes);
  expect(lectures).toBeGreaterThan(30);
  expect(etats[0]).toBe("coupee");
  await expect.poll(() => etats.at(-1)).toBe("en-cours");
});

it.each([
  ["answers with an error", 413],
  ["drops the connection for", 0],
])("sends all but a document that the server %s, and offers it again later", async (_, statut) => {
  const ventes = await vendre(...numeros(30));
  const [lourde = ""] = await vendre("lourde");
  const suivantes = await vendre("a", "b");
  let prend = false;
  // Any batch that holds this document is refused whole, so the sales around it arrive only if
  // they are sent without it.
  refuserRequetes((adresse, { body }) =>
    !prend && adresse.includes("_bulk_docs") && String(body).includes(lourde) ? statut : undefined,
  );
  const { etats, plusTard } = envoyer();
  await expect.poll(plusTard).toEqual([...ventes, ...suivantes]);
  await expect.poll(() => etats.at(-1)).toBe("en-cours");
  // Still refused, so something remains to offer; the repeated refusal leaves a single
  // notification.
  expect(await envoi.reoffrir()).toBe(true);
  expect(notificationsEnCours.getState().liste).toHaveLength(1);

  prend = true;
  expect(await envoi.reoffrir()).toBe(false);
  expect(recus()).toContain(lourde);
});

it.each([{}, [], { ok: true }])("takes %j for no word of the database on what it holds", async (reponse) => {
  const ventes = await vendre(...numeros(3));
  const reseau = fetch;
  vi.stubGlobal("fetch", (adresse: string, options?: RequestInit) =>
    adresse.includes("_revs_diff") ? Promise.resolve(Response.json(reponse)) : reseau(adresse, options),
  );
  // `_revs_diff` names only what is missing, so an empty answer with status 200 could read as if
  // the sales were all there. The failure must leave progress where it was: the next call sends
  // them.
  await expect(envoi.avancer()).rejects.toThrow();
  vi.stubGlobal("fetch", reseau);
  await envoi.avancer();
  expect(recus()).toEqual(ventes);
});

it("sets nothing aside while the server takes no writes at all", async () => {
  const ventes = await vendre(...numeros(3));
  let pleine = true;
  refuserRequetes((adresse, { method }) =>
    pleine && (method === "PUT" || adresse.includes("_bulk_docs")) ? 507 : undefined,
  );
  const { etats, plusTard } = envoyer();
  // The list is truthy even when empty, so this polls the number of states told while the fast
  // time goes on.
  await expect.poll(async () => (await plusTard()) && etats.length).toBeGreaterThan(5);
  expect(new Set(etats)).toEqual(new Set(["coupee"]));
  pleine = false;
  await expect.poll(plusTard).toEqual(ventes);
  expect(await envoi.reoffrir()).toBe(false);
});

it("finds once a week what the server has lost of the sales that it had taken", async () => {
  const jamais = () => false;
  const ventes = await vendre(...numeros(5));
  while (await envoi.avancer());
  await envoi.comparer(jamais);
  const base = serveur.plateforme.operations(id);
  const copie = new BaseDocuments(base.nom);
  // Only the local notes are copied: the server still remembers them but has lost the sales.
  for (const [cle, note] of base.locaux) copie.locaux.set(cle, note);
  vi.spyOn(serveur.plateforme, "base").mockReturnValue(copie);

  await envoi.comparer(jamais);
  expect(copie.ids()).toEqual([]);
  const maintenant = Date.now();
  // Eight days on, the weekly comparison is due again; just before it was not, and nothing was
  // sent.
  vi.spyOn(Date, "now").mockReturnValue(maintenant + 8 * 86_400_000);
  await envoi.comparer(jamais);
  expect(copie.ids()).toEqual(ventes);
});
