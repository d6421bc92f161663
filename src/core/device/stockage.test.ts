/*
 * Plays a power cut and a silent disk against the two places where a key is kept: localStorage,
 * and the copy that garderCle writes beside it. rendreCles compares their marks and restores from
 * the copy only when its mark is ahead.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, it, vi } from "vitest";
import { ecrireCle, garderCle, lireCle, rendreCles } from "./stockage";

beforeEach(() => localStorage.clear());

it("gives the storage back what a power cut took from it", async () => {
  await garderCle("panier", "3 articles");
  await garderCle("poste", "caisse 1");
  // The mark stands at 2 after two changes and is saved with the rest. The three changes that
  // follow bring it to 5; without the old mark put back, rendreCles would find 5 on both sides and
  // restore nothing.
  const surDisque = ["panier", "poste", "mavek_marque"].map((cle) => [cle, lireCle(cle)] as const);
  await Promise.all([garderCle("panier", null), garderCle("poste", "caisse 2"), garderCle("tarif", "5 %")]);

  for (const [cle, valeur] of surDisque) ecrireCle(cle, valeur);
  ecrireCle("tarif", null);
  await rendreCles();
  expect(["panier", "poste", "tarif"].map(lireCle)).toEqual([null, "caisse 2", "5 %"]);

  // Another window that starts meanwhile finds what this one is about to write.
  const ecriture = garderCle("poste", "caisse 3");
  // garderCle has already written the value and mark 6 to localStorage before its first wait, so
  // the copy can't be ahead and nothing older overwrites it.
  await rendreCles();
  expect(lireCle("poste")).toBe("caisse 3");
  await ecriture;
});

it("waits no longer for a disk that never answers, or refuses, than anybody can", async () => {
  vi.resetModules();
  const { changerValeurCommune } = await import("./valeurCommune");
  const page = await import("./stockage");
  vi.useFakeTimers();
  // The request returned here never fires an event, which is how a disk that never answers looks.
  const ouvrir = vi.spyOn(indexedDB, "open").mockReturnValue({} as IDBOpenDBRequest);
  const attendus = [page.rendreCles(), page.garderCle("poste", "caisse 4")];
  // The expectation is attached before time moves on, so the rejection finds a handler. The two
  // calls above must be fulfilled all the same.
  const numero = expect(changerValeurCommune("numero", () => "1")).rejects.toThrow("does not answer");
  await vi.advanceTimersByTimeAsync(10_000);
  await Promise.all([...attendus, numero]);
  ouvrir.mockRestore();
  vi.useRealTimers();
  // The failure isn't remembered: the same module opens the database again once it answers.
  expect(await changerValeurCommune("numero", () => "2")).toBe("2");
});
