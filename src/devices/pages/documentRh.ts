/*
 * Gives the style sheet of A4 staff papers and the blocks they are put together from, as HTML
 * strings: heading, framed labels, table and line to sign on. Blocks and style meet only through
 * class names such as entete, cadre, r and trait, so a rename has to be made on both sides. Texts
 * go through h on their way in, so callers pass plain text, and markup would show as typed. The
 * landscape style is the upright one with rules added after it, which win because they come last.
 */
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { echapperHtmlImpression as h, imageDataValide } from "@/devices/tickets/ticketEnHtml";
import { blocEmetteur, brandingDocument } from "@/domain/documents/documentA4";
import { BASE_PAPIER, PAGES_NUMEROTEES } from "./basePapier";
import { paletteDocument } from "./paletteDocument";

/** Internal papers, which are signed and kept: less dressed than what a client gets. `couleur`: "#" and six digits. */
export function styleDocumentRh(couleur: string): string {
  // The raw colour draws just the line under the heading. Letters take encre and backgrounds the
  // two light shades, because a pale brand colour would be hard to read as text.
  const { encre, clair, tresClair } = paletteDocument(couleur);
  // BASE_PAPIER comes first, so that the rules below win at equal weight. Headings go back from
  // anywhere to break-word: with anywhere, a column may shrink to the width of a letter and cut
  // its heading in the middle of a word. The rule for th.r lets headings of figures wrap, though
  // the figures under them may not.
  return `${BASE_PAPIER}
@page { size: A4; margin: 12mm 16mm 14mm; }
body { margin: 0; color: #101828; font: 10.5pt/1.5 Inter, Arial, sans-serif; overflow-wrap: anywhere; -webkit-print-color-adjust: exact; print-color-adjust: exact; }
.entete { display: flex; justify-content: space-between; align-items: flex-start; gap: 8mm; padding-bottom: 4mm; border-bottom: 2px solid ${couleur}; }
.entete img { max-width: 160px; max-height: 56px; object-fit: contain; }
.etab { color: ${encre}; font-size: 15pt; font-weight: 700; }
.coord { color: #667085; font-size: 9pt; }
h1 { margin: 6mm 0 5mm; color: ${encre}; font-size: 15pt; text-align: center; letter-spacing: .06em; }
.cadre { display: grid; grid-template-columns: repeat(3, 1fr); gap: 2mm 6mm; margin-bottom: 5mm; padding: 3mm 4mm; border-radius: 2mm; background: ${tresClair}; break-inside: avoid; }
.cadre span { display: block; color: #667085; font-size: 8.5pt; text-transform: uppercase; }
table { width: 100%; margin-bottom: 6mm; border-collapse: collapse; font-size: 9.5pt; line-height: 1.4; }
th, td { padding: 1.2mm 2mm; border-bottom: 1px solid #E4E7EC; text-align: left; vertical-align: top; }
th { border-color: #98A2B3; color: #667085; font-size: 8.5pt; text-transform: uppercase; }
.r { text-align: right; white-space: nowrap; }
th { overflow-wrap: break-word; }
th.r { white-space: normal; }
.texte p { text-align: justify; }
.section td { background: #F2F4F7; font-weight: 600; }
.total td { border-top: 1px solid #98A2B3; border-bottom: 0; font-weight: 700; }
.net td { background: ${clair}; color: ${encre}; font-size: 12pt; font-weight: 700; }
.pied { color: #667085; font-size: 8.5pt; white-space: pre-line; }
.signature { width: fit-content; min-width: 220px; margin: 8mm 0 0 auto; text-align: center; }
.trait { margin-top: 16mm; padding-top: 1mm; border-top: 1px solid #98A2B3; color: #667085; font-size: 9pt; }
${PAGES_NUMEROTEES}`;
}

/** In the establishment's colour. */
export const styleRh = ({ documents }: Reglages): string =>
  styleDocumentRh(brandingDocument(documents).couleur);

/** For tables of many columns. */
export const styleRhPaysage = (reglages: Reglages): string => `${styleRh(reglages)}
@page { size: A4 landscape; margin: 12mm; }
th, td { font-size: 9pt; }
`;

export function enteteRh(reglages: Reglages): string {
  const emetteur = blocEmetteur(reglages);
  const marque = brandingDocument(reglages.documents);
  // The logo is written into the attribute as it stands, without h, so imageDataValide has to
  // accept it first. Otherwise the heading keeps its texts alone.
  const logo = imageDataValide(marque.logo) ? `<img src="${marque.logo}" alt="">` : "";
  const coordonnees = h(joindre(...emetteur.lignes));
  return `<div class="entete"><div><div class="etab">${h(emetteur.nom)}</div><div class="coord">${coordonnees}</div></div>${logo}</div>`;
}

/** `qui`: the name under the line to sign on. */
export const signatureRh = (legende: string, qui: string): string =>
  `<div class="signature">${h(legende)}<div class="trait">${h(qui)}</div></div>`;

/** Labels above their values, in two columns. */
export const cadreRh = (...items: readonly (readonly [libelle: string, valeur: string])[]): string =>
  `<div class="cadre">${items.map(([libelle, valeur]) => `<div><span>${h(libelle)}</span>${h(valeur)}</div>`).join("")}</div>`;

/**
 * Cells are matched to columns by their rank alone, so each row, and the total, needs as many
 * texts as colonnes, with an empty one where nothing is to show.
 */
interface TableauRh {
  colonnes: readonly string[];
  lignes: readonly (readonly string[])[];
  /** Ranks of the columns of figures. */
  droite?: readonly number[];
  /**
   * Ready-written texts: nothing is added up here.
   */
  total?: readonly string[];
}

/** Nothing without a row. */
export function tableauRh({ colonnes, lignes, droite = [], total }: TableauRh): string {
  if (!lignes.length) return "";
  // Headings, rows and total share this function, so a column is aligned the same from top to
  // bottom. Ranks start at 0: with droite at [1], the second cell of each gets the class r.
  const rangee = (textes: readonly string[], balise: "th" | "td") =>
    textes
      .map((texte, rang) => `<${balise}${droite.includes(rang) ? ' class="r"' : ""}>${h(texte)}</${balise}>`)
      .join("");
  const rangees = lignes.map((textes) => `<tr>${rangee(textes, "td")}</tr>`).join("");
  // The total is the last row of the body and not a tfoot, which browsers may repeat at the bottom
  // of each printed sheet.
  const somme = total ? `<tr class="total">${rangee(total, "td")}</tr>` : "";
  return `<table><thead><tr>${rangee(colonnes, "th")}</tr></thead><tbody>${rangees}${somme}</tbody></table>`;
}
