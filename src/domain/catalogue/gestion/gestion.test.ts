/*
 * Checks moving a record one place within a list, and laying a form's changes over settings that
 * somebody else changed meanwhile.
 */
import { expect, test } from "vitest";
import type { Categorie, Ressource, Table } from "@/core/data/documents/catalogue";
import { deplacer } from "./ordre";
import { reporter } from "./reporter";

/**
 * The id doubles as the name, and the cast lets these partial records stand for any type of the
 * catalogue.
 */
const fiche = (type: string, _id: string, champs: object) => ({ _id, type, nom: _id, ...champs }) as never;
const personne = { genre: "personne" };
const ressources: Ressource[] = [
  fiche("ressource", "awa", personne),
  fiche("ressource", "salle", { genre: "salle" }),
  fiche("ressource", "ali", personne),
  fiche("ressource", "zoe", personne),
];
const tables: Table[] = [
  fiche("table", "1", { zone: "Salle" }),
  fiche("table", "2", { zone: "Terrasse" }),
  fiche("table", "3", { zone: "Salle" }),
];
const categories: Categorie[] = [
  fiche("categorie", "bar", {}),
  fiche("categorie", "plats", {}),
  fiche("categorie", "bieres", { parentId: "bar" }),
  fiche("categorie", "jus", { parentId: "bar" }),
];

// A record changes places with the nearest one of its own kind, zone or parent, and what lies
// between keeps its place: table 1 passes table 3, and 2 stays in the middle.
test.each([
  ["a person passes the room between two people", ressources, "ali", -1, "ali salle awa zoe"],
  ["the last one stays last", ressources, "zoe", 1, "awa salle ali zoe"],
  ["a table stays in its zone", tables, "1", 1, "3 2 1"],
  ["a main category takes its own along", categories, "plats", -1, "plats bar bieres jus"],
  ["a sub-category stays with its sisters", categories, "jus", -1, "bar jus bieres plats"],
] as const)("%s", (_, fiches, id, pas, attendu) => {
  const ids = fiches.map(({ _id }) => _id);
  expect(deplacer(fiches, ids, id, pas).join(" ")).toBe(attendu);
});

test("a form lays over the settings only what was changed in it", () => {
  const vue = { frais: { momo: 1, carte: 2 }, categories: ["Gaz"], soldes: { banque: 5 } };
  const saisie = { frais: { momo: 3 }, categories: ["Gaz"], modes: ["carte"] };
  const entreTemps = { frais: { momo: 1, carte: 2, cheque: 4 }, categories: ["Eau"], soldes: { banque: 5 } };
  // `momo` was edited, so 3 wins; `carte` and `soldes` were dropped from the form, so they go.
  // `cheque`, added meanwhile, stays, and "Eau" stays because the form left its categories
  // untouched.
  expect(reporter<object>(vue, saisie)(entreTemps)).toEqual({
    frais: { momo: 3, cheque: 4 },
    categories: ["Eau"],
    modes: ["carte"],
  });
});
