/*
 * Checks that the month of a prescription is decided by local midnight and not by UTC.
 * Africa/Douala is one hour ahead of UTC all year, so each month starts there at 23:00 UTC on the
 * day before.
 */
import { expect, test } from "vitest";
import type { Mois } from "@/core/data/documents/formes";
import { listesEssai } from "@/core/data/listesEssai";
import { ordonnancesDuMois } from "./ordonnancier";

test("a month of the register begins at midnight where the pharmacy is", () => {
  const { ordonnances } = listesEssai({
    ordonnances: [
      { numero: "premier février", creeLe: "2027-01-31T23:10:00.000Z" },
      { numero: "nouvel an", creeLe: "2026-12-31T23:30:00.000Z" },
      { numero: "janvier", creeLe: "2027-01-10T10:00:00.000Z" },
      { numero: "décembre", creeLe: "2026-12-31T22:59:59.000Z" },
    ],
  });
  const duMois = (mois: Mois) =>
    ordonnancesDuMois(ordonnances, mois, "Africa/Douala").map(({ numero }) => numero);
  // 23:30 UTC on 31 December is already 00:30 on 1 January in Douala, while 22:59:59 is still
  // December. The input is unordered, so this also checks the sorting.
  expect(duMois("2027-01")).toEqual(["nouvel an", "janvier"]);
  expect(duMois("2026-12")).toEqual(["décembre"]);
  expect(duMois("2027-02")).toEqual(["premier février"]);
});
