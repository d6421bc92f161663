/*
 * Checks how restocking suggestions become one order per supplier, and when a typed quantity
 * replaces the suggested one. The two helpers build only the fields that the cases need; every
 * article costs 250, which makes the expected values easy to work out.
 */
import { describe, expect, it } from "vitest";
import type { Fournisseur } from "@/core/data/documents/catalogue";
import type { PropositionReappro } from "./analyseStock";
import {
  type ChoixSuggestions,
  commandeDuGroupe,
  grouperSuggestions,
  quantiteSaisie,
  texteJoursRestants,
} from "./suggestions";

const suggestion = (id: string, quantite: number, fournisseur?: string, enCommande = 0) =>
  ({
    analyse: { etat: { article: { _id: id }, cout: 250 } },
    fournisseur: fournisseur ? ({ _id: fournisseur } as Fournisseur) : null,
    quantite,
    enCommande,
  }) as PropositionReappro;

const choix = (quantites: Record<string, number | undefined>, ...ecartes: string[]): ChoixSuggestions => ({
  ecartes: new Set(ecartes),
  quantites: new Map(
    Object.entries(quantites).map(([id, quantite]) => [id, { quantite, enCommande: 0 }] as const),
  ),
});

it("makes one order for each supplier, that of the most urgent article first", () => {
  // A group takes the place of its first article, so d joins a ahead of b and c. Having no
  // supplier makes a group too.
  const suggestions = [
    suggestion("a", 1, "nord"),
    suggestion("b", 1),
    suggestion("c", 1, "sud"),
    suggestion("d", 1, "nord"),
  ];
  expect(
    grouperSuggestions(suggestions).map((groupe) => [
      groupe.fournisseur?._id,
      groupe.suggestions.map(({ analyse }) => analyse.etat.article._id).join(""),
    ]),
  ).toEqual([
    ["nord", "ad"],
    [undefined, "b"],
    ["sud", "c"],
  ]);
});

describe("the order of a group", () => {
  const groupe = [suggestion("biere", 24), suggestion("glace", 3)];

  // As suggested, 27 × 250 is 6750; typing 10.0004 counts as 10, giving 13 × 250 = 3250. An
  // emptied field falls back to the suggestion, whereas 0 removes the line. Leaving an article out
  // wins over the 5 typed for it.
  it.each([
    ["as suggested", choix({}), { biere: 24, glace: 3 }, 6750],
    ["as typed", choix({ biere: 10.0004 }), { biere: 10, glace: 3 }, 3250],
    ["as suggested where the field was emptied", choix({ biere: undefined }), { biere: 24, glace: 3 }, 6750],
    ["without what was set to nothing", choix({ biere: 0 }), { glace: 3 }, 750],
    ["without what was left out", choix({ glace: 5 }, "glace"), { biere: 24 }, 6000],
    ["empty", choix({}, "glace", "biere"), {}, 0],
  ])("is %s", (_cas, choisi, lignes, valeur) => {
    expect(commandeDuGroupe(groupe, choisi)).toEqual({
      lignes: Object.entries(lignes).map(([articleId, quantite]) => ({ articleId, quantite })),
      valeur,
    });
  });

  it("starts anew from the suggestion once more is on order", () => {
    // The 10 was typed while nothing was on order. With 10 on order since, it no longer holds and
    // the new suggestion of 12 applies.
    const saisi = choix({ biere: 10 });
    expect(quantiteSaisie(suggestion("biere", 24), saisi)).toBe(10);
    expect(quantiteSaisie(suggestion("biere", 12, undefined, 10), saisi)).toBe(12);
  });
});

// Part days are cut off, not rounded up: 12.7 gives 12.
it.each([
  [null, "—"],
  [0.9, "< 1 j"],
  [1, "1 j"],
  [12.7, "12 j"],
])("says how long %s days of stock last", (jours, texte) => {
  expect(texteJoursRestants(jours)).toBe(texte);
});
