/*
 * Tries the choices of a menu article twice: first whether they are complete, then what they add
 * to the line. Both tests pass ids keyed by group id, and the second gives them out of order on
 * purpose.
 */
import { expect, it } from "vitest";
import { optionsChoisies, texteOptions, verifierOptions } from "./options";

/**
 * Supplements are 0, 100 and 200.
 */
const choix = ["a", "b", "c"].map((id, i) => ({ id, nom: id.toUpperCase(), supplement: i * 100 }));
const groupe = (id: string, nom: string, min: number, max: number) => ({ id, nom, min, max, choix });

it("asks for what is missing, group by group", () => {
  const plat = { options: [groupe("cuisson", "Cuisson", 1, 1), groupe("sauces", "Sauces", 2, 2)] };
  // Only the first group at fault is reported, so `{}` names cuisson and not sauces. "parti" is no
  // longer among the choices, so it counts as nothing chosen.
  const cas: [Record<string, string[]>, string | undefined][] = [
    [{}, "Choisissez : cuisson."],
    [{ cuisson: ["a", "b"] }, "1 choix au plus pour « Cuisson »."],
    [{ cuisson: ["a"], sauces: ["a"] }, "Choisissez au moins 2 options pour « Sauces »."],
    [{ cuisson: ["parti"], sauces: ["a", "b"] }, "Choisissez : cuisson."],
    [{ cuisson: ["a"], sauces: ["a", "b"] }, undefined],
  ];
  for (const [faits, attendu] of cas) expect(verifierOptions(plat, faits)).toBe(attendu);
  expect(verifierOptions({}, {})).toBeUndefined();
});

it("lists choices in the order of the menu, with what they serve", () => {
  const servi = { id: "d", nom: "D", supplement: 50, produitId: "frites" };
  const options = [{ ...groupe("g", "Garniture", 0, 4), choix: [...choix, servi] }];
  const fait = optionsChoisies({ options }, { g: ["d", "c", "a"] });
  // 0 + 200 + 50 = 250. Only D has a `produitId`, so it alone is served from the catalogue.
  expect([texteOptions(fait.options), fait.supplement, fait.servis]).toEqual(["A, C, D", 250, [servi]]);
});
