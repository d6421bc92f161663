/*
 * Checks how the local databases are named, destroyed and refused, against the real adapter on the
 * IndexedDB of the test environment. That environment is imported first, because the modules after
 * it expect a browser. Tests share the exported bindings, which each opening replaces, and
 * whatever is open is destroyed after each test.
 */
import "./navigateurEssai";
import { afterEach, expect, test, vi } from "vitest";
import { definirModeDemo, enregistrerPoste, oublierPoste } from "@/core/device/poste";
import { baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "./bases";

afterEach(detruireBases);

test("each establishment and each demo sector has its own databases", () => {
  const noms = () => {
    ouvrirBases();
    return [baseCatalogue.name, baseOperations.name];
  };
  expect(noms()).toEqual(["mavek_catalogue", "mavek_operations"]);
  definirModeDemo(true, "mode");
  expect(noms()).toEqual(["mavek_demo_mode_catalogue", "mavek_demo_mode_operations"]);
  // A registered establishment is looked at before the demo sector, so its id gives the prefix.
  enregistrerPoste({ etablissement: { id: "e1", nom: "Chez Aïcha" } } as never);
  expect(noms()).toEqual(["mavek_e1_catalogue", "mavek_e1_operations"]);
  oublierPoste();
  definirModeDemo(true, "restauration");
  expect(noms()).toEqual(["mavek_catalogue", "mavek_operations"]);
});

test("destroying them leaves nothing, blocks included, and tells when it failed", async () => {
  ouvrirBases();
  await baseOperations.bulkDocs([{ _id: "ligne:1" }, { _id: "_local/magasin" }]);
  expect(await detruireBases()).toBe(true);
  ouvrirBases();
  expect((await baseOperations.info()).doc_count).toBe(0);
  await expect(baseOperations.get("_local/magasin")).rejects.toMatchObject({ status: 404 });

  const { destroy } = baseOperations;
  // Only one of the two destructions fails: the result must be false even though the catalogue
  // goes.
  baseOperations.destroy = () => Promise.reject(new Error("bloquée"));
  expect(await detruireBases()).toBe(false);
  // Puts the real method back for the cleanup that follows.
  baseOperations.destroy = destroy;
});

test("several reads that a destruction interrupts are one failure, of which whoever asked for them hears", async () => {
  ouvrirBases();
  const revisions = Object.fromEntries(["ligne:1", "ligne:2", "ligne:3"].map((id) => [id, [`1-${id}`]]));
  // Waits for the opening, so that the destruction meets reads on an open connection.
  await baseOperations.info();
  let finie = false;
  const fin = baseOperations.destroy().finally(() => {
    finie = true;
  });
  const lectures: Promise<boolean>[] = [];
  // Keeps asking until the destruction ends, since the moment at which it cuts a read isn't known.
  // Both handlers are attached at once, turning each outcome into a boolean.
  while (!finie) {
    const lecture = baseOperations.revsDiff(revisions);
    lectures.push(
      lecture.then(
        () => false,
        () => true,
      ),
    );
    await new Promise((suite) => setImmediate(suite));
  }
  await fin;
  // What fails a second time would turn up as an unhandled rejection, and fail the run.
  expect(await Promise.all(lectures)).toContain(true);
});

test("an older application asks for its update when a newer one has changed the databases", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const demande = indexedDB.open("_pouch_mavek_operations", 99);
  await new Promise((suite) => demande.addEventListener("success", suite));
  demande.result.close();
  ouvrirBases();
  await expect(baseOperations.info()).rejects.toThrow("Mettez l’application à jour.");
  // PouchDB can't open this version, so it is deleted directly; left there, it would make later
  // openings under the same name fail.
  indexedDB.deleteDatabase("_pouch_mavek_operations");
});
