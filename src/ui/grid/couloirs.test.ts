/*
 * Checks the lane and the lane count that couloirs gives to each span, written as start-end.
 */
import { expect, test } from "vitest";
import { couloirs } from "./couloirs";

// In "0-3 2-5 4-7" the last takes lane 0, free since 3, and the whole chain counts 2 lanes.
test.each([
  ["one after the other", "0-2 2-4", "0/1 0/1"],
  ["two at once, then one that finds the first lane free", "0-4 1-2 2-3", "0/2 1/2 1/2"],
  ["a chain in which the ends don't meet", "0-3 2-5 4-7", "0/2 1/2 0/2"],
  ["told in another order, the longer one first", "2-3 0-1 0-4", "1/2 1/2 0/2"],
  ["a second group needs no room for the first", "0-2 0-2 0-2 5-6", "0/3 1/3 2/3 0/1"],
])("lanes: %s", (_, etendues, attendus) => {
  const lues = etendues.split(" ").map((etendue) => {
    const [debut = 0, fin = 0] = etendue.split("-").map(Number);
    return { debut, fin };
  });
  expect(
    couloirs(lues)
      .map(({ rang, nombre }) => `${rang}/${nombre}`)
      .join(" "),
  ).toBe(attendus);
});
