/*
 * Compares indexes carried from list to list, or built in pieces, with ones built at once from the
 * same documents. The first test feeds each round's list into the next, so an error in one update
 * would stay and show later.
 */
import { expect, test } from "vitest";
import { ordreCollection } from "./collections";
import { grouper, indexer, indexerParId, preparerIndex, transmettreIndex } from "./indexer";
import { integrer } from "./integrer";
import { tirageEssai } from "./listesEssai";

interface Fiche {
  _id: string;
  type: string;
  creeLe: string;
  groupe?: string;
}

test("a list and its indexes follow changes as if they were built again", () => {
  const tirer = tirageEssai(7);
  const comparer = ordreCollection("lignes") as (a: Fiche, b: Fiche) => number;
  // Declared outside the loop because the function itself names its index; a new one each round
  // would find nothing carried over.
  const initiale = (fiche: Fiche) => fiche.groupe?.[0];
  let numero = 0;
  const nouvelle = (): Fiche => ({
    _id: `ligne:${numero++}`,
    type: "ligne",
    creeLe: `2026-01-0${tirer(9)}`,
    ...(tirer(5) && { groupe: `${"ab"[tirer(2)]}${tirer(40)}` }),
  });

  let liste: readonly Fiche[] = Array.from({ length: 60 }, nouvelle).sort(comparer);
  // At least two new ids a round bring the index by id to 200 differences by round 100, so its
  // merge into a fresh base is covered too.
  for (let tour = 0; tour < 120; tour++) {
    const index = [indexer(liste, "groupe"), indexer(liste, initiale), indexerParId(liste)];
    const avant = index.map((carte) => [...carte]);
    const retires = liste.filter(() => tirer(30) === 0);
    // All but the first removed document return as changed copies under the same `_id`, so
    // additions must win over removals.
    const ajouts = [...retires.slice(1).map((fiche) => ({ ...fiche, groupe: "a1" })), nouvelle(), nouvelle()];

    const suivante = integrer(liste, comparer, retires, ajouts);
    transmettreIndex(liste, suivante, comparer, { retires, ajouts });
    const attendue = [...liste.filter((fiche) => !retires.includes(fiche)), ...ajouts].sort(comparer);
    expect(suivante).toEqual(attendue);

    // `attendue` is a new array without indexes, so these are built from scratch.
    const construits = [indexer(attendue, "groupe"), indexer(attendue, initiale), indexerParId(attendue)];
    const suivis = [indexer(suivante, "groupe"), indexer(suivante, initiale), indexerParId(suivante)];
    for (const [i, suivi] of suivis.entries()) {
      expect(new Map<unknown, unknown>(suivi)).toEqual(new Map<unknown, unknown>(construits[i]));
      // `size` is counted from the differences, apart from the entries compared above.
      expect(suivi.size).toBe(construits[i]?.size);
      // Who still holds the earlier index sees nothing move.
      expect([...(index[i] ?? [])]).toEqual(avant[i]);
    }
    liste = suivante;
  }
});

test("an index made ahead in pieces holds what one made at once does", () => {
  const liste = Array.from({ length: 700 }, (_, rang) => ({
    _id: `${rang}`,
    groupe: rang % 3 ? `g${rang >> 5}` : undefined,
  }));
  // The index is stored only after the last piece, so the generator must run to its end.
  for (const _ of preparerIndex(liste, "groupe"));
  expect([...indexer(liste, "groupe")]).toEqual([...grouper(liste, ({ groupe }) => groupe)]);
});
