/*
 * Pins down the round steps and the top of an axis, its graduations, and the short form of large
 * numbers.
 */
import { expect, test } from "vitest";
import { echelleAxe, graduationsDe, nombreCompact } from "./echelleAxe";

// A quarter of 9 is 2.25: the step is 2.5, or 5 where only whole numbers will do.
test.each([
  [0, false, 1, 4],
  [37, false, 10, 40],
  [9, false, 2.5, 10],
  [9, true, 5, 10],
  [3, true, 1, 3],
  [101, false, 50, 150],
  [0.4, false, 0.1, 0.4],
])("an axis up to %d (whole numbers: %s) goes by %d to %d", (maximum, entiers, pas, haut) => {
  const echelle = echelleAxe(maximum, 4, entiers);
  // Steps such as 0.1 aren't exact in binary, hence a close match.
  expect(echelle.pas).toBeCloseTo(pas);
  expect(echelle.haut).toBeCloseTo(haut);
});

test("graduations reach the top and start at the base", () => {
  expect(graduationsDe(50, 150)).toEqual([0, 50, 100, 150]);
  expect(graduationsDe(50, 100, -50)).toEqual([-50, 0, 50, 100]);
  expect(graduationsDe(0.1, 0.3)).toHaveLength(4);
});

test("large numbers are short and hold ordinary spaces", () => {
  expect([0, 950, 12_500, 1_250_000].map(nombreCompact)).toEqual(["0", "950", "12,5 k", "1,3 M"]);
});
