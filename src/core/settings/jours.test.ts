/*
 * Checks day, week, month and period arithmetic, then the reading of typed days and times, against
 * fixed dates. Today is passed in as an argument where it matters, so no result depends on the
 * machine's clock. Expected values are mostly written out by hand, on the dates where counting
 * goes wrong: leap days, ends of months and years, days before 1970. Working days are instead
 * checked against a slower count over listeJours.
 */
import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import {
  completerSeparateurs,
  decalerJour,
  decalerMois,
  dernierAnniversaire,
  finDeMois,
  joursOuvres,
  lireHeure,
  lireJour,
  listeJours,
  lundiSemaine,
  moisEcoules,
  moisSuivant,
  periodePrecedente,
  periodeRaccourci,
  plusMois,
  type RaccourciPeriode,
} from "./jours";

test("days carry over months, years and leap days", () => {
  expect(decalerJour("2024-03-01", -1)).toBe("2024-02-29");
  expect(decalerJour("2023-12-31", 1)).toBe("2024-01-01");
  expect(finDeMois("2024-02")).toBe("2024-02-29");
  expect(moisSuivant("2025-12")).toBe("2026-01-01");
  // Months are counted as year * 12 + month - 1, so 2024-01 is 24288; 13 less is 24275, which
  // divides back into year 2022 and remainder 11, December.
  expect(decalerMois("2024-01", -13)).toBe("2022-12");
  // The wished day 2023-02-31 doesn't exist; it compares as text after 2023-02-28, so the end of
  // the month is returned.
  expect(plusMois("2023-01-31", 1)).toBe("2023-02-28");
  expect(plusMois("2024-03-31", -1)).toBe("2024-02-29");
});

test("weeks begin on Mondays, and Sundays are no working days", () => {
  // The last day lies before 1970 and has number -1: its rank in the week is 2, a Wednesday, and
  // two days back is the 29th.
  expect((["2024-03-11", "2024-03-17", "1969-12-31"] as const).map(lundiSemaine)).toEqual([
    "2024-03-11",
    "2024-03-11",
    "1969-12-29",
  ]);
  // A whole week, a lone Sunday, a span over several months, and a reversed range, for which both
  // sides must give 0.
  for (const [du, au] of [
    ["2024-03-11", "2024-03-17"],
    ["2024-03-17", "2024-03-17"],
    ["2024-03-05", "2024-05-31"],
    ["2024-03-18", "2024-03-17"],
  ] as const) {
    // Text with a date alone is parsed as UTC, so getUTCDay gives the weekday of that very day in
    // any time zone.
    const sansDimanches = listeJours(du, au).filter((jour) => new Date(jour).getUTCDay() !== 0);
    expect(joursOuvres(du, au)).toBe(sansDimanches.length);
  }
  // The list is cut at 400 days. joursOuvres has no such limit, so ranges compared in the loop
  // above must stay shorter.
  expect(listeJours("2024-01-01", "2030-01-01")).toHaveLength(400);
});

// A month counts once its day number is reached: 31 January to 29 February gives 1 - 1 = 0.
// Reversed days give 0, not a negative count.
test.each<[Jour, Jour, number]>([
  ["2024-01-31", "2024-02-29", 0],
  ["2024-01-31", "2024-03-31", 2],
  ["2024-03-31", "2024-01-31", 0],
])("from %s to %s there are %d whole months", (du, au, mois) => expect(moisEcoules(du, au)).toBe(mois));

// On 2023-03-01, 37 calendar months less the unfinished one make 36, so three years are added and
// the 29th becomes the 28th. Before the first anniversary the day of origin itself comes back.
test.each<[Jour, Jour]>([
  ["2023-03-01", "2023-02-28"],
  ["2024-03-01", "2024-02-29"],
  ["2020-12-31", "2020-02-29"],
])("someone hired on a 29 February has on %s their last anniversary on %s", (jour, anniversaire) =>
  expect(dernierAnniversaire("2020-02-29", jour)).toBe(anniversaire),
);

// Read as of 2027: 85 would be 2085, more than ten years ahead, so it becomes 1985. A trailing
// separator is accepted, a year of one digit is not, and a day missing from the calendar gives
// undefined instead of rolling into the next month.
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
  expect(lireJour(texte, "2027-01-15")).toBe(jour);
});

// In 830 the pattern first takes 83 as the hour, finds no two digits left for the minutes, and
// falls back to 8 and 30. Minutes need both digits, so 12:3 is refused.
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
  // Replays the keys one by one, each time giving the function the text before and after, as a
  // field would; < stands for the erase key.
  const taper = (touches: string) =>
    [...touches].reduce((avant, touche) => {
      const texte = touche === "<" ? avant.slice(0, -1) : avant + touche;
      return completerSeparateurs(texte, avant, "/");
    }, "");
  expect(taper("01082027")).toBe("01/08/2027");
  // Erasing shortens the text, so no separator is added; otherwise the slash after 01/08 would
  // return each time it was removed.
  expect(taper("0108<<<<")).toBe("01");
});

test("shortcuts end today, or cover a whole past period, over the ends of months and years", () => {
  const [dimanche, janvier] = ["2027-02-28", "2027-01-01"] as const;
  // Object.values follows the order in which properties were written, so the periods must be built
  // with du before au.
  const lire = (jour: Jour, ...ids: RaccourciPeriode[]) =>
    ids.map((id) => Object.values(periodeRaccourci(id, jour)).join(" "));
  // On a Sunday the last seven days and the current week are the same span.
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

test("a period is compared with the whole one before it, or with as many days", () => {
  // Both calls get the same shortcut, because the period before depends on the kind of period and
  // not on its dates alone.
  const avant = (id: RaccourciPeriode, jour: Jour) =>
    Object.values(periodePrecedente(id, periodeRaccourci(id, jour))).join(" ");
  // A period under way is compared with a whole one: on Monday 10 March the week has a single day,
  // yet the full week from 3 to 9 March is expected.
  expect([
    avant("jour", "2025-03-01"),
    avant("semaine", "2025-03-10"),
    avant("mois", "2025-03-15"),
    avant("moisDernier", "2025-03-15"),
    avant("trimestre", "2025-02-20"),
    avant("annee", "2025-03-15"),
    avant("anneeDerniere", "2025-03-15"),
  ]).toEqual([
    "2025-02-28 2025-02-28",
    "2025-03-03 2025-03-09",
    "2025-02-01 2025-02-28",
    "2025-01-01 2025-01-31",
    "2024-10-01 2024-12-31",
    "2024-01-01 2024-12-31",
    "2023-01-01 2023-12-31",
  ]);
  // Ten free days are compared with the ten that end on the eve of the first.
  const libre = { du: "2025-03-01", au: "2025-03-10" } as const;
  expect(periodePrecedente("libre", libre)).toEqual({ du: "2025-02-19", au: "2025-02-28" });
});
