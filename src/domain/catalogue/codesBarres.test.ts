/*
 * Checks the barcode helpers against fixed codes: check digits, scale labels, internal numbering
 * and the drawn bars. The clock is passed in as a number, so the generated codes are the same at
 * each run.
 */
import { expect, it } from "vitest";
import {
  barresEan13,
  cleEan13,
  codeBarreTravail,
  ean13Valide,
  genererCodesInternes,
  lireCodePoids,
  svgEan13,
} from "./codesBarres";

it("checks codes and reads the labels of scales", () => {
  expect(cleEan13("400638133393")).toBe(1);
  expect(["4006381333931", "4006381333932", "400638133393", "40063813339x1"].map(ean13Valide)).toEqual([
    true,
    false,
    false,
    false,
  ]);
  // After the seven characters of the article come five digits of value: 01250 reads as 1250, and
  // the last 7 is the check digit.
  expect(lireCodePoids("2123456012507")).toEqual({ article: "2123456", valeur: 1250 });
  expect(lireCodePoids("4006381333931")).toBeUndefined();
});

it("generates internal codes that nothing else uses", () => {
  // Starting from the highest number, the second code wraps round to zero.
  const [premier = "", deuxieme = ""] = genererCodesInternes(2, new Set(), 9_999_999_999);
  expect([premier.slice(0, 12), deuxieme.slice(0, 12)]).toEqual(["299999999999", "290000000000"]);
  expect([premier, deuxieme].every(ean13Valide)).toBe(true);
  expect(genererCodesInternes(1, new Set([premier]), 9_999_999_999)).toEqual([deuxieme]);
  // Read as the label of a weighed article, it would sell that article.
  const [suivant = ""] = genererCodesInternes(1, new Set(["2900000"]), 0);
  expect(suivant.slice(0, 7)).toBe("2900001");
  expect(codeBarreTravail("OT-12")?.slice(0, 12)).toBe("291000000012");
  expect(codeBarreTravail("C-12")).toBeUndefined();
});

it("draws the bars of the standard", () => {
  // The first digit, 4, has no bars of its own: it shows in the pattern LGLLGG of the next six,
  // which is why the two zeros are drawn differently.
  const modules =
    "101 0001101 0100111 0111101 0001011 0010111 0011101 01010 1100110 1001110 1001110 1011100 1001000 1010000 101";
  expect(barresEan13("4003994155486")).toBe(modules.replaceAll(" ", ""));
  expect(barresEan13("4006381333932")).toBeUndefined();
  const svg = svgEan13("4006381333931") ?? "";
  expect(svg.match(/<text/g)).toHaveLength(13);
  expect(svg).toContain('d="M9 0h1v55h-1z');
});
