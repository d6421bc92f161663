/*
 * Checks that changing a dated setting keeps the former values for the days they covered. Each
 * case plays a series of changes through `changerLe`, then reads `momo` on five days through
 * `valeurLe`. The first table starts from an existing rate, the second from a group that has none
 * yet.
 */
import { expect, it } from "vitest";
import { changerLe, type MomentReglage, valeurLe } from "./valeursDatees";

interface Taux {
  momo?: number;
  carte?: number;
  avant?: ({ momo?: number; carte?: number } & { jusquau: `${number}-${number}-${number}` })[];
}

/**
 * Days need two digits, because dates are compared as strings.
 */
const le = (jour: number, clos?: number): MomentReglage => ({
  aujourdhui: `2027-01-${jour}`,
  ...(clos && { clos: `2027-01-${clos}` }),
});

it("leaves each day the value that held on it", () => {
  const cas: [quoi: string, changements: [taux: Taux, moment: MomentReglage][], momo: string][] = [
    // What holds on the 10th, 14th, 15th, 16th and 20th.
    ["a rate that changes", [[{ momo: 2 }, le(15)]], "1 1 2 2 2"],
    ["once the day is closed, from the next one", [[{ momo: 2 }, le(15, 15)]], "1 1 1 2 2"],
    [
      "the last of several in one day",
      [
        [{ momo: 9 }, le(15)],
        [{ momo: 2 }, le(15)],
      ],
      "1 1 2 2 2",
    ],
    [
      "closed between two of them",
      [
        [{ momo: 3 }, le(15)],
        [{ momo: 2 }, le(15, 15)],
      ],
      "1 1 3 2 2",
    ],
    [
      "the old one again the same day",
      [
        [{ momo: 9 }, le(15)],
        [{ momo: 1 }, le(15)],
      ],
      "1 1 1 1 1",
    ],
    [
      "none any more, then another",
      [
        [{}, le(15, 14)],
        [{ momo: 2 }, le(20, 19)],
      ],
      "1 1 0 0 2",
    ],
  ];
  const lire = (taux: Taux) =>
    [10, 14, 15, 16, 20].map((jour) => valeurLe(taux, `2027-01-${jour}` as const).momo ?? 0).join(" ");
  // Each change starts from the group that the previous one returned, with its `avant`.
  const jouer = (depart: Taux, changements: (typeof cas)[number][1]) =>
    changements.reduce<Taux>(
      (taux, [voulu, moment]) => changerLe(taux, voulu, ["momo", "carte"], moment),
      depart,
    );
  // The name of the case stands on both sides so that a failure shows which one it was.
  for (const [quoi, changements, momo] of cas)
    expect([quoi, lire(jouer({ momo: 1 }, changements))]).toEqual([quoi, momo]);

  // Here `momo` starts without a value, so the first rate entered also covers earlier days, back
  // to the last closed one. With the 13th closed, the 10th still reads 0 and the 14th reads 2.
  const premiers: typeof cas = [
    ["from the beginning", [[{ momo: 2 }, le(15)]], "2 2 2 2 2"],
    ["after the last closed day", [[{ momo: 2 }, le(15, 13)]], "0 2 2 2 2"],
    [
      "corrected at once",
      [
        [{ momo: 20 }, le(15)],
        [{ momo: 2 }, le(15)],
      ],
      "2 2 2 2 2",
    ],
    [
      "changed the next day",
      [
        [{ momo: 3 }, le(15)],
        [{ momo: 2 }, le(16)],
      ],
      "3 3 3 2 2",
    ],
  ];
  for (const [quoi, changements, momo] of premiers)
    expect([quoi, lire(jouer({ carte: 1 }, changements))]).toEqual([quoi, momo]);
});
