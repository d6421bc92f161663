/*
 * Checks the sorting and grouping of table rows on four articles that hold the awkward cases: an
 * accent in lower case, numbers inside names, two equal stocks and a missing one. One test runs
 * three sorts over the same list. The other hands a sort to the grouping and reads headings and
 * rows back as one flat list.
 */
import { describe, expect, test } from "vitest";
import { arranger, trier } from "./arranger";

const ARTICLES = [
  { nom: "Riz 10 kg", famille: "Épicerie", stock: 4 },
  { nom: "éponge", famille: "Entretien", stock: undefined },
  { nom: "Riz 5 kg", famille: "Épicerie", stock: 12 },
  { nom: "Savon", famille: "Entretien", stock: 4 },
];
type Article = (typeof ARTICLES)[number];
const noms = (liste: readonly Article[]) => liste.map(({ nom }) => nom);

describe("rows of a table", () => {
  test.each<[string, (a: Article) => string | number | undefined, boolean, string[]]>([
    [
      "names as people read them: accents and case aside, 5 before 10",
      ({ nom }) => nom,
      false,
      ["éponge", "Riz 5 kg", "Riz 10 kg", "Savon"],
    ],
    [
      "figures, equals in their order and what has none last",
      ({ stock }) => stock,
      false,
      ["Riz 10 kg", "Savon", "Riz 5 kg", "éponge"],
    ],
    [
      "the same from the greatest down",
      ({ stock }) => stock,
      true,
      ["Riz 5 kg", "Riz 10 kg", "Savon", "éponge"],
    ],
  ])("are sorted by %s", (_, cle, decroissant, attendus) => {
    expect(noms(trier(ARTICLES, cle, decroissant))).toEqual(attendus);
    // An in-place sort would put another article first in the first and third cases, and the later
    // tests share this array.
    expect(ARTICLES[0]?.nom).toBe("Riz 10 kg");
  });

  test("stand in groups in the order the data brings them, each sorted", () => {
    const rangees = arranger(
      ARTICLES,
      ({ famille }) => famille,
      (liste) => trier(liste, ({ nom }) => nom),
    );
    // Épicerie leads because the first article belongs to it, although Entretien precedes it in
    // the alphabet.
    expect(
      rangees.map((r) => (r.groupe === undefined ? r.ligne.nom : `${r.groupe} ${r.lignes.length}`)),
    ).toEqual(["Épicerie 2", "Riz 5 kg", "Riz 10 kg", "Entretien 2", "éponge", "Savon"]);
  });
});
