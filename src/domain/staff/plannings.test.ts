/*
 * Pins down how a week's plan is edited and read: unsaved changes are laid over the saved slots, a
 * copied week is itself a set of such changes, and slot lengths and lateness are worked out across
 * midnight. Expected weeks are short strings in list order, so the order of the slots is tested
 * too.
 */
import { expect, test } from "vitest";
import type { Creneau } from "@/core/data/documents/personnel";
import {
  avecChangements,
  type ChangementsPlanning,
  changePlanning,
  copierSemaine,
  dureeCreneau,
  minutesDeRetard,
} from "./plannings";

const creneau = (employeId: string, jour: `${number}`, debut = "08:00", poste?: string): Creneau => ({
  employeId,
  jour: `2026-06-${jour}`,
  debut,
  fin: "16:00",
  poste,
});
const lire = (creneaux: ReturnType<typeof avecChangements>) =>
  creneaux.map(({ employeId, jour, debut }) => `${employeId} ${jour.slice(8)} ${debut}`);

test("what somebody plans stays while another manager saves the same week", () => {
  const changements: ChangementsPlanning = new Map([
    ["awa 2026-06-01", creneau("awa", "01", "10:00")],
    ["bob 2026-06-02", null],
  ]);
  const avant = [creneau("awa", "01"), creneau("bob", "02")];
  expect(lire(avecChangements(avant, changements))).toEqual(["awa 01 10:00"]);
  const apres = [...avant, creneau("zoe", "03")];
  // Untouched slots come first and changed ones are appended, hence Zoe before Awa.
  expect(lire(avecChangements(apres, changements))).toEqual(["zoe 03 08:00", "awa 01 10:00"]);
  expect(changePlanning(apres, changements)).toBe(true);
  // Bob's null meets no saved slot, which counts as no change.
  expect(changePlanning([creneau("awa", "01", "10:00")], changements)).toBe(false);
});

test("a week copied from the one before replaces what was planned", () => {
  const semaine = [creneau("awa", "08"), creneau("bob", "09")];
  // Awa's null for the 8th is overwritten by her copied slot, while Bob's stays and frees the 9th.
  const copie = copierSemaine(semaine, [creneau("awa", "01", "10:00", "Bar"), creneau("zoe", "02")]);
  expect(lire(avecChangements(semaine, copie))).toEqual(["awa 08 10:00", "zoe 09 08:00"]);
  expect(changePlanning(avecChangements(semaine, copie), copie)).toBe(false);
});

test("a slot whose end isn't after its start runs past midnight", () => {
  const duree = (debut: string, fin: string) => dureeCreneau({ debut, fin }) / 60;
  expect([duree("18:00", "02:00"), duree("22:00", "06:00"), duree("08:00", "16:30")]).toEqual([8, 8, 8.5]);
});

// At 00:30 the slot ending at 02:00 still runs, so the arrival falls on the next morning: 1440 +
// 30 - 1080 = 390. At 03:00 it is over, so the time is read on the slot's own day, before 18:00,
// and gives 0.
test.each([
  ["18:00", "02:00", 18 * 60 + 20, 20],
  ["18:00", "02:00", 30, 390],
  ["18:00", "02:00", 3 * 60, 0],
  ["08:00", "16:00", 7 * 60, 0],
])("planned from %s to %s, somebody who comes after %i minutes is %i late", (debut, fin, heure, retard) => {
  expect(minutesDeRetard({ ...creneau("awa", "01", debut), fin }, heure)).toBe(retard);
});
