import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ErreurApi, erreurHorsLigne } from "@/core/device/appelServeur";
import { FichesEcrites } from "./fichesEcrites";

interface Table {
  _id?: string;
  nom: string;
}

const SANS_REPONSE = {
  "a cut": erreurHorsLigne(),
  "a gateway that gave up": new ErreurApi(502, "erreur", "Erreur 502"),
};

/** Does each act once; the next answers can be lost, or be refusals. */
function serveur(panne = erreurHorsLigne()) {
  const tables: Required<Table>[] = [];
  const actes = new Map<string, string>();
  const suite: (Error | "perdue")[] = [];
  const enregistrer = vi.fn(async ({ _id, nom }: Table, _parId: string, essai?: string) => {
    const prochaine = suite.shift();
    if (prochaine instanceof Error) throw prochaine;
    const acte = `${essai} ${nom}`;
    const id = _id ?? (essai && actes.get(acte)) ?? `table:${tables.length + 1}`;
    const connue = tables.find((table) => table._id === id);
    if (connue) connue.nom = nom;
    else tables.push({ _id: id, nom });
    actes.set(acte, id);
    if (prochaine) throw panne;
    return { id };
  });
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
    await ecrire("12 bis");
    expect(tables).toEqual([{ _id: "table:1", nom: "12 bis" }]);
    const appels = enregistrer.mock.calls.length;
    expect(await ecrire("12 bis")).toMatchObject({ _id: "table:1" });
    expect(enregistrer).toHaveBeenCalledTimes(appels);
  },
);

test("a record that can't be made as it was first typed is made as it is now", async () => {
  const { tables, suite, enregistrer, repliquer } = serveur();
  repliquer();
  const ecrites = new FichesEcrites("utilisateur:awa");
  const refus = new ErreurApi(409, "existe", "« 12 » existe déjà.");
  // The request itself was lost, and somebody else has taken the name since.
  suite.push(erreurHorsLigne(), refus);
  await expect(ecrites.ecrire("tables", { nom: "12" }, enregistrer)).rejects.toMatchObject({ status: 0 });
  await ecrites.ecrire("tables", { nom: "13" }, enregistrer);
  expect(tables).toEqual([{ _id: "table:1", nom: "13" }]);
});
