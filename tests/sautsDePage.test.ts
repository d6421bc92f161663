/*
 * Prints papers to PDF and checks in the PDF itself where the sheets break. Each paper is repeated
 * at shifted heights and its texts become numbered links; the page tells which links belong
 * together, and the PDF tells which sheet carries each link. A group passes when its links share
 * one sheet. The links are the key common to the page and the file, so the page has to be
 * multiplied before it is printed. The last test prints payslips as they are and just counts the
 * sheets.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { surDeuxNavigateurs } from "./outils/deuxNavigateurs";
import { bulletins, documentsA4, pagesA4 } from "./outils/papiers";

/** Millimetres between the places where copies of a paper begin. */
const PAS = 15;
/**
 * With steps of 15 mm, the 18 copies start from 0 to 17 × 15 = 255 mm down their first sheet.
 */
const COPIES = 18;

/**
 * Copies the paper of the page, each a little lower than the one before, so that sheets end everywhere in it. Makes
 * each text a link, which a PDF tells by its sheet, and returns those that belong on one.
 */
const multiplier = (page: Page) =>
  page.evaluate(
    ([pas, combien]) => {
      const contenu = [...document.body.children].filter((element) => !element.matches("footer"));
      const copies = Array.from({ length: combien }, (_, rang) => {
        const copie = document.createElement("div");
        copie.style.cssText = "break-before: page";
        const avant = document.createElement("div");
        avant.style.cssText = `height: ${rang * pas}mm`;
        copie.append(avant, ...contenu.map((element) => element.cloneNode(true)));
        return copie;
      });
      document.body.replaceChildren(...copies);

      const marche = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
      const textes: Node[] = [];
      while (marche.nextNode()) if (marche.currentNode.textContent?.trim()) textes.push(marche.currentNode);
      for (const [rang, texte] of textes.entries()) {
        const lien = document.createElement("a");
        lien.href = `http://${rang}.texte`;
        lien.style.cssText = "color: inherit; text-decoration: none";
        // The link takes the text's place before the text moves into it. After `append` the parent
        // would be the link itself, and the place would be lost.
        texte.parentNode?.replaceChild(lien, texte);
        lien.append(texte);
      }

      const liens = (element: Element) => [...element.querySelectorAll("a")].map(({ host }) => host);
      return copies.flatMap((copie) => {
        // A row that holds a table is left out, since the rows of the inner table are found by the
        // same selector and are what must stay whole.
        const rangees = [...copie.querySelectorAll("tbody tr")].filter(
          (rangee) => rangee.textContent?.trim() && !rangee.querySelector("table"),
        );
        // A table of one row gives no pair here: it has no other row to be kept with.
        const dernieres = rangees.filter(
          (rangee) => !rangee.nextElementSibling && rangee.previousElementSibling,
        );
        const titres = [...copie.querySelectorAll("h2")].filter((titre) => titre.nextElementSibling);
        const avantFin = [...copie.querySelectorAll("tbody tr:not(:has(table)), .conditions p")].at(-1);
        return [
          ...rangees.map(liens),
          ...dernieres.map((rangee) => [...liens(rangee.previousElementSibling!), ...liens(rangee)]),
          ...titres.map((titre) => [...liens(titre), liens(titre.nextElementSibling!)[0]!]),
          [...(avantFin ? liens(avantFin) : []), liens(copie).at(-1)!],
        ];
      });
    },
    [PAS, COPIES] as const,
  );

/** The links of each sheet. */
function liensParFeuille(pdf: Buffer): string[][] {
  // Latin-1 gives one character per byte, so binary streams in the file cannot upset the decoding.
  // The map then finds an object by the number that references such as `12 0 R` use.
  const objets = [...pdf.toString("latin1").matchAll(/(\d+) 0 obj\s(.*?)endobj/gs)];
  const contenus = new Map(objets.map(([, numero, contenu = ""]) => [numero, contenu]));
  return [...contenus.values()]
    .filter((contenu) => /\/Type \/Page\b(?!s)/.test(contenu))
    .map((feuille) => {
      // A sheet without links gives an empty list but stays in the result, so the length is the
      // number of sheets.
      const [, annotations = ""] = /\/Annots \[(.*?)\]/s.exec(feuille) ?? [];
      return [...annotations.matchAll(/(\d+) 0 R/g)].flatMap(
        ([, numero]) => /\/URI \(http:\/\/(.*?)\/?\)/.exec(contenus.get(numero) ?? "")?.[1] ?? [],
      );
    });
}

surDeuxNavigateurs((ouvrir) => {
  const imprimer = async (page: Page) => page.pdf({ preferCSSPageSize: true });

  test("no row is cut in two, and no total or signature begins a sheet alone", async () => {
    const page = await ouvrir();
    const documents = documentsA4().map((papier) => [STYLE_DOCUMENT_A4, rendreDocumentHtml(papier)] as const);
    for (const [style, corps] of [...pagesA4(), ...documents.slice(0, 1)]) {
      await page.setContent(`<!doctype html><style>${style}</style>${corps}`);
      const ensembles = await multiplier(page);
      const feuilles = new Map<string, Set<number>>();
      for (const [feuille, liens] of liensParFeuille(await imprimer(page)).entries())
        for (const lien of liens) feuilles.set(lien, (feuilles.get(lien) ?? new Set()).add(feuille));
      // Size 2 means that the group is split, size 0 that none of its links was found in the PDF;
      // both are reported.
      const separes = ensembles.filter(
        (liens) => new Set(liens.flatMap((lien) => [...(feuilles.get(lien) ?? [])])).size !== 1,
      );
      expect(separes, corps.slice(0, 300)).toEqual([]);
    }
  });

  test("a payslip with five bonuses takes one sheet", async () => {
    const page = await ouvrir();
    const primes = Array.from({ length: 5 }, () => ({ libelle: "Prime de rendement", montant: 10_000 }));
    for (const [style, corps] of bulletins("batiment", { primes, retenues: [] })) {
      await page.setContent(`<!doctype html><style>${style}</style>${corps}`);
      expect(liensParFeuille(await imprimer(page))).toHaveLength(1);
    }
  });
});
