/*
 * Plays the central store against real databases in memory: each test writes documents to the
 * catalogue or the operations, has a pass run through `charger` or `ecouterBases`, then looks at
 * the lists in `donneesLocales`. The tests cover the order of the lists, what is kept out of them,
 * and how passes are grouped, shared, skipped and retried. Timing tests stop the clock and move it
 * by hand. The bases are opened anew around each test, and this import stays first because the
 * other modules need the browser objects that it installs.
 */
import "./navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { notificationsEnCours } from "@/core/device/notifications";
import { type Base, baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "./bases";
import { attendreLignes, attendrePaiement, donneesLocales } from "./donneesLocales";
import { indexer } from "./listes";
import { charger, ecouterBases } from "./magasin";

beforeEach(ouvrirBases);
// Real timers come back first: a test that failed with its clock stopped would otherwise hand that
// clock on to the emptying of the databases and to the next test.
afterEach(async () => {
  vi.useRealTimers();
  await detruireBases();
});

/** As another device may send it, whatever it holds. */
const recevoir = (document: { _id: string; [champ: string]: unknown }, base: Base = baseOperations) =>
  base.put({ creeLe: new Date().toISOString(), ...document });
const ids = (liste: readonly { _id: string }[]) => liste.map(({ _id }) => _id.split(":")[1]);
const ligne = (cle: string, commandeId = "commande:1") =>
  recevoir({ _id: `ligne:${cle}`, type: "ligne", commandeId });

/** Counts the passes installed in the store. */
function compterPasses() {
  const passes: number[] = [];
  const arreter = donneesLocales.subscribe(() => passes.push(performance.now()));
  return { passes, arreter };
}

test("lists are sorted the way each screen reads them", async () => {
  // Creation goes down as the index goes up, 2026-01-09 for 0 and 2026-01-07 for 2, so a list
  // sorted by creation comes out reversed.
  const fiches = (type: string, champs: object[]) =>
    champs.map((champ, i) => ({ _id: `${type}:${i}`, type, creeLe: `2026-01-0${9 - i}`, ...champ }));
  await baseCatalogue.bulkDocs([
    ...fiches("categorie", [{ ordre: 2 }, { ordre: 0 }, { ordre: 1 }]),
    ...fiches("produit", [{ nom: "Foufou" }, { nom: "Éru" }, { nom: "eau" }, { nom: "Zébu" }]),
    ...fiches("utilisateur", [
      { role: "gerant", nom: "Zoé" },
      { role: "proprietaire", nom: "Yves" },
      { role: "gerant", nom: "Élise" },
      { role: "livreur", nom: "Xavier" },
    ]),
  ]);
  await baseOperations.bulkDocs([
    ...fiches("rapport_z", [
      { numero: 10, jour: "2026-01-02" },
      { numero: 9, jour: "2026-01-01" },
    ]),
    ...fiches("ligne", [{}, {}, {}]),
    ...fiches("etat", [{ statut: "prete" }, { statut: "servie" }]),
    ...fiches("inconnu", [{}]),
  ]);
  await charger();
  const { categories, produits, utilisateurs, rapportsZ, lignes, etats, pret } = donneesLocales.getState();
  expect(pret).toBe(true);
  expect(ids(categories)).toEqual(["1", "2", "0"]);
  // Case and accents don't count: by character codes, "eau" and "Éru" would both fall after
  // "Zébu".
  expect(ids(produits)).toEqual(["2", "1", "0", "3"]);
  // The role goes before the name: the owner Yves, then the managers Élise and Zoé, then Xavier,
  // though his name precedes the last two in neither case by rank.
  expect(ids(utilisateurs)).toEqual(["1", "2", "0", "3"]);
  expect(ids(rapportsZ)).toEqual(["1", "0"]);
  // Oldest first, whereas the states below show the later one, 0, ahead of 1.
  expect(ids(lignes)).toEqual(["2", "1", "0"]);
  expect(ids(etats)).toEqual(["0", "1"]);
});

/** Until a pass is installed. */
const passeSuivante = () => new Promise((suite) => donneesLocales.subscribe(suite));

/** Writes lines `pas` ms apart on a clock that stands still until the store has heard of each. */
async function ecrireRafale(nombre: number, pas: number) {
  for (let i = 0; i < nombre; i++) {
    const { update_seq } = await baseOperations.info();
    // The listener starts from the sequence read before the write, so it can't miss the change.
    // Without this wait the clock could move on before the feed has told of the line.
    const entendue = new Promise((suite) => {
      const temoin = baseOperations.changes({ since: update_seq, live: true }).on("change", (changement) => {
        temoin.cancel();
        suite(changement);
      });
    });
    // The id comes from the stopped clock, so several lines in one burst need a `pas` above 0 to
    // have different ids.
    await ligne(`a-${performance.now()}`);
    await entendue;
    await vi.advanceTimersByTimeAsync(pas);
  }
}

test("a burst of changes gives one pass, after 80 ms of quiet, that replaces only the lists concerned", async () => {
  await ligne("avant");
  await charger();
  const avant = donneesLocales.getState();
  await ligne("entre-le-chargement-et-les-fils");
  // Only these are replaced, before listening starts, so that the store's delay obeys the test
  // while whatever else the databases rely on keeps running.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  const arreterEcoute = ecouterBases();
  const { passes, arreter } = compterPasses();
  // Each change comes 1 ms before the 80 ms of quiet are over. The twelfth falls at 869 ms and the
  // clock stops at 948: the pass is due at 949, still under the limit of 1,000 ms.
  await ecrireRafale(12, 79);
  expect(passes).toHaveLength(0);
  // Subscribed before the clock moves, since a pass installed earlier would go unheard. The timer
  // only starts the pass; its reading takes real time.
  const passe = passeSuivante();
  await vi.advanceTimersByTimeAsync(1);
  await passe;
  const apres = donneesLocales.getState();
  // One line from before loading, one written before listening began, and the twelve of the burst.
  expect(apres.lignes).toHaveLength(14);
  expect(avant.lignes).toHaveLength(1);
  expect(apres.paiements).toBe(avant.paiements);
  expect(apres.produits).toBe(avant.produits);

  arreterEcoute();
  await ecrireRafale(1, 0);
  // The burst's own timer has fired, so one pending here would come from a feed that was still
  // heard.
  expect(vi.getTimerCount()).toBe(0);
  arreter();
});

test("changes that never pause, as from a replication, show all the same", async () => {
  await charger();
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  const arreterEcoute = ecouterBases();
  const passe = passeSuivante();
  // Quiet never lasts 80 ms. At 950 ms the delay shrinks to the 50 left before 1,000, and the pass
  // starts there; without that limit the timer would still be waiting for 1,280 when the clock
  // stops at 1,250.
  await ecrireRafale(25, 50);
  await passe;
  arreterEcoute();
});

test("a document that an index can't read is listed like the others", async () => {
  await recevoir({ _id: "ligne:1", type: "ligne", tableId: " t1 " });
  await charger();
  const tableNette = ({ tableId }: { tableId: string }) => tableId.trim();
  // The index is asked for before the second line exists, so the next pass takes in a line without
  // `tableId` when this key has already been used.
  expect(indexer(donneesLocales.getState().lignes, tableNette).size).toBe(1);
  await ligne("sans-table");
  await charger();
  expect(ids(donneesLocales.getState().lignes)).toEqual(["1", "sans-table"]);
});

test("what a document was written without is empty, instead of stopping whoever reads it", async () => {
  await recevoir({ _id: "mouvement:1", type: "mouvement", nature: "perte" });
  await recevoir({ _id: "utilisateur:1", type: "utilisateur" }, baseCatalogue);
  await recevoir({ _id: "ligne:1", type: "ligne", prix: "500" });
  await recevoir({ _id: "emporter:1", type: "emporter", mode: "comptoir" });
  await charger();
  expect(donneesLocales.getState()).toMatchObject({
    mouvements: [{ lignes: [] }],
    lignes: [{ prix: 500, qte: 0 }],
    emporters: [{ client: { nom: "" } }],
    utilisateurs: [{ nom: "" }],
  });
});

test("a document that can't be read is left out, told once, and kept as it came", async () => {
  await recevoir({ _id: "paiement:1", type: "paiement", montant: 500, mode: "bitcoin", appareil: "Bar" });
  // An unreadable entry inside a list is dropped and the movement stays, whereas an unknown
  // payment mode rules out the whole document.
  await recevoir({ _id: "mouvement:1", type: "mouvement", nature: "perte", lignes: [null] });
  await charger();
  expect(donneesLocales.getState()).toMatchObject({ paiements: [], mouvements: [{ lignes: [] }] });
  const avis = () => notificationsEnCours.getState().liste.map(({ detail }) => detail);
  expect(avis()).toEqual([expect.stringContaining("« Bar »")]);
  // A new revision under the same id: the notice is remembered by id, so it isn't given again.
  await recevoir({ ...(await baseOperations.get<object>("paiement:1")), montant: 600 } as { _id: string });
  await charger();
  expect(avis()).toHaveLength(1);
  expect(await baseOperations.get("paiement:1")).toMatchObject({ mode: "bitcoin" });
});

test("no device gives itself a member, rights or prices by way of the operations", async () => {
  const intrus = [
    { _id: "utilisateur:moi", type: "utilisateur", role: "proprietaire", actif: true },
    { _id: "parametres:a", type: "parametres", droits: { serveur: { "remise.appliquer": "oui" } } },
    { _id: "produit:1", type: "produit", prix: 1 },
  ];
  await baseOperations.bulkDocs(intrus);
  await recevoir({ _id: "produit:1", type: "produit", prix: 5_000 }, baseCatalogue);
  await charger();
  const { utilisateurs, parametres, produits } = donneesLocales.getState();
  expect([utilisateurs, parametres]).toEqual([[], []]);
  expect(produits).toMatchObject([{ prix: 5_000 }]);
});

test("calls during a pass share exactly one more", async () => {
  await charger();
  // Bound before the spy is set, so that the replacement reaches the real method and not itself.
  const lire = baseOperations.changes.bind(baseOperations);
  let laisserFinir = () => {};
  const ecrite = new Promise<void>((suite) => {
    laisserFinir = suite;
  });
  const lecture = vi.spyOn(baseOperations, "changes").mockImplementationOnce((async (options: object) => {
    const lu = await lire(options);
    // Holds the first pass open after its reading, so the three calls below surely come while it
    // runs.
    await ecrite;
    return lu;
  }) as never);
  const premier = charger();
  await ligne("pendant");
  const suivants = [charger(), charger(), charger()];
  laisserFinir();
  await Promise.all([premier, ...suivants]);
  expect(lecture).toHaveBeenCalledTimes(2);
  lecture.mockRestore();
  expect(ids(donneesLocales.getState().lignes)).toEqual(["pendant"]);
});

test("whoever has just written something waits for one pass more, however often others ask meanwhile", async () => {
  await charger();
  const lire = baseOperations.changes.bind(baseOperations);
  let demandes = 0;
  // As the change feed does while a month of history arrives.
  const lecture = vi.spyOn(baseOperations, "changes").mockImplementation(((options: object) => {
    // Each reading asks for another pass, up to 20. A caller that waited for the whole queue would
    // see them all, hence the bound of 5 below.
    if (demandes++ < 20) void charger();
    return lire(options);
  }) as never);
  void charger();
  await ligne("mienne");
  await charger();
  expect(ids(donneesLocales.getState().lignes)).toEqual(["mienne"]);
  expect(demandes).toBeLessThan(5);
  lecture.mockRestore();
  // Lets the pass still queued finish before the databases are emptied.
  await charger();
});

test("lists read again without a change leave the store as it is", async () => {
  await ligne("1");
  await charger();
  const avant = donneesLocales.getState();
  // Compared as an object, not by content: a pass that finds every list unchanged sets no state,
  // so no subscriber is called.
  await charger();
  expect(donneesLocales.getState()).toBe(avant);
});

test("a failed pass keeps the last lists, and the next one works", async () => {
  await ligne("1");
  await charger();
  const { lignes } = donneesLocales.getState();
  const lecture = vi.spyOn(baseOperations, "changes").mockRejectedValueOnce(new Error("illisible") as never);
  await ligne("2");
  await expect(charger()).rejects.toThrow("illisible");
  expect(donneesLocales.getState().lignes).toBe(lignes);
  lecture.mockRestore();
  await charger();
  expect(ids(donneesLocales.getState().lignes)).toEqual(["1", "2"]);
});

test("waits end with the document, or after 5 s", async () => {
  await charger();
  const arreterEcoute = ecouterBases();
  const attente = attendreLignes("commande:9", 2);
  await ligne("a", "commande:9");
  await ligne("autre", "commande:8");
  await ligne("b", "commande:9");
  await attente;
  expect(
    donneesLocales.getState().lignes.filter(({ commandeId }) => commandeId === "commande:9"),
  ).toHaveLength(2);
  // The lines are already in the store, so this wait has no further change to count on.
  await attendreLignes("commande:9", 2);
  arreterEcoute();

  vi.useFakeTimers();
  let fini = false;
  void attendrePaiement("paiement:jamais").then(() => {
    fini = true;
  });
  // One millisecond short of the limit, then exactly on it, which pins the wait at 5,000 ms for a
  // payment that doesn't come.
  await vi.advanceTimersByTimeAsync(4_999);
  expect(fini).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(fini).toBe(true);
});
