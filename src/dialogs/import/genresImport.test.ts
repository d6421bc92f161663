/*
 * Checks that each kind of import can read its own template, and how errors and repetitions are
 * worded. The texts go through the real lireCsv before the reader of the kind.
 */
import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import { lireCsv } from "@/domain/catalogue/import/lireCsv";
import { champDErreur, GENRES_IMPORT, type GenreImport, motifsLigne, titreChamp } from "./genresImport";

it.each(["articles", "clients", "fournisseurs"] satisfies GenreImport[])(
  "takes its own template for %s",
  (genre) => {
    const { modele, exemples, lire } = GENRES_IMPORT[genre];
    // The cells are joined without quotes, so an example that held a semicolon would be split into
    // two cells.
    const texte = [modele.map(titreChamp), ...exemples].map((ligne) => ligne.join(";")).join("\r\n");
    const { colonnes, lignes } = lire(lireCsv(texte));
    expect([...colonnes.keys()]).toEqual(modele);
    // Expects one empty list of errors for each example row, which also checks that no row is
    // lost.
    expect(lignes.map(({ erreurs }) => erreurs)).toEqual(exemples.map(() => []));
  },
);

it("tells which column holds what can't be read", () => {
  // "dix" is no number and "12" no barcode. The reasons follow the order of the reader, not that
  // of the columns.
  const [ligne] = GENRES_IMPORT.articles.lire(lireCsv("Nom;Prix;Seuil;Ean\nSel;500;dix;12")).lignes;
  expect(motifsLigne(ligne!)).toBe("Code-barres invalide · Nombre illisible : Seuil");
  // Takes each route of champDErreur: a field after the colon, the prefixes, a line already
  // present, and a code that is itself a field.
  const champs = ["nombre:prix", "prix", "nomCoupe", "existe", "codeDouble", "niu"].map(champDErreur);
  expect(champs).toEqual(["prix", "prix", "nom", "nom", "codeBarre", "niu"]);
});

it("says that the quantities of one article on two lines add up, where there are some", () => {
  const { lignes } = GENRES_IMPORT.articles.lire(lireCsv("Nom;Prix;Stock\nSel;500;12\nsel;500;8\nSEL;450;"));
  expect(lignes.map(motifsLigne)).toEqual([
    "",
    "Même nom que la ligne 2 : leurs quantités s’ajoutent",
    "Même nom que la ligne 2",
  ]);
});
