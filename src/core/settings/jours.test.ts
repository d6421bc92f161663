import { expect, test } from "vitest";
import {
  decalerJour,
  decalerMois,
  dernierAnniversaire,
  finDeMois,
  joursOuvres,
  listeJours,
  lundiSemaine,
  moisEcoules,
  moisSuivant,
  plusMois,
} from "./jours";

test("days carry over months, years and leap days", () => {
  expect(decalerJour("2024-03-01", -1)).toBe("2024-02-29");
  expect(decalerJour("2023-12-31", 1)).toBe("2024-01-01");
  expect(finDeMois("2024-02")).toBe("2024-02-29");
  expect(moisSuivant("2025-12")).toBe("2026-01-01");
  expect(decalerMois("2024-01", -13)).toBe("2022-12");
  expect(plusMois("2023-01-31", 1)).toBe("2023-02-28");
  expect(plusMois("2024-03-31", -1)).toBe("2024-02-29");
});

test("weeks begin on Mondays, and Sundays are no working days", () => {
  expect(["2024-03-11", "2024-03-17", "1969-12-31"].map(lundiSemaine)).toEqual([
    "2024-03-11",
    "2024-03-11",
    "1969-12-29",
  ]);
  for (const [du, au] of [
    ["2024-03-11", "2024-03-17"],
    ["2024-03-17", "2024-03-17"],
    ["2024-03-05", "2024-05-31"],
    ["2024-03-18", "2024-03-17"],
  ] as const) {
    const sansDimanches = listeJours(du, au).filter((jour) => new Date(jour).getUTCDay() !== 0);
    expect(joursOuvres(du, au)).toBe(sansDimanches.length);
  }
  expect(listeJours("2024-01-01", "2030-01-01")).toHaveLength(400);
  expect(listeJours("", "2030-01-01")).toEqual([]);
});

test.each([
  ["2024-01-31", "2024-02-29", 0],
  ["2024-01-31", "2024-03-31", 2],
  ["2024-03-31", "2024-01-31", 0],
])("from %s to %s there are %d whole months", (du, au, mois) => expect(moisEcoules(du, au)).toBe(mois));

test.each([
  ["2023-03-01", "2023-02-28"],
  ["2024-03-01", "2024-02-29"],
  ["2020-12-31", "2020-02-29"],
])("someone hired on a 29 February has on %s their last anniversary on %s", (jour, anniversaire) =>
  expect(dernierAnniversaire("2020-02-29", jour)).toBe(anniversaire),
);
