import gras from "./polices/Inter-Bold.ttf?inline";
import italique from "./polices/Inter-Italic.ttf?inline";
import normal from "./polices/Inter-Regular.ttf?inline";

export const POLICES = { normal, bold: gras, italic: italique };

const declarer = (fichier: string, style: string) =>
  `@font-face { font-family: Inter; src: url("${fichier}"); font-${style}; }`;

/**
 * Each style sheet of a page begins with it. With letters of its own, a paper breaks at the same places on every
 * machine; and no sheet begins with a total or a signature alone, nor ends with a heading.
 */
export const BASE_PAPIER = `
${declarer(normal, "weight: 400")}
${declarer(gras, "weight: 700")}
${declarer(italique, "style: italic")}
tr, .signature { break-inside: avoid; }
h1, h2, tr:first-child { break-after: avoid; }
tr:nth-last-child(-n + 2), .pied, .signature, .general { break-before: avoid; }
`;

/** In the margin of each sheet. Browsers of before 2024 leave it empty. */
export const PAGES_NUMEROTEES = `
@page { @bottom-right { content: counter(page) " / " counter(pages); color: #667085; font: 7.5pt Inter, Arial, sans-serif; } }
`;
