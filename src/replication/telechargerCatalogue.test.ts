/*
 * Runs a first catalogue copy against a real server started in the test, and breaks it by
 * replacing the global fetch. The same databases go through a cut, a reopening, a busy server and
 * a full copy, so each step relies on the state left by the one before.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, it, vi } from "vitest";
import { baseCatalogue, ouvrirBases } from "@/core/data/bases";
import { enregistrerPoste } from "@/core/device/poste";
import { demarrerServeur } from "../../server/serveur";
import { catalogueIncomplet, telechargerCatalogue } from "./telechargerCatalogue";

afterEach(() => vi.unstubAllGlobals());

it("stays incomplete after a cut, also for a page loaded since, until the rest has come", async () => {
  const serveur = await demarrerServeur();
  const id = serveur.plateforme.etat.etablissements[0]!.id;
  const surServeur = serveur.plateforme.catalogue(id);
  // With batches of 50, 120 products need at least three, so a cut at the second leaves a real
  // part missing.
  surServeur.ecrire(Array.from({ length: 120 }, (_, n) => ({ _id: `produit:p${n}`, type: "produit" })));
  enregistrerPoste({
    api: serveur.adresse,
    ...serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse),
  } as never);
  ouvrirBases();
  expect(await catalogueIncomplet()).toBe(true);

  // Kept before the stub is set, since the stub would otherwise call itself.
  const reseau = fetch;
  let lots = 0;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit) => {
    // Only bulk reads are counted: the first passes, the second fails.
    if (adresse.includes("_bulk_get") && ++lots > 1) throw new TypeError("Failed to fetch");
    return reseau(adresse, options);
  });
  await expect(telechargerCatalogue()).rejects.toThrow();
  // Exactly the one batch that got through.
  expect((await baseCatalogue.info()).doc_count).toBe(50);
  ouvrirBases();
  expect(await catalogueIncomplet()).toBe(true);

  // Whoever waits is told what ails it: the server, not their connection.
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit) =>
    adresse.includes("_changes") ? new Response("Busy", { status: 503 }) : reseau(adresse, options),
  );
  await expect(telechargerCatalogue()).rejects.toMatchObject({ status: 503 });

  vi.unstubAllGlobals();
  await telechargerCatalogue();
  expect((await baseCatalogue.info()).doc_count).toBe(surServeur.ids().length);
  expect(await catalogueIncomplet()).toBe(false);
  await serveur.arreter();
});
