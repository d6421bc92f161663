/*
 * Checks which version wins when the caller's record and a noted one disagree: the higher revision
 * count does, unless the server has denied the caller's revision.
 */
import { expect, test } from "vitest";
import { derniereVersion, noterVersions, revisionSuivante } from "./dernieresVersions";

test("what the central server answered stands above what it never knew, and below what comes later", () => {
  const soda = (_rev: string, prix: number) => ({
    _id: "produit:soda",
    type: "produit",
    nom: "Soda",
    creeLe: "2027",
    _rev,
    prix,
  });
  const etranger = soda("50-x", 25);
  const prix = (connue: ReturnType<typeof soda>) => derniereVersion("produit:soda", connue)?.prix;
  expect(prix(etranger)).toBe(25);
  noterVersions([{ fiche: soda("3-a", 500), dementie: etranger._rev }]);
  expect([prix(etranger), prix(soda("3-a", 500)), prix(soda("4-b", 550))]).toEqual([500, 500, 550]);
  // This device changes it in turn.
  noterVersions([{ fiche: soda(revisionSuivante(soda("3-a", 500)), 600) }]);
  // revisionSuivante turns 3-a into "4-", so 600 beats 3-a and yields to 5-c. The denial of 50-x
  // is carried over from the first note.
  expect([prix(etranger), prix(soda("3-a", 500)), prix(soda("5-c", 650))]).toEqual([600, 600, 650]);
});
