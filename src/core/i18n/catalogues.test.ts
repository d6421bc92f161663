/*
 * Replaces two entries of the shared loader table to check that a part of the Portuguese
 * catalogues is merged whole or not at all.
 */
import { expect, test } from "vitest";
import { CHARGEURS_CATALOGUES, chargerCatalogues } from "./catalogues";
import { definirLangue, traduire } from "./traduire";

test("nothing is merged when one catalogue is missing", async () => {
  const { debut } = CHARGEURS_CATALOGUES;
  const espaces = (langue: string) =>
    Object.keys(debut).flatMap((chemin) => chemin.split(`/${langue}/`)[1] ?? []);
  expect(espaces("es")).toEqual(espaces("en"));
  expect(espaces("pt")).toEqual(espaces("en"));
  const [premier = "", dernier = ""] = Object.keys(debut).filter((c) => c.includes("/pt/"));
  const original = debut[dernier]!;
  definirLangue("pt");
  debut[premier] = async () => ({ textes: { "Essai de chargement": "Ensaio" } });
  // The failing loader is the last one, so merging each catalogue as it arrives could already have
  // added the text of the first.
  debut[dernier] = () => Promise.reject(new Error("404"));
  await expect(chargerCatalogues("debut")).rejects.toThrow("404");
  expect(traduire("Essai de chargement")).toBe("Essai de chargement");
  debut[dernier] = original;
  await chargerCatalogues("debut");
  expect(traduire("Essai de chargement")).toBe("Ensaio");
});
