import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import { lireCsv } from "@/domain/catalogue/import/lireCsv";
import { GENRES_IMPORT, type GenreImport, titreChamp } from "./genresImport";

it.each(["articles", "clients", "fournisseurs"] satisfies GenreImport[])(
  "takes its own template for %s",
  (genre) => {
    const { modele, exemples, lire } = GENRES_IMPORT[genre];
    const texte = [modele.map(titreChamp), ...exemples].map((ligne) => ligne.join(";")).join("\r\n");
    const { colonnes, lignes } = lire(lireCsv(texte));
    expect([...colonnes.keys()]).toEqual(modele);
    expect(lignes.map(({ erreurs }) => erreurs)).toEqual(exemples.map(() => []));
  },
);
