/*
 * Checks which warning comes out for a given gap and last operation, against a fixed present so
 * that the day of the run doesn't matter.
 */
import { expect, it } from "vitest";
import { alerteHorloge } from "./alerteHorloge";

const MINUTE = 60_000;
const maintenant = Date.parse("2026-03-04T10:00:00Z");
/**
 * Negative minutes lie ahead: `ilYA(-1440)` is 24 hours later, 5 March at 10:00 UTC, hence the
 * "05.03" expected below.
 */
const ilYA = (minutes: number) => new Date(maintenant - minutes * MINUTE).toISOString();

it.each([
  ["agrees with the server", 0, undefined, undefined],
  ["is three minutes late", 3 * MINUTE, undefined, "L’heure de cet appareil retarde de 3 minutes."],
  ["is three minutes early", -3 * MINUTE, ilYA(-60), "L’heure de cet appareil avance de 3 minutes."],
  ["is earlier than the last thing done here", 0, ilYA(-1440), /dernière opération date du 05.03/],
  ["is the time of the last thing done here", 0, ilYA(-1), undefined],
  ["is later", 0, ilYA(1440), undefined],
])("warns when the time of the device %s", (_, decalage, acte, attendu) => {
  const constat = alerteHorloge(decalage, maintenant, acte)?.constat;
  if (attendu === undefined) expect(constat).toBeUndefined();
  else expect(constat).toMatch(attendu);
});
