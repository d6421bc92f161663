/*
 * Writes through the functions of `ecrireDocument` into databases opened for each test and
 * destroyed after it, then reads back what was kept. Spies on the database stage failures, and a
 * faked Date moves the clock. The last instant given out stays in the module from one test to the
 * next, so a stamp can depend on an earlier test unless the clocks lie far apart.
 */
import "./navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { majDecalage } from "@/core/device/horloge";
import { baseOperations, detruireBases, ouvrirBases } from "./bases";
import type { StatutPreparation } from "./documents/ventes";
import {
  ecrireDocument,
  ecrireDocuments,
  entree,
  estConflit,
  journaliser,
  journaliserApres,
  nomAppareil,
  nouvelId,
  tirerId,
} from "./ecrireDocument";

beforeEach(ouvrirBases);
afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  await detruireBases();
});

/**
 * Journal ids are `audit:` and then the device's instant, so this key range finds them alone, in
 * that clock's order.
 */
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
    commandeId: "commande:1",
    creeLe: "2001-01-01T00:00:00.000Z",
    appareil: "autre",
  } as const;
  const ecrit = await ecrireDocument(baseOperations, fait);
  expect(Math.abs(Date.parse(ecrit.creeLe) - Date.now())).toBeLessThan(5_000);
  expect(ecrit.appareil).toMatch(/^app-[0-9a-f]{8}$/);
  expect(nomAppareil()).toBe(ecrit.appareil);

  // The other `parId` would show in the stored document if the second write had replaced the
  // first.
  const second = await ecrireDocument(baseOperations, { ...fait, parId: "utilisateur:2" }).catch(
    (erreur) => erreur,
  );
  expect(estConflit(second)).toBe(true);
  expect(await baseOperations.get(fait._id)).toMatchObject(ecrit);
});

test("documents written together share their instant; those already recorded stay as they are", async () => {
  const etat = (n: number, statut: StatutPreparation) =>
    ({ _id: `etat:${n}`, type: "etat", ligneId: "ligne:1", statut }) as const;
  await ecrireDocument(baseOperations, etat(1, "preparation"));
  // `etat:1` is taken: its new status is refused without failing the call, and only the other two
  // come back.
  const ecrits = await ecrireDocuments([etat(1, "servie"), etat(2, "prete"), etat(3, "servie")]);
  expect(ecrits.map(({ _id }) => _id)).toEqual(["etat:2", "etat:3"]);
  expect(new Set(ecrits.map(({ creeLe }) => creeLe)).size).toBe(1);
  expect(await baseOperations.get("etat:1")).toMatchObject({ statut: "preparation" });
});

test("what follows an act is later, though the clock stood still or was just adjusted; one that was wrong is put right", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2031-03-04T10:00:00.000Z") });
  const instants: string[] = [];
  // The steps back add up. The first four writes get 10:00:00.000, .001, .002 and .003, the last
  // two with the clock at 09:59:57. A further day back reaches `SAUT_HORLOGE`, so the fifth takes
  // the clock as it is.
  for (const recul of [0, 0, 3_000, 0, 86_400_000]) {
    vi.setSystemTime(Date.now() - recul);
    const { creeLe } = await ecrireDocument(baseOperations, {
      _id: tirerId("etat"),
      type: "etat",
      ligneId: "ligne:1",
      statut: "prete",
    });
    instants.push(creeLe);
  }
  // The Set drops repeats and the sort follows time, so both a tie and a step back would fail
  // here.
  expect(instants.slice(0, 4)).toEqual([...new Set(instants.slice(0, 4))].sort());
  expect(instants.at(-1)).toBe("2031-03-03T09:59:57.000Z");
});

test("an act and what the journal says of it are one write; a second try tells nothing twice", async () => {
  const cloture = { _id: "cloture:commande:1", type: "cloture", commandeId: "commande:1" } as const;
  const ecrire = vi.spyOn(baseOperations, "bulkDocs").mockRejectedValueOnce(new Error("page fermée"));
  // Each try makes its entry anew with another id, so no conflict could stop a double; finding the
  // closure already recorded does.
  const tenter = () => ecrireDocuments([cloture], entree("utilisateur:1", "commande.cloture", "Table 4"));
  await expect(tenter()).rejects.toThrow("page fermée");
  expect(await journal()).toEqual([]);
  await tenter();
  await tenter();
  expect((await journal()).map(({ doc }) => doc?.action)).toEqual(["commande.cloture"]);
  // Closure and entry in the failed try and in the next, then the closure alone, whose conflict is
  // passed over.
  expect(ecrire.mock.calls.map(([documents]) => documents.length)).toEqual([2, 2, 1]);
});

test("a journal entry has the device's instant in its id and the corrected one in creeLe", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2026-03-04T10:00:00.000Z") });
  majDecalage("2026-03-04T10:02:00.000Z", Date.now(), Date.now());
  await journaliser("utilisateur:1", "caisse.ouverture");
  // The same instant on both sides takes the two-minute correction out again.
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

  // From here on each put fails: `journaliserApres` gives up quietly after two, while
  // `journaliser` passes the error on.
  put.mockRejectedValue(new Error("disque plein"));
  await journaliserApres("utilisateur:1", "commande.ouverture", "Table 5");
  await expect(journaliser("utilisateur:1", "commande.ouverture")).rejects.toThrow("disque plein");
  expect(await journal()).toHaveLength(1);
});

test("ids are version 4 UUIDs, with or without the platform's generator", () => {
  const forme = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;
  expect(nouvelId()).toMatch(forme);
  // No `randomUUID` here, so the bytes are drawn and marked by hand: from 0xff, byte 6 becomes
  // 0x4f and byte 8 becomes 0xbf.
  vi.stubGlobal("crypto", { getRandomValues: (octets: Uint8Array) => octets.fill(0xff) });
  expect(nouvelId()).toMatch(forme);
});
