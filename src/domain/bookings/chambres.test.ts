/*
 * Checks how the room form turns into room names, saved records and refusals, and how hour passes
 * spread within a category. Most cases start from `chambreSaisie`, so they also cover the way a
 * stored room fills the form.
 */
import { expect, test } from "vitest";
import { type Ressource, ressource } from "@/core/data/documents/catalogue";
import {
  autresDeCategorie,
  avecPassages,
  chambreSaisie,
  ficheChambre,
  nomsChambres,
  refusChambre,
} from "./chambres";

/**
 * The id equals the name, which lets the tests use either one.
 */
const chambre = (nom: string, champs: Partial<Ressource> = {}) =>
  ({ _id: nom, nom, genre: "chambre", actif: true, ...champs }) as Ressource;

// Bounds are read as numbers, so 007 loses its zeros. A series needs 2 to 100 rooms: 7 to 7 makes
// one and 1 to 101 makes 101, so both give nothing.
test.each([
  ["101", "110", "101 102 103 104 105 106 107 108 109 110"],
  ["007", "9", "7 8 9"],
  ["7", "7", ""],
  ["10", "5", ""],
  ["1", "101", ""],
  ["A1", "5", ""],
])("a series from %s to %s makes the rooms %s", (nom, jusqua, noms) => {
  expect(nomsChambres({ nom, serie: true, jusqua }).join(" ")).toBe(noms);
});

test("an old room keeps its single pass when it is saved, and loses what was emptied", () => {
  // The single `passage` has to come out of reading as a list of `passages`, the only shape the
  // form knows.
  const ancienne = ressource.lire({
    ...chambre("101"),
    type: "ressource",
    typeChambre: "Suite",
    capacite: 2,
    horsService: "Fuite",
    tarifs: { nuit: 10_000, semaine: 60_000, passage: { heures: 3, prix: 4_000 } },
  })!;
  // A rate of 0 is left out of the rates, whereas blank texts become null so that the stored value
  // is removed.
  const saisie = { ...chambreSaisie(ancienne), semaine: 0, typeChambre: " ", horsService: "" };
  expect(ficheChambre(saisie, true)).toEqual({
    genre: "chambre",
    actif: true,
    capacite: 2,
    typeChambre: null,
    horsService: null,
    tarifs: { nuit: 10_000, passages: [{ heures: 3, prix: 4_000 }] },
  });
});

test("hour passes go to the rooms of the very same category, whose other rates stay", () => {
  const passages = [
    { heures: 6, prix: 9 },
    { heures: 2, prix: 4 },
  ];
  const ressources = [
    chambre("101", { typeChambre: "Suite" }),
    chambre("102", {
      typeChambre: "Suite",
      tarifs: { nuit: 8, mois: 90, passages: [{ heures: 1, prix: 1 }] },
    }),
    chambre("103", { typeChambre: "Suite" }),
    chambre("104", { typeChambre: "suite" }),
  ];
  // The typed category is trimmed but its case counts, which leaves out 104; 101 is the room being
  // edited.
  const autres = autresDeCategorie(ressources, { _id: "101", typeChambre: " Suite " });
  const ranges = [passages[1], passages[0]];
  // Room 102 keeps its own night rate of 8; 103 has no rates, so it takes the 7 from the form.
  expect(autres.map((autre) => [autre.nom, avecPassages(autre, { nuit: 7, passages })])).toEqual([
    ["102", { nuit: 8, mois: 90, passages: ranges }],
    ["103", { nuit: 7, passages: ranges }],
  ]);
});

test("a room is refused for a name in use, a rate that lacks and passes that clash", () => {
  const saisie = { ...chambreSaisie({}), nom: "101", nuit: 5_000 };
  const refus = (champs: object, tentees: string[] = []) =>
    Object.entries(
      refusChambre({ ...saisie, ...champs }, [chambre("103")], {
        _id: undefined,
        // Names already asked for by an unfinished save skip the check for names in use.
        tentee: (nom) => tentees.includes(nom),
      }),
    )
      .filter(([, texte]) => texte)
      .map(([champ]) => champ)
      .join(" ");
  expect(refus({})).toBe("");
  expect(refus({ nom: " ", nuit: 0 })).toBe("nom nuit");
  expect(refus({ nom: "103" })).toBe("nom");
  // The whole series is checked, and 103 lies between 101 and 105.
  expect(refus({ serie: true, jusqua: "105" })).toBe("nom");
  expect(refus({ serie: true, jusqua: "105" }, ["103"])).toBe("");
  // Without an upper bound the series has no names to check, so only `jusqua` is refused.
  expect(refus({ serie: true, jusqua: "" })).toBe("jusqua");
  expect(refus({ passages: [{ heures: 3, prix: 0 }] })).toBe("passages");
  expect(
    refus({
      passages: [
        { heures: 3, prix: 5 },
        { heures: 3, prix: 6 },
      ],
    }),
  ).toBe("passages");
});
