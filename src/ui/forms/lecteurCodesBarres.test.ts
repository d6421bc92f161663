/*
 * Feeds DetecteurLecteur made-up key times and checks which runs count as a scan: four characters
 * or more, close together, with Enter soon after.
 */
import { expect, it } from "vitest";
import { DetecteurLecteur } from "./lecteurCodesBarres";

/** Types each key at its time in ms and gives what the last one brings. */
const taper = (...touches: [string, number][]) => {
  const detecteur = new DetecteurLecteur();
  return touches.map(([touche, instant]) => detecteur.touche(touche, instant)).at(-1);
};
const rafale = (code: string, depart = 0, ecart = 20) =>
  [...code].map((chiffre, i): [string, number] => [chiffre, depart + i * ecart]);

it("tells a reader from a person", () => {
  expect(taper(...rafale("59078"), ["Enter", 120])).toBe("59078");
  // The last digit falls at 80 ms, so Enter comes 110 ms later, past the 100 allowed.
  expect(taper(...rafale("59078"), ["Enter", 190])).toBeUndefined();
  expect(taper(...rafale("590"), ["Enter", 60])).toBeUndefined();
  // Gaps of 60 ms restart the buffer at each key, which leaves only "8".
  expect(taper(...rafale("59078", 0, 60), ["Enter", 250])).toBeUndefined();
  expect(taper(...rafale("-&é\"'(-è_çà"), ["Enter", 240])).toBe("61234567890");
  expect(taper(...rafale("CLQàààé&"), ["Enter", 180])).toBe("CLA00021");
  expect(taper(...rafale("AB-12"), ["Enter", 120])).toBe("AB-12");
  // The long pause drops the "7".
  expect(taper(["7", 0], ...rafale("1234", 500), ["Enter", 600])).toBe("1234");
  expect(taper(["1", 0], ["2", 10], ["Shift", 15], ["3", 20], ["4", 30], ["Enter", 40])).toBe("1234");
});
