/*
 * Checks that the unit proposed for a product depends on the sector, on whether meals are served
 * and on the station that prepares it.
 */
import { expect, it } from "vitest";
import { articleDuRayon } from "./articleSaisi";

it.each([
  ["a bar", "restauration", ["restauration"], "bouteille", "portion"],
  ["a hotel that serves meals", "hebergement", ["hebergement", "restauration"], "bouteille", "portion"],
  ["a hotel without a restaurant", "hebergement", ["hebergement"], "pièce", "pièce"],
  ["a pharmacy, whatever it serves", "sante", ["epicerie", "restauration"], "boîte", "boîte"],
])("%s counts what it sells in its own units", (_, secteur, modules, auBar, enCuisine) => {
  // The pharmacy row lists the restaurant module yet keeps boxes, since a perishable trade returns
  // before the station is looked at.
  const unite = (station: string) => articleDuRayon({ secteur, modules }, { station }).unite;
  expect([unite("bar"), unite("cuisine")]).toEqual([auBar, enCuisine]);
});
