import { expect, it } from "vitest";
import type { Session } from "@/core/data/documents/caisse";
import { coupuresMonnaie, suitSoldesTelephones, totalComptage } from "./comptageTiroir";

it("adds up a count by notes and coins", () => {
  const coupures = coupuresMonnaie();
  expect(coupures).toHaveLength(11);
  expect(
    totalComptage(coupures, { "billet-1000": 2.7, "piece-100": -3, "piece-500": 1, "billet-500": 1 }),
  ).toBe(3000);
  const sessions: Partial<Session>[] = [{}, { momoDepart: {} }, { momoDepart: { mtn: 0 } }];
  expect(sessions.map((session) => suitSoldesTelephones(session))).toEqual([false, false, true]);
});
