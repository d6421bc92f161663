/*
 * Checks that a content opened from stored blocks holds the same lists as one read in full from
 * the database. Each test writes documents to a fresh base, opens it and compares the lists with
 * those of a forced full read. Opening also tells whether every document had to be read, which
 * separates a start from blocks from its fallback. Blocks are written only when a test asks, since
 * the fake clock is never moved on.
 */
import "./navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { baseOperations as base, detruireBases, ouvrirBases } from "./bases";
import { ecrireBlocs } from "./blocs";
import { ContenuBase } from "./contenuBase";
import type { DocumentBase } from "./documents/commun";

beforeEach(() => {
  // Contents write their blocks by themselves after some seconds: here the tests alone say when.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  // Rests on setImmediate, which the fake clock leaves alone, so idle work goes on by itself; a
  // faked setTimeout here would never fire.
  vi.stubGlobal("requestIdleCallback", (reprendre: IdleRequestCallback) =>
    setImmediate(() => reprendre({ didTimeout: false, timeRemaining: () => 10 })),
  );
  ouvrirBases();
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  await detruireBases();
});

const COLLECTIONS = ["lignes", "etats", "ruptures", "rapportsZ", "autres"];
/**
 * 7919 shares no factor with 10,000, so any 10,000 numbers in a row get distinct dates in
 * scattered order: 1 gives 02:11:59 and 2 gives 01:37:18. Documents thus arrive unsorted.
 */
const instant = (n: number) => new Date(Date.UTC(2026, 0, 1) + ((n * 7919) % 10_000) * 1000).toISOString();

/**
 * The number fixes the id: 12 of type etat is "etat:2-12". The tests below rebuild ids by this
 * rule.
 */
const documents = (type: string, nombre: number, depuis = 0) =>
  Array.from({ length: nombre }, (_, i) => ({
    _id: `${type}:${(depuis + i) % 10}-${depuis + i}`,
    type,
    creeLe: instant(depuis + i),
  }));

async function ecrire(...nouveaux: object[]) {
  // bulkDocs reports a refused document in its answer instead of rejecting, so each answer is
  // looked at.
  for (const reponse of await base.bulkDocs(nouveaux)) expect(reponse).toHaveProperty("ok");
}

/**
 * The ids must exist and not be deleted: a row without its document would hand undefined to the
 * callback.
 */
async function changer(ids: string[], faire: (document: DocumentBase) => object) {
  const { rows } = await base.allDocs<DocumentBase>({ keys: ids, include_docs: true });
  await ecrire(...rows.map((rangee) => faire((rangee as { doc: DocumentBase }).doc)));
}

const listes = (contenu: ContenuBase) =>
  Object.fromEntries(COLLECTIONS.map((nom) => [nom, contenu.liste(nom)]));

/** Opens as at a start; tells what it holds and whether it had to read every document. */
async function ouvrir() {
  const lecture = vi.spyOn(base, "allDocs");
  const contenu = await ContenuBase.lire(base);
  // The spy lets calls through and only counts them; a full read is what lists all documents with
  // allDocs.
  const complete = lecture.mock.calls.length > 0;
  lecture.mockRestore();
  return { contenu, complete };
}

/** The lists as a full read gives them. */
async function verite() {
  // With every get refused no block can be read, so the content falls back on the full read.
  const sansBlocs = vi.spyOn(base, "get").mockRejectedValue(new Error("missing"));
  const contenu = await ContenuBase.lire(base);
  sansBlocs.mockRestore();
  return listes(contenu);
}

const enregistrer = (contenu: ContenuBase, refaire = false) =>
  ecrireBlocs(
    base,
    () => ({ documents: COLLECTIONS.map((nom) => contenu.liste(nom)), sequence: contenu.sequence }),
    refaire,
  );

test("a document that somebody made to stop every till is read as far as it can be, or left out", async () => {
  // Fails when it is compared with anything, or turned into a text or a number.
  const piege = { toString: 1, valueOf: 1 };
  const champs = { creeLe: piege, nom: piege, prix: piege, numero: piege, tableId: piege, statut: piege };
  const types = ["ligne", "rapport_z", "etat", piege];
  await ecrire(
    ...types.flatMap((type, i) =>
      [0, 1].map((n) => ({ _id: `${typeof type === "string" ? type : i}:${n}`, type, ...champs })),
    ),
    // Marks of sold-out articles are the only ones that may be changed or erased.
    { _id: "rupture:vente", type: "ligne", creeLe: instant(0) },
  );
  const { contenu } = await ouvrir();
  // The 7 are two rapport_z, two etat, the two whose type is the trap, and "rupture:vente", whose
  // type doesn't match its id.
  expect(Object.values(listes(contenu)).map(({ length }) => length)).toEqual([2, 0, 0, 0, 7]);
  expect(contenu.liste("lignes")[0]).toMatchObject({ nom: "", prix: 0 });
});

test("a start from blocks shows what a full read shows, through additions, changes and deletions", async () => {
  await ecrire(
    ...documents("ligne", 900),
    ...documents("etat", 400),
    { _id: "_design/x" },
    { _id: "x:1", type: "x" },
  );
  const premier = await ouvrir();
  expect(premier.complete).toBe(true);
  await enregistrer(premier.contenu, true);

  // Three rounds: the first two are added to the blocks, the last is left to the change feed.
  for (const tour of [1, 2, 3]) {
    await ecrire(...documents("ligne", 450, 1000 * tour), {
      _id: "rupture:p",
      type: "rupture",
      creeLe: instant(tour),
    });
    await changer(["ligne:1-1", "etat:2-12"], (document) => ({ ...document, creeLe: instant(5000 + tour) }));
    // Takes 60 documents written one round earlier: 100 to 159 in round 1, 1100 to 1159 in round
    // 2.
    const partants = Array.from({ length: 60 }, (_, i) => `ligne:${i % 10}-${1000 * (tour - 1) + i + 100}`);
    await changer([...partants, "rupture:p"], ({ _id, _rev }) => ({ _id, _rev, _deleted: true }));
    // Opened before this round's blocks are written, so its additions, changes and deletions are
    // in none of them yet.
    const { contenu, complete } = await ouvrir();
    expect(complete).toBe(false);
    expect(listes(contenu)).toEqual(await verite());
    expect(contenu.liste("ruptures")).toEqual([]);
    if (tour < 3) await enregistrer(contenu);
  }
});

test("blocks that can't be trusted cost a full read, never a wrong list", async () => {
  await ecrire(...documents("ligne", 1200));
  const sain = (await ouvrir()).contenu;
  // Stays true for every case, since _local documents never show in allDocs.
  const attendu = await verite();
  type Bloc = { sceau: string; tranches: string[] };
  const abimer: [string, (document: never) => object][] = [
    ["_local/magasin-0-0", (bloc: Bloc) => ({ ...bloc, tranches: bloc.tranches.slice(1) })],
    ["_local/magasin-0-0", (bloc: Bloc) => ({ ...bloc, tranches: ["[{", ...bloc.tranches.slice(1)] })],
    ["_local/magasin-0-0", (bloc: Bloc) => ({ ...bloc, sceau: "autre" })],
    ["_local/magasin-0-0", (bloc: Bloc) => ({ ...bloc, _deleted: true })],
    ["_local/magasin", (sommaire: object) => ({ ...sommaire, version: 0 })],
    ["_local/magasin", (sommaire: object) => ({ ...sommaire, sequence: 9_999_999 })],
    ["_local/magasin", (sommaire: { fond: number }) => ({ ...sommaire, fond: 0, blocs: [] })],
  ];
  for (const [cle, degat] of abimer) {
    // The two series take turns: write until the first is in use.
    do await enregistrer(sain, true);
    while ((await base.get<{ serie: number }>("_local/magasin")).serie !== 0);
    // Proves the blocks were usable just before the damage, so the full read that follows comes
    // from it alone.
    expect((await ouvrir()).complete).toBe(false);
    await base.bulkDocs([degat((await base.get(cle)) as never)]);
    const { contenu, complete } = await ouvrir();
    expect([cle, complete]).toEqual([cle, true]);
    expect(listes(contenu)).toEqual(attendu);
  }
});

test("two windows that write blocks at the same moment leave a sound start", async () => {
  await ecrire(...documents("ligne", 1200));
  const fenetres = [(await ouvrir()).contenu, (await ouvrir()).contenu] as const;
  // Either write may fail here; only the lists must be right afterwards, by whichever way they are
  // read.
  await Promise.all(fenetres.map((contenu) => enregistrer(contenu, true).catch(() => {})));
  expect(listes((await ouvrir()).contenu)).toEqual(await verite());

  await enregistrer(fenetres[0], true);
  await ecrire(...documents("ligne", 600, 2000));
  // Neither window has taken in the 600 new documents, and this time a failed write fails the
  // test.
  await Promise.all(fenetres.map((contenu) => enregistrer(contenu)));
  const { contenu, complete } = await ouvrir();
  expect(complete).toBe(false);
  expect(listes(contenu)).toEqual(await verite());
});
