/**
 * Derives from one colour the shades a printed document needs. Colours are split into channels,
 * computed on as numbers and written back as hexadecimal, while contrast ratios decide which text
 * colour goes on top and how far the colour must darken to be read on white.
 */
type Rgb = [rouge: number, vert: number, bleu: number];

export function couleurEnRgb(couleur: string): Rgb {
  // The "#" is dropped and one number read, then cut into bytes: "#101828" gives 16, 24 and 40.
  const valeur = Number.parseInt(couleur.slice(1), 16);
  return [valeur >> 16, (valeur >> 8) & 255, valeur & 255];
}

export const rgbEnCouleur = (rgb: readonly number[]): string =>
  `#${rgb.map((canal) => Math.round(canal).toString(16).padStart(2, "0")).join("")}`.toUpperCase();

/** Relative luminance as the accessibility guidelines define it. */
function luminance(couleur: string): number {
  const [r, v, b] = couleurEnRgb(couleur).map((canal) => {
    const part = canal / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  }) as Rgb;
  return 0.2126 * r + 0.7152 * v + 0.0722 * b;
}

function contraste(une: string, autre: string): number {
  const [claire, sombre] = [luminance(une), luminance(autre)].sort((a, b) => b - a) as [number, number];
  return (claire + 0.05) / (sombre + 0.05);
}

const BLANC = "#FFFFFF";
const ENCRE = "#101828";

export interface PaletteDocument {
  couleur: string;
  /** Text on the colour. */
  sur: string;
  /** The colour, dark enough for text on white. */
  encre: string;
  clair: string;
  tresClair: string;
}

/** What an establishment's colour becomes on paper. `couleur`: "#" and six hexadecimal digits. */
export function paletteDocument(couleur: string): PaletteDocument {
  const eclaircir = (part: number) =>
    rgbEnCouleur(couleurEnRgb(couleur).map((canal) => canal + (255 - canal) * part));
  let encre = couleur;
  // Each pass keeps 88% of every channel and stops once contrast reaches 4.5. White goes 255, 224,
  // 197, 173, 152, 134, 118 and ends as #767676.
  for (let pas = 0; pas < 10 && contraste(encre, BLANC) < 4.5; pas++)
    encre = rgbEnCouleur(couleurEnRgb(encre).map((canal) => canal * 0.88));
  return {
    couleur,
    sur: contraste(couleur, BLANC) >= contraste(couleur, ENCRE) ? BLANC : ENCRE,
    encre,
    clair: eclaircir(0.9),
    tresClair: eclaircir(0.95),
  };
}
