/*
 * Reads a whole feed from a real test server through a network that keeps failing, and checks that
 * each document arrives exactly once. The stubbed `fetch` throws as a browser does when a line
 * drops, so the reader has to retry from its last sequence with smaller pages.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { enregistrerPoste } from "@/core/device/poste";
import { demarrerServeur, type Serveur } from "../../server/serveur";
import { baseDistante } from "./baseDistante";
import { parcourirFil } from "./fil";

let serveur: Serveur;
let id: string;

beforeEach(async () => {
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
  const poste = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  enregistrerPoste({ api: serveur.adresse, ...poste } as never);
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await serveur.arreter();
});

/** A line that carries so many characters between two cuts; counts what the device received. */
function couperTousLes(capacite: number) {
  const reseau = fetch;
  let reste = capacite;
  const ligne = { portes: 0, coupures: 0 };
  vi.stubGlobal("fetch", async (...requete: Parameters<typeof fetch>) => {
    const reponse = await reseau(...requete);
    const taille = (await reponse.clone().text()).length;
    ligne.portes += Math.min(reste, taille);
    // A response larger than what is left is lost whole, and the next one starts with the full
    // capacity again.
    reste -= taille;
    if (reste >= 0) return reponse;
    reste = capacite;
    ligne.coupures++;
    throw new TypeError("Failed to fetch");
  });
  return ligne;
}

it.each([
  ["ids of a month", false, 10_000],
  ["documents of an evening", true, 1_500],
])("reads the %s through a line that is cut all the time, each once", async (_, documents, nombre) => {
  // With 600 characters each, 1,500 documents make over 900,000, more than four times the 200,000
  // that pass between two cuts.
  const detail = "x".repeat(600);
  serveur.plateforme
    .operations(id)
    .recevoir(Array.from({ length: nombre }, (_, n) => ({ _id: `cloture:${n}`, _rev: "1-abc", detail })));
  // Just the timers are faked: the reader's two-second pause after a cut takes four polls of 500
  // ms, while the requests stay real.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const ligne = couperTousLes(200_000);
  const lus: string[] = [];
  let fini = false;
  const lecture = (async () => {
    for await (const { results } of parcourirFil(baseDistante(`${id}_operations`), { depuis: 0, documents }))
      lus.push(...results.map((un) => un.id));
  })().finally(() => {
    fini = true;
  });
  await expect.poll(() => vi.advanceTimersByTimeAsync(500).then(() => fini)).toBe(true);
  await lecture;
  expect(lus).toHaveLength(nombre);
  expect(new Set(lus).size).toBe(nombre);
  expect(ligne.coupures).toBeGreaterThan(2);
});
