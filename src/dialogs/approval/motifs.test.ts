/*
 * Checks the way there and back of a suggested reason: shown translated, stored in French.
 */
import { afterEach, expect, test } from "vitest";
import { ajouterCatalogue, definirLangue, enFrancais } from "@/core/i18n/traduire";
import { motifAStocker, motifsProposes } from "./motifs";

// The language outlasts a test, so it is set back to French.
afterEach(() => definirLangue("fr"));

test("a reason chosen in one language is stored for readers of another, and what was typed stays as it is", () => {
  ajouterCatalogue("en", { "Client fidèle": "Loyal customer" });
  definirLangue("en");
  const motifs = [enFrancais("Client fidèle")];
  expect(motifsProposes(motifs)).toEqual([{ libelle: "Loyal customer", valeur: "Loyal customer" }]);
  expect(motifAStocker("Loyal customer", motifs)).toBe("Client fidèle");
  // Only an exact match is mapped back, not a text that merely starts alike.
  expect(motifAStocker("Loyal customer of mine", motifs)).toBe("Loyal customer of mine");
});
