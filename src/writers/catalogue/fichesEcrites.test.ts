/*
 * Checks that `FichesEcrites` makes a record once, however often its answer is lost. `serveur`
 * keeps rows and past requests in memory and gives `ecrire` its save function. Each test queues
 * failures in `suite`, saves again with the same or other content, then compares the server's
 * rows. `repliquer` copies those rows into the local store, so a test decides when the device
 * learns what the server has done.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { type Demandes, reprendreCle } from "@/core/data/clesSaisies";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ErreurApi, erreurHorsLigne } from "@/core/device/appelServeur";
import { FichesEcrites } from "./fichesEcrites";

interface Table {
  _id?: string;
  nom: string;
  places?: number;
}

const SANS_REPONSE = {
  "a cut": erreurHorsLigne(),
  "a gateway that gave up": new ErreurApi(502, "erreur", "Erreur 502"),
};

/** Does each act once; the next answers can be lost, or be refusals. */
function serveur(panne = erreurHorsLigne()) {
  // The server's own rows, changed in place by `enregistrer`.
  const tables: (Table & { _id: string })[] = [];
  // From a try's key and its content to the id that it got.
  const actes = new Map<string, string>();
  // One entry is taken per call. An error is thrown before anything is written, "perdue" writes
  // and then fails, and an empty queue lets the call succeed.
  const suite: (Error | "perdue")[] = [];
  const enregistrer = vi.fn(async ({ _id, ...champs }: Table, _parId: string, essai?: string) => {
    const prochaine = suite.shift();
    if (prochaine instanceof Error) throw prochaine;
    const acte = `${essai} ${JSON.stringify(champs)}`;
    // The same content under the same try gets its first id back, so "12" asked twice stays
    // table:1. Other content without an id would become table:2.
    const id = _id ?? (essai && actes.get(acte)) ?? `table:${tables.length + 1}`;
    const connue = tables.find((table) => table._id === id);
    if (connue) Object.assign(connue, champs);
    else tables.push({ _id: id, ...champs });
    // Noted before the answer can be lost, or the next try would make a second row.
    actes.set(acte, id);
    if (prochaine) throw panne;
    return { id };
  });
  // Cloned, since a later `Object.assign` on a row would otherwise reach the store without
  // replication.
  const repliquer = () => donneesLocales.setState({ tables: structuredClone(tables) as never });
  return { tables, suite, enregistrer, repliquer };
}

test.each(Object.entries(SANS_REPONSE))(
  "after %s a record is made once, as it was or as it was typed since",
  async (_, panne) => {
    const { tables, suite, enregistrer, repliquer } = serveur(panne);
    repliquer();
    const ecrites = new FichesEcrites("utilisateur:awa");
    const ecrire = (nom: string) => ecrites.ecrire("tables", { nom }, enregistrer);
    suite.push("perdue", "perdue");
    await expect(ecrire("12")).rejects.toBe(panne);
    await expect(ecrire("12")).rejects.toBe(panne);
    // Its own name doesn't stand in its way, once replication has brought it.
    expect([ecrites.tentee("tables"), ecrites.id("tables")]).toEqual([true, undefined]);
    repliquer();
    expect(ecrites.id("tables")).toBe("table:1");
    // The lost "12" is asked for again first, which gives table:1, and that row is then renamed.
    // Without this step "12 bis" would become a second table.
    await ecrire("12 bis");
    expect(tables).toEqual([{ _id: "table:1", nom: "12 bis" }]);
    const appels = enregistrer.mock.calls.length;
    expect(await ecrire("12 bis")).toMatchObject({ _id: "table:1" });
    expect(enregistrer).toHaveBeenCalledTimes(appels);
  },
);

test("a form that comes back after a reload finds what its lost answer was about, and changes that alone", async () => {
  const { tables, suite, enregistrer, repliquer } = serveur();
  repliquer();
  const gardees: Demandes = {};
  /** The page only has what the device kept with the typed text. */
  const recharger = () =>
    new FichesEcrites("utilisateur:awa", reprendreCle("saisie"), JSON.parse(JSON.stringify(gardees)));
  const ecrire = (ecrites: FichesEcrites, fiche: Table) => ecrites.ecrire("tables", fiche, enregistrer);
  suite.push("perdue");
  // It gets `gardees` itself, not a copy, so what it asks for is still there for `recharger` after
  // the failure.
  const premiere = new FichesEcrites("utilisateur:awa", "saisie", gardees);
  await expect(ecrire(premiere, { nom: "12" })).rejects.toMatchObject({ status: 0 });

  expect(await ecrire(recharger(), { nom: "12" })).toMatchObject({ _id: "table:1" });
  expect(await ecrire(recharger(), { nom: "12", places: 6 })).toMatchObject({ _id: "table:1" });
  expect(tables).toEqual([{ _id: "table:1", nom: "12", places: 6 }]);
  // The power went just after it was saved, and the next one was typed over it.
  await expect(ecrire(recharger(), { nom: "13" })).rejects.toThrow("Déjà enregistré : 12.");
  // A fresh key has no earlier request to settle, so "13" is made as a table of its own.
  await ecrire(new FichesEcrites("utilisateur:awa"), { nom: "13" });
  expect(tables.map(({ nom }) => nom)).toEqual(["12", "13"]);
});

test("a record that can't be made as it was first typed is made as it is now", async () => {
  const { tables, suite, enregistrer, repliquer } = serveur();
  repliquer();
  const ecrites = new FichesEcrites("utilisateur:awa");
  const refus = new ErreurApi(409, "existe", "« 12 » existe déjà.");
  // The request itself was lost, and somebody else has taken the name since.
  suite.push(erreurHorsLigne(), refus);
  await expect(ecrites.ecrire("tables", { nom: "12" }, enregistrer)).rejects.toMatchObject({ status: 0 });
  // "12" is tried again and refused with a 409, which settles that it was never made. The request
  // is forgotten, and "13" is created without an id.
  await ecrites.ecrire("tables", { nom: "13" }, enregistrer);
  expect(tables).toEqual([{ _id: "table:1", nom: "13" }]);
});
