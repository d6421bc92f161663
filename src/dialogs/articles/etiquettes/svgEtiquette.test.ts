/*
 * Checks where the name of an article is cut, and how the size of a label follows from what it
 * holds.
 */
import { expect, it } from "vitest";
import { couperNomEtiquette, svgEtiquette } from "./svgEtiquette";

it.each([
  ["", []],
  ["Savon  de ménage", ["Savon de ménage"]],
  ["x".repeat(30), [`${"x".repeat(25)}…`]],
  ["Riz parfumé longs grains de Thaïlande", ["Riz parfumé longs grains", "de Thaïlande"]],
  [
    "Riz parfumé longs grains de Thaïlande en sac de cinq kilos",
    ["Riz parfumé longs grains", "de Thaïlande en sac de…"],
  ],
])("writes %j on a label", (nom, lignes) => {
  expect(couperNomEtiquette(nom)).toEqual(lignes);
});

it("makes room for what a label says", () => {
  const cadre = (nom: string, prix?: string) =>
    /viewBox="([^"]+)"/.exec(svgEtiquette("4006381333931", nom, prix) ?? "")?.[1];
  expect([
    cadre("Thé & <b>", "500 F"),
    cadre("Thé"),
    cadre("Riz parfumé longs grains de Thaïlande", "1 F"),
  ]).toEqual(["0 0 133 109", "0 0 133 93", "0 0 133 120"]);
  expect(svgEtiquette("4006381333931", "Thé & <b>")).toContain("Thé &amp; &lt;b&gt;");
  // Same code with a wrong check digit: 1 is the right one.
  expect(svgEtiquette("4006381333932", "Thé")).toBeUndefined();
});
