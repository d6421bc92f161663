import "./navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { majDecalage } from "@/core/device/horloge";
import { baseOperations, detruireBases, ouvrirBases } from "./bases";
import {
  ecrireDocument,
  ecrireDocuments,
  estConflit,
  journaliser,
  journaliserApres,
  nomAppareil,
  nouvelId,
} from "./ecrireDocument";

beforeEach(ouvrirBases);
afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  await detruireBases();
});

const journal = async () =>
  (
    await baseOperations.allDocs<{ action: string }>({
      include_docs: true,
      startkey: "audit:",
      endkey: "audit:￰",
    })
  ).rows;

test("a document is stamped here, and an id is written once", async () => {
  const fait = {
    _id: "cloture:commande:1",
    type: "cloture",
    creeLe: "2001-01-01T00:00:00.000Z",
    appareil: "autre",
  };
  const ecrit = await ecrireDocument(baseOperations, fait);
  expect(Math.abs(Date.parse(ecrit.creeLe) - Date.now())).toBeLessThan(5_000);
  expect(ecrit.appareil).toMatch(/^app-[0-9a-f]{8}$/);
  expect(nomAppareil()).toBe(ecrit.appareil);

  const second = await ecrireDocument(baseOperations, { ...fait, parId: "utilisateur:2" }).catch(
    (erreur) => erreur,
  );
  expect(estConflit(second)).toBe(true);
  expect(await baseOperations.get(fait._id)).toMatchObject(ecrit);
});

test("documents written together share their instant; those already recorded stay as they are", async () => {
  const ligne = { _id: "ligne:1", type: "ligne", qte: 1 };
  await ecrireDocument(baseOperations, ligne);
  const ecrits = await ecrireDocuments(baseOperations, [
    { ...ligne, qte: 9 },
    { _id: "ligne:2", type: "ligne", qte: 2 },
    { _id: "ligne:3", type: "ligne", qte: 3 },
  ]);
  expect(ecrits.map(({ _id }) => _id)).toEqual(["ligne:2", "ligne:3"]);
  expect(new Set(ecrits.map(({ creeLe }) => creeLe)).size).toBe(1);
  expect(await baseOperations.get("ligne:1")).toMatchObject({ qte: 1 });
});

test("a journal entry has the device's instant in its id and the corrected one in creeLe", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2026-03-04T10:00:00.000Z") });
  majDecalage("2026-03-04T10:02:00.000Z", Date.now(), Date.now());
  await journaliser("utilisateur:1", "caisse.ouverture");
  majDecalage("2026-03-04T10:00:00.000Z", Date.now(), Date.now());
  const [entree] = await journal();
  expect(entree?.id).toMatch(/^audit:2026-03-04T10:00:00\.000Z:[0-9a-f]{8}$/);
  expect(entree?.doc).toMatchObject({
    detail: "",
    parId: "utilisateur:1",
    creeLe: "2026-03-04T10:02:00.000Z",
  });
});

test("after a stored fact, the journal is tried twice and never fails its writer", async () => {
  const put = vi.spyOn(baseOperations, "put").mockRejectedValueOnce(new Error("disque plein"));
  await journaliserApres("utilisateur:1", "commande.ouverture", "Table 4");
  expect((await journal()).map(({ doc }) => doc?.action)).toEqual(["commande.ouverture"]);

  put.mockRejectedValue(new Error("disque plein"));
  await journaliserApres("utilisateur:1", "commande.ouverture", "Table 5");
  await expect(journaliser("utilisateur:1", "commande.ouverture")).rejects.toThrow("disque plein");
  expect(await journal()).toHaveLength(1);
});

test("ids are version 4 UUIDs, with or without the platform's generator", () => {
  const forme = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;
  expect(nouvelId()).toMatch(forme);
  vi.stubGlobal("crypto", { getRandomValues: (octets: Uint8Array) => octets.fill(0xff) });
  expect(nouvelId()).toMatch(forme);
});
