import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { LARGEUR_EAN13, svgEan13 } from "@/domain/catalogue/codesBarres";
import { BASE_PAPIER } from "./basePapier";

/** Sheets and rolls of stick-on labels. */
export const FORMATS_ETIQUETTES = [
  { id: "a4", nom: traduire("Planche A4 (24 étiquettes)") },
  {
    id: "rouleau50x30",
    nom: traduire("Rouleau 50 × 30 mm (imprimante d’étiquettes)"),
    rouleau: { largeur: 50, hauteur: 30 },
  },
  {
    id: "rouleau40x30",
    nom: traduire("Rouleau 40 × 30 mm (imprimante d’étiquettes)"),
    rouleau: { largeur: 40, hauteur: 30 },
  },
] as const;

export type FormatEtiquettes = (typeof FORMATS_ETIQUETTES)[number]["id"];

/** Size of one label in millimetres; nothing for a sheet. */
export interface Rouleau {
  largeur: number;
  hauteur: number;
}

export function rouleauDe(format: FormatEtiquettes): Rouleau | undefined {
  const trouve = FORMATS_ETIQUETTES.find(({ id }) => id === format);
  return trouve && "rouleau" in trouve ? trouve.rouleau : undefined;
}

export const etiquettesParPlanche = 24;

const CLE_FORMAT = "mavek_format_etiquettes";

/** The one this device printed on last. */
export const formatEtiquettesChoisi = (): FormatEtiquettes =>
  FORMATS_ETIQUETTES.find(({ id }) => id === lireCle(CLE_FORMAT))?.id ?? "a4";

export const memoriserFormatEtiquettes = (format: FormatEtiquettes): void => ecrireCle(CLE_FORMAT, format);

/**
 * Width of a barcode, in millimetres. On a sheet, the smallest advised. A label printer has 8 dots to the millimetre:
 * bars of two dots each come out sharp, any other width would give some of them a dot too many.
 */
const LARGEUR_CODE = { planche: 30, rouleau: LARGEUR_EAN13 / 4 };

/** The bars of a code, `hauteur` millimetres high; nothing for a code that isn't EAN-13. */
export function dessinCode(code: string, format: FormatEtiquettes, hauteur: number): string | undefined {
  const largeur = rouleauDe(format) ? LARGEUR_CODE.rouleau : LARGEUR_CODE.planche;
  return svgEan13(code, Math.round((hauteur * LARGEUR_EAN13) / largeur));
}

/** Where labels stand on the paper; `bordRouleau` is the white around the text of a label of a roll. */
export function styleCadre(format: FormatEtiquettes, bordRouleau: string): string {
  const rouleau = rouleauDe(format);
  const commun = `${BASE_PAPIER}
body { margin: 0; font-family: Inter, Arial, sans-serif; color: #000; }
.etiquette { box-sizing: border-box; overflow: hidden; display: flex; flex-direction: column; justify-content: space-between; }
.code svg { display: block; width: ${rouleau ? LARGEUR_CODE.rouleau : LARGEUR_CODE.planche}mm; }
`;
  // As high as its page, a label is followed by an empty one in browsers that round the page down.
  if (rouleau)
    return `${commun}
@page { size: ${rouleau.largeur}mm ${rouleau.hauteur}mm; margin: 0; }
.etiquette { width: ${rouleau.largeur}mm; height: ${rouleau.hauteur - 0.1}mm; padding: ${bordRouleau}; break-after: page; }
.etiquette:last-child { break-after: auto; }
.code { align-self: center; }
`;
  return `${commun}
@page { size: A4; margin: 12mm 7mm; }
.planche { display: grid; grid-template-columns: repeat(3, 63mm); grid-auto-rows: 32mm; gap: 2mm 3mm; break-after: page; }
.planche:last-child { break-after: auto; }
.etiquette { padding: 2mm 3mm; border: 0.2mm dashed #999; }
`;
}

/** One page for each sheet, so that no row slips from its place over a long print. */
export function disposer(etiquettes: readonly string[], format: FormatEtiquettes): string {
  if (rouleauDe(format)) return etiquettes.join("");
  const planches: string[] = [];
  for (let debut = 0; debut < etiquettes.length; debut += etiquettesParPlanche) {
    const planche = etiquettes.slice(debut, debut + etiquettesParPlanche);
    planches.push(`<div class="planche">${planche.join("")}</div>`);
  }
  return planches.join("");
}
