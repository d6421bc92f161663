/*
 * Runs `installerDemo` against databases opened in demonstration mode, and destroys them after
 * each test. The cases cover calls that overlap, a write that fails halfway and a trade that the
 * application does not know. Writes are watched or broken through `bulkDocs`, the method that the
 * installation's batches end up in.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { PIN_DEMO, verifierPin } from "@/core/device/codePin";
import { definirModeDemo } from "@/core/device/poste";
import { lireCatalogueParType } from "@/writers/ecriture";
import { installerDemo } from "./installerDemo";

beforeEach(() => {
  definirModeDemo(true, "evenementiel");
  ouvrirBases();
});
afterEach(async () => {
  // Before the databases are destroyed, so that this works with the real methods.
  vi.restoreAllMocks();
  await detruireBases();
});

/**
 * Number of documents in the catalogue, then in the operations.
 */
const contenu = async () =>
  Promise.all([baseCatalogue, baseOperations].map(async (base) => (await base.info()).doc_count));

it("installs once, whoever asks meanwhile or later, and lets everybody in with the code of the demonstration", async () => {
  const ecrire = vi.spyOn(baseOperations, "bulkDocs");
  // The second call gets the promise of the first. The third comes once that is settled, finds the
  // staff and returns without writing.
  await Promise.all([installerDemo(), installerDemo()]);
  await installerDemo();
  expect(ecrire).toHaveBeenCalledTimes(1);
  const equipe = await lireCatalogueParType<Utilisateur>("utilisateur");
  expect(equipe.length).toBeGreaterThan(3);
  for (const { sel, pinHash } of equipe) expect(await verifierPin(PIN_DEMO, sel, pinHash)).toBe(true);
});

// `ecriture` is the rank of the write that fails, counted over both databases in the order of the
// installer; `ecrits` is how many of its documents still get in. With 0 for the staff, everything
// but the staff is there.
it.each([
  { moment: "the history", ecriture: 1, ecrits: 40 },
  { moment: "the catalogue", ecriture: 2, ecrits: 5 },
  { moment: "the staff", ecriture: 3, ecrits: 0 },
])("starts clean after a failure while writing $moment", async ({ ecriture, ecrits }) => {
  let appels = 0;
  for (const base of [baseOperations, baseCatalogue]) {
    // Taken before the spy replaces it, otherwise the mock would call itself.
    const ecrire = base.bulkDocs.bind(base);
    vi.spyOn(base, "bulkDocs").mockImplementation((async (documents: never[]) => {
      // The counter is shared by both databases. Earlier writes go through whole; this one and any
      // later one write a part, then fail.
      if (++appels < ecriture) return ecrire(documents);
      await ecrire(documents.slice(0, ecrits));
      throw new Error("Plus de place");
    }) as never);
  }
  await expect(installerDemo()).rejects.toThrow("Plus de place");

  vi.restoreAllMocks();
  // The next day: nothing of the first try may stay beside the second.
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 86_400_000);
  ouvrirBases();
  await installerDemo();
  const apres = await contenu();
  // A clean installation on the same pretended day gives the count to expect; a leftover of the
  // first try would make the other one higher.
  await detruireBases();
  ouvrirBases();
  await installerDemo();
  expect(apres).toEqual(await contenu());
});

it("falls back to the restaurant when the stored trade is none of the table", async () => {
  // Replaces the trade chosen before each test, hence the databases opened again.
  definirModeDemo(true, "inconnu");
  ouvrirBases();
  await installerDemo();
  expect(await baseCatalogue.get("parametres:etablissement")).toMatchObject({ secteur: "restauration" });
});
