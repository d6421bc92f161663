/*
 * Checks in each language that printed sheets don't cut words. The HTML sheets are laid out in a
 * real browser at the printable width of their paper, and the position of each word is measured.
 * The PDF version is checked by what it asks to write. Language and translations must be in place
 * before the modules that build the documents are imported.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { LANGUES } from "@/core/i18n/traduire";
import { lireEspaces } from "../scripts/catalogues";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/**
 * Pairs of a key and its translations, from all the catalogues put together.
 */
const textes = [...lireEspaces().values()].flatMap((espace) => [...espace]);
/**
 * Widths in millimetres. A style naming another size would give no usable width.
 */
const LARGEURS: Readonly<Record<string, number>> = { A4: 210, "A4 landscape": 297, A5: 148 };

/** Words that had no room on their line, and those past the edge of the sheet. */
async function motsCoupes(page: Page, style: string, corps: string): Promise<string[]> {
  // Reads the side margin, which is the second value when there are two. "size: A4; margin: 12mm
  // 10mm" leaves 210 − 20 = 190 mm, and 190 × 96 / 25.4 is 718 px once rounded down.
  const [, taille = "", , cote = "0"] = /size: (.*?); margin: (?:(\d+)mm )?(\d+)mm/.exec(style) ?? [];
  const largeur = Math.floor(((LARGEURS[taille]! - 2 * Number(cote)) * 96) / 25.4);
  await page.setViewportSize({ width: largeur, height: 1000 });
  await page.setContent(`<!doctype html><style>${style}</style>${corps}`);
  return page.evaluate(async () => {
    // Measured earlier, the words would have the widths of a fallback font.
    await document.fonts.ready;
    const coupes: string[] = [];
    const marche = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let noeud = marche.nextNode(); noeud; noeud = marche.nextNode())
      for (const { 0: mot, index } of (noeud.textContent ?? "").matchAll(/[\p{L}\d]+/gu)) {
        const etendue = document.createRange();
        etendue.setStart(noeud, index);
        etendue.setEnd(noeud, index + mot.length);
        const places = [...etendue.getClientRects()];
        // A word on one line has a single top; a second one means it was broken. The extra pixel
        // below absorbs rounding at the edge.
        const lignes = new Set(places.map(({ top }) => Math.round(top)));
        if (lignes.size > 1 || places.some(({ right }) => right > innerWidth + 1)) coupes.push(mot);
      }
    return coupes;
  });
}

test.each(LANGUES)("every sheet has room for its words in $libelle", async ({ id: langue }) => {
  // Some labels are written when their file loads.
  vi.resetModules();
  const { ajouterCatalogue, definirLangue } = await import("@/core/i18n/traduire");
  definirLangue(langue);
  if (langue !== "fr")
    ajouterCatalogue(
      langue,
      Object.fromEntries(textes.map(([cle, traductions]) => [cle, traductions[langue]])),
    );
  const { documentsA4, pagesA4 } = await import("./outils/papiers");
  const { FeuillePdf } = await import("@/devices/pages/feuillePdf");
  const { pdfDocument } = await import("@/devices/pages/pdfDocument");
  const { rendreDocumentHtml } = await import("@/devices/pages/rendreDocumentHtml");
  const { STYLE_DOCUMENT_A4 } = await import("@/devices/pages/styleDocumentA4");

  const page = await terrain.appareil();
  // Makes the print rules of the styles apply, as they would on paper.
  await page.emulateMedia({ media: "print" });
  const documents = documentsA4();
  const feuilles = documents.map((papier) => [STYLE_DOCUMENT_A4, rendreDocumentHtml(papier)] as const);
  for (const [style, corps] of [...pagesA4(), ...feuilles])
    expect(await motsCoupes(page, style, corps), corps.slice(0, 300)).toEqual([]);

  // Set on the prototype because pdfDocument creates its own sheet. It still runs the real method,
  // and the class must come from the same import round as pdfDocument.
  const ecrire = vi.spyOn(FeuillePdf.prototype, "ecrire");
  for (const papier of documents) {
    pdfDocument(papier);
    const ecrits = ecrire.mock.calls.flatMap(([lignes]) => lignes);
    const { titre, infos, totaux = [] } = papier;
    // Other lines and their order don't matter, but the title, infos and total labels must be
    // found whole: one split in two would not match.
    expect(ecrits).toEqual(
      expect.arrayContaining([titre, ...infos, ...totaux.map(({ libelle }) => libelle)]),
    );
  }
});
