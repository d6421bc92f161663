/*
 * Checks what comes out of one sample paper, as an HTML page and as a PDF, and the text colours
 * worked out from a brand colour. The tests of the two outputs start from papier and change just
 * the fields they are about. The PDF is read back from its bytes: sheets are counted by their page
 * objects, and texts by the drawing operators found once the compressed streams are inflated.
 */
import { inflateSync } from "node:zlib";
import { expect, it } from "vitest";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { paletteDocument } from "./paletteDocument";
import { pdfDocument } from "./pdfDocument";
import { rendreDocumentHtml } from "./rendreDocumentHtml";

const PIXEL =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

/**
 * Fields in champs replace the sample's whole: a marque given without a logo has none, since
 * nothing is merged with the default one.
 */
const papier = (lignes: number, champs: Partial<DocumentA4> = {}): DocumentA4 => ({
  nomFichier: "Facture 7",
  emetteur: { nom: "Ŋgɔ́n & Ɓasaa", lignes: [] },
  marque: { couleur: "#A97C2F", modele: "bandeau", logo: PIXEL },
  titre: "FACTURE",
  numero: "N° 7",
  infos: [],
  client: { nom: "<b>Awa</b> 😀", lignes: ["Rue ".repeat(60)] },
  colonnes: [{ libelle: "Désignation" }, { libelle: "Montant", droite: true }],
  lignes: Array.from({ length: lignes }, () => ({ cellules: ["Sac de ciment ".repeat(12), "1 000 F"] })),
  signatures: ["Le client", "Pour nous"],
  ...champs,
});

it("writes what people typed as text, and only pictures that are pictures", () => {
  const page = rendreDocumentHtml(
    papier(1, { visa: { cote: 0, cachet: PIXEL, signature: 'data:image/png;base64,x" onerror="alert(1)' } }),
  );
  expect(page).toContain("&lt;b&gt;Awa&lt;/b&gt;");
  expect(page).not.toContain("onerror");
  // The signature starts like a picture but holds a quote that would close the src attribute, so
  // it must be missing from this list.
  expect(page.match(/<img class="\w+"/g)).toEqual(['<img class="logo"', '<img class="cachet"']);
  expect(page.indexOf("cachet")).toBeLessThan(page.indexOf("Pour nous"));
});

it("goes on over as many sheets as it takes, and stays small enough to send", async () => {
  // The logo is no picture and the stamp stops after 90 characters, 22 of them the prefix: neither
  // may keep the paper from being made.
  const pages = async (lignes: number) => {
    const fichier = pdfDocument(
      papier(lignes, {
        marque: { couleur: "#1D2B45", modele: "moderne", logo: "x" },
        visa: { cote: 0, cachet: PIXEL.slice(0, 90), signature: PIXEL },
      }),
    );
    expect(fichier.size).toBeLessThan(150_000);
    // The page tree is written /Type /Pages and must not count as a sheet.
    return (await fichier.text()).match(/\/Type \/Page\b(?!s)/g)?.length;
  };
  expect([await pages(1), await pages(60)]).toEqual([1, 3]);
});

/** Texts that each sheet shows. */
const textesParFeuille = (pdf: Buffer): number[] =>
  [...pdf.toString("latin1").matchAll(/\/FlateDecode[^>]*>>\s*stream\r?\n(.*?)endstream/gs)]
    .map(([, flux = ""]) => inflateSync(Uint8Array.from(Buffer.from(flux, "latin1"))).toString("latin1"))
    .flatMap((contenu) => contenu.match(/T[jJ]\b/g)?.length ?? []);

it.each([17, 19, 21, 23, 25, 27, 29, 48, 50, 52])(
  "puts no signature on a sheet without the last articles and the total (%i articles)",
  async (articles) => {
    const fichier = pdfDocument(
      papier(0, {
        lignes: Array.from({ length: articles }, () => ({ cellules: ["Ciment", "5 000 F"] })),
        totaux: [{ libelle: "Total", valeur: "5 000 F", net: true }],
      }),
    );
    // Two rows, their headings, the total and the signatures.
    const textes = textesParFeuille(Buffer.from(await fichier.arrayBuffer()));
    // Two rows of two cells make 4 texts, the headings 2, the total with its label 2 and the
    // signatures 2, so 10. The last sheet may carry more rows than that, hence a minimum.
    expect(textes.at(-1)).toBeGreaterThanOrEqual(10);
  },
);

// Each case gives a brand colour, the text colour expected on it, and whether that colour may
// itself serve as ink. Yellow takes dark text and is replaced as ink; the dark blue takes white
// and stays as it is.
it.each([
  ["#A97C2F", "#101828", false],
  ["#1D2B45", "#FFFFFF", true],
  ["#FFFF00", "#101828", false],
])("keeps text readable on and in %s", (couleur, sur, telle) => {
  const palette = paletteDocument(couleur);
  expect([palette.sur, palette.encre === couleur]).toEqual([sur, telle]);
});
