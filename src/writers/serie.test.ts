/*
 * Checks that a long run of changes can be interrupted and resumed without losing or repeating an
 * element, and that the session outlives the inactivity delay while the run lasts, but no longer.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test, vi } from "vitest";
import { erreurHorsLigne } from "@/core/device/appelServeur";
import { connecter, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { verrouillageInactivite } from "@/core/device/verrouillageInactivite";
import { RefusGestion } from "@/domain/catalogue/gestion/regle";
import { creerSerie } from "./serie";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a long run passes over what is refused, stops when nobody answers and goes on from there", async () => {
  let enLigne = 3;
  const faits: number[] = [];
  const serie = creerSerie([1, 2, 3, 4, 5, 6, 7, 8], async (n) => {
    if (n === 2) throw new RefusGestion("Code déjà utilisé.");
    // Elements 1, 3 and 4 use up the three answers; 2 is refused before it counts. From 5 on the
    // network is gone.
    if (enLigne-- <= 0) throw erreurHorsLigne();
    faits.push(n);
  });
  await expect(serie.mener()).rejects.toMatchObject({ code: "hors_ligne" });
  expect(serie.etat.getState()).toMatchObject({ total: 8, faits: 3, refuses: [{ element: 2 }] });
  enLigne = 100;
  await serie.mener();
  // The second run does 5 to 8 only: 2 stays refused and what was done isn't done again. Sorted,
  // since several elements run side by side.
  expect(faits.sort()).toEqual([1, 3, 4, 5, 6, 7, 8]);
});

test("whoever waits for a long run stays signed in", async () => {
  vi.useFakeTimers();
  vi.stubGlobal("window", new EventTarget());
  connecter({ _id: "utilisateur:awa", actif: true } as never);
  const arreter = verrouillageInactivite(5);
  const serie = creerSerie([1, 2, 3], () => new Promise((finir) => setTimeout(finir, 6 * 60_000)));
  const fin = serie.mener();
  // The three elements run together, so six minutes end them all, one more than the five of the
  // lock.
  await vi.advanceTimersByTimeAsync(6 * 60_000);
  await fin;
  expect(sessionUtilisateur.getState().utilisateur?._id).toBe("utilisateur:awa");
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  expect(sessionUtilisateur.getState().utilisateur).toBeNull();
  arreter();
});
