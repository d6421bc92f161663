/*
 * Checks the reading of typed days and times, the separators added while typing, and the ranges of
 * period shortcuts. Every reference day is passed in, so results don't depend on the clock.
 */
import { expect, test } from "vitest";
import { periodeRaccourci, type RaccourciPeriode } from "./periodes";
import { completerSeparateurs, lireHeure, lireJour } from "./saisieDates";

test.each([
  ["1/8/27", "2027-08-01"],
  ["01.08.2027", "2027-08-01"],
  ["010827", "2027-08-01"],
  ["2027-08-01", "2027-08-01"],
  ["3/2", "2027-02-03"],
  ["3/2/", "2027-02-03"],
  ["14/07/85", "1985-07-14"],
  ["29/2/28", "2028-02-29"],
  ["29/2/27", undefined],
  ["31/4", undefined],
  ["12/13/2027", undefined],
  ["1/8/2", undefined],
  ["demain", undefined],
])("the day %s is read as %s", (texte, jour) => {
  // With 2027 as the current year, 85 would give 2085, beyond 2037, hence 1985. The day comes
  // first, so 12/13 isn't swapped into a valid date.
  expect(lireJour(texte, "2027-01-15")).toBe(jour);
});

test.each([
  ["8", "08:00"],
  ["8h", "08:00"],
  ["8h30", "08:30"],
  ["830", "08:30"],
  ["20:15", "20:15"],
  ["24:00", undefined],
  ["12:60", undefined],
  ["12:3", undefined],
])("the time %s is read as %s", (texte, heure) => {
  expect(lireHeure(texte)).toBe(heure);
});

test("a numeric keypad writes whole dates, and erases them", () => {
  // Replays keys one by one, `<` erasing the last character, since the function compares each text
  // with the one before.
  const taper = (touches: string) =>
    [...touches].reduce((avant, touche) => {
      const texte = touche === "<" ? avant.slice(0, -1) : avant + touche;
      return completerSeparateurs(texte, avant, "/");
    }, "");
  expect(taper("01082027")).toBe("01/08/2027");
  // Erasing shortens the text, so "01/" becomes "01" and the slash doesn't come back.
  expect(taper("0108<<<<")).toBe("01");
});

test("shortcuts end today, or cover a whole past period, over the ends of months and years", () => {
  // A Sunday, the last day of its week, and a Friday whose week began the year before.
  const [dimanche, janvier] = ["2027-02-28", "2027-01-01"];
  const lire = (jour: string, ...ids: RaccourciPeriode[]) =>
    ids.map((id) => Object.values(periodeRaccourci(id, jour)).join(" "));
  expect(lire(dimanche, "7", "semaine", "semaineDerniere", "mois", "trimestre")).toEqual([
    "2027-02-22 2027-02-28",
    "2027-02-22 2027-02-28",
    "2027-02-15 2027-02-21",
    "2027-02-01 2027-02-28",
    "2027-01-01 2027-02-28",
  ]);
  expect(lire(janvier, "hier", "semaine", "moisDernier", "annee", "anneeDerniere")).toEqual([
    "2026-12-31 2026-12-31",
    "2026-12-28 2027-01-01",
    "2026-12-01 2026-12-31",
    "2027-01-01 2027-01-01",
    "2026-01-01 2026-12-31",
  ]);
});
