/*
 * Checks the two sides of an account's follow-up between tills: the balance a new opening can
 * start from, taken from past closings, and the cashier who holds an account while a session stays
 * open. Both work account by account, so a session that names no account changes nothing.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { comptesSuivisAilleurs, derniersSoldes } from "./soldesOuverture";

test("an opening proposes what the latest closing declared, account by account", () => {
  const { fermetures } = listesEssai({
    fermetures: [
      { creeLe: "2026-01-03T20:00:00.000Z", sessionId: "session:3" },
      { creeLe: "2026-01-02T20:00:00.000Z", sessionId: "session:2", momoSoldes: { mtn: 120_000 } },
      {
        creeLe: "2026-01-01T20:00:00.000Z",
        sessionId: "session:1",
        momoSoldes: { mtn: 90_000 },
        soldesFin: { "moyen:banque": 0 },
      },
    ],
  });
  // The newest closing declares nothing, so mtn keeps the 120 000 of the one before, which
  // replaces 90 000. A declared 0 is a real balance and stays.
  expect(Object.fromEntries(derniersSoldes(fermetures))).toEqual({
    mtn: { montant: 120_000, le: "2026-01-02T20:00:00.000Z" },
    "moyen:banque": { montant: 0, le: "2026-01-01T20:00:00.000Z" },
  });
});

test("an account belongs to the till that declared it until that till closes", () => {
  const sessions = [
    { _id: "session:1", caissierId: "utilisateur:awa" as const, momoDepart: { mtn: 0 } },
    { _id: "session:2", caissierId: "utilisateur:joel" as const, soldesDepart: { "moyen:banque": 5_000 } },
    { _id: "session:3", caissierId: "utilisateur:eric" as const },
  ];
  const ouvertes = listesEssai({ sessions });
  // A starting balance of 0 still reserves mtn, since the keys count and not the amounts.
  expect([...comptesSuivisAilleurs(ouvertes)]).toEqual([
    ["mtn", "utilisateur:awa"],
    ["moyen:banque", "utilisateur:joel"],
  ]);
  const fermee = listesEssai({ sessions, fermetures: [{ sessionId: "session:1" }] });
  expect([...comptesSuivisAilleurs(fermee).keys()]).toEqual(["moyen:banque"]);
});
