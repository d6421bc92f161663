import { sansCommandes } from "./caracteres";

/**
 * Letters that neither the papers' font nor a thermal printer has, such as Arabic, where the device can draw them
 * instead.
 */
export const autreEcriture = (texte: string): boolean =>
  typeof document !== "undefined" && /[^\P{L}\p{Script=Latin}\p{Script=Common}]/u.test(texte);

/** Word wrap to a width that `mesurer` tells of a text. */
export const replierMots = (texte: string, largeur: number, mesurer: (texte: string) => number): string[] =>
  texte.split("\n").flatMap((paragraphe) => {
    const lignes = [""];
    for (const mot of paragraphe.split(" ")) {
      const suite = `${lignes.at(-1)} ${mot}`.trim();
      if (mesurer(suite) <= largeur) lignes[lignes.length - 1] = suite;
      else lignes.push(mot);
    }
    return lignes.filter(Boolean);
  });

/** Dots of the printer's own letters. */
export const POINTS_CARACTERE = 12;
const POINTS_LIGNE = 30;
const CORPS = 24;
/** Characters before a line that belongs to the one above. */
const RETRAIT_MAX = 4;
/** Between a name and its amount. */
const ECART = 2 * POINTS_CARACTERE;

const IMPRIMER_IMAGE = [29, 118, 48, 0];

interface Dessin {
  gauche: string;
  droite?: string;
  /** Characters that a line of the paper holds. */
  colonnes: number;
  /** Times the usual size. */
  echelle?: number;
}

/** The bytes with which a thermal printer prints a text as a picture, line by line. */
export function texteDessine({ gauche, droite: valeur = "", colonnes, echelle = 1 }: Dessin): number[] {
  const toile = document.createElement("canvas");
  const dessin = toile.getContext("2d", { willReadFrequently: true })!;
  const preparer = (largeur: number) => {
    // A new size resets the rest.
    toile.width = 8 * Math.ceil(largeur / 8);
    toile.height = Math.round(POINTS_LIGNE * echelle);
    dessin.font = `500 ${CORPS * echelle}px "Inter Variable", sans-serif`;
    dessin.textBaseline = "middle";
  };
  const mesurer = (texte: string) => dessin.measureText(texte).width;
  const papier = colonnes * POINTS_CARACTERE;
  const droite = sansCommandes(valeur);
  const marge = POINTS_CARACTERE * Math.min(RETRAIT_MAX, gauche.length - gauche.trimStart().length);

  const tracer = (ligne: string, fin = "") => {
    preparer(fin ? papier : Math.min(papier, marge + mesurer(ligne) + 1));
    const { width, height } = toile;
    dessin.fillText(ligne, marge, height / 2);
    dessin.textAlign = "right";
    dessin.fillText(fin, width, height / 2);
    const { data } = dessin.getImageData(0, 0, width, height);
    const octets = new Array<number>((width * height) / 8).fill(0);
    for (let point = 0; point < width * height; point++)
      if ((data[4 * point + 3] ?? 0) > 127) octets[point >> 3]! |= 128 >> (point & 7);
    const rangee = width / 8;
    return [...IMPRIMER_IMAGE, rangee % 256, rangee >> 8, height % 256, height >> 8, ...octets];
  };

  preparer(papier);
  const pris = droite ? mesurer(droite) + ECART : 0;
  const place = papier - marge;
  const lignes = replierMots(sansCommandes(gauche), pris > place / 2 ? place : place - pris, mesurer);
  const derniere = lignes.pop() ?? "";
  const debut = lignes.flatMap((ligne) => tracer(ligne));
  if (mesurer(derniere) + pris <= place) return [...debut, ...tracer(derniere, droite)];
  const suite = replierMots(droite, papier, mesurer).flatMap((ligne) => tracer("", ligne));
  return [...debut, ...tracer(derniere), ...suite];
}
