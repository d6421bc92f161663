/*
 * Checks how a count of notes and coins adds up in a currency's smallest unit, and what makes a
 * session follow its phone balances.
 */
import { expect, it } from "vitest";
import type { Session } from "@/core/data/documents/caisse";
import { billetsEtPieces, resoudreDevise } from "@/core/settings/devises";
import { suitSoldesTelephones, totalComptage } from "./comptageTiroir";

it("adds up a count by notes and coins", () => {
  const coupures = billetsEtPieces(resoudreDevise("XAF"));
  expect(coupures).toHaveLength(11);
  // Counts are cut to whole pieces and never go below 0: 2.7 notes give 2000, -3 coins give
  // nothing, and each kind of 500 adds 500.
  expect(
    totalComptage(coupures, { "billet-1000": 2.7, "piece-100": -3, "piece-500": 1, "billet-500": 1 }),
  ).toBe(3000);
  // In centavos, where the note and the coin of 20 are one value and two counts.
  const meticais = { "billet-2000": 3, "piece-1000": 2, "piece-500": 7 };
  expect(totalComptage(billetsEtPieces(resoudreDevise("MZN")), meticais)).toBe(6000 + 2000 + 3500);
  // The key alone decides: a phone that opened at 0 is followed.
  const sessions: Partial<Session>[] = [{}, { momoDepart: {} }, { momoDepart: { mtn: 0 } }];
  expect(sessions.map((session) => suitSoldesTelephones(session))).toEqual([false, false, true]);
});
