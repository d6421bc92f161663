/*
 * Draws a price label as an SVG string, and turns such a string into a PNG. The name is cut into
 * lines first, because their count sets where the bars start and how high the image is; the PNG
 * then reads its size back from the `viewBox`.
 */
import { traduire } from "@/core/i18n/traduire";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { LARGEUR_EAN13, svgEan13 } from "@/domain/catalogue/codesBarres";

const LIGNES_NOM = 2;
/**
 * The "…" counts too: a word that is too long keeps 25 letters at most.
 */
const LETTRES_LIGNE = 26;
/** Pixels of an image for each unit of its drawing. */
const ECHELLE = 8;

/** The name of an article on two lines at most; what has no room becomes "…". */
export function couperNomEtiquette(nom: string): string[] {
  const abreger = (texte: string) => `${texte.slice(0, LETTRES_LIGNE - 1).trimEnd()}…`;
  const lignes: string[] = [];
  for (const mot of nom.trim().split(/\s+/)) {
    const suite = lignes.length ? `${lignes.at(-1)} ${mot}` : mot;
    if (lignes.length && suite.length <= LETTRES_LIGNE) lignes[lignes.length - 1] = suite;
    else lignes.push(mot.length > LETTRES_LIGNE ? abreger(mot) : mot);
  }
  // An empty name splits into one empty word, which the filter removes.
  if (lignes.length <= LIGNES_NOM) return lignes.filter(Boolean);
  // A last line that already ends with "…", because its word was too long, doesn't get a second
  // one.
  const derniere = lignes[LIGNES_NOM - 1] ?? "";
  return [
    ...lignes.slice(0, LIGNES_NOM - 1),
    derniere.endsWith("…") ? derniere : abreger(derniere.padEnd(LETTRES_LIGNE)),
  ];
}

const MARGE = 10;
const HAUTEUR_CODE = 64;

/** A label as an image of its own: name, bars and price. Nothing for a code that isn't EAN-13. */
export function svgEtiquette(code: string, nom: string, prix?: string): string | undefined {
  const barres = svgEan13(code);
  if (!barres) return undefined;
  const noms = couperNomEtiquette(nom);
  const largeur = LARGEUR_EAN13 + 2 * MARGE;
  // Where the bars start: 8 without a name, 23 under one line, 34 under two.
  const haut = 8 + 11 * noms.length + (noms.length ? 4 : 0);
  const hauteur = haut + HAUTEUR_CODE + 6 + (prix ? 16 : 0);
  const texte = (contenu: string, y: number, taille: number, graisse: number) =>
    `<text x="${largeur / 2}" y="${y}" text-anchor="middle" font-size="${taille}" font-weight="${graisse}">${h(contenu)}</text>`;
  // The bars are a drawing nested in this one, so their opening tag is given a place and a size.
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${largeur} ${hauteur}" width="${largeur * 4}" height="${hauteur * 4}" font-family="Arial, Helvetica, sans-serif">`,
    `<rect width="${largeur}" height="${hauteur}" fill="#fff"/>`,
    ...noms.map((ligne, i) => texte(ligne, 16 + 11 * i, 9.5, 700)),
    barres.replace(
      "<svg ",
      `<svg x="${MARGE}" y="${haut}" width="${LARGEUR_EAN13}" height="${HAUTEUR_CODE}" `,
    ),
    prix ? texte(prix, haut + 77, 12, 800) : "",
    "</svg>",
  ].join("");
}

export async function svgEnPng(svg: string): Promise<Blob> {
  const [, largeur, hauteur] = /viewBox="0 0 (\S+) (\S+)"/.exec(svg) ?? [];
  const image = new Image();
  // Encoded, since the "#" of a colour would otherwise end the data URL.
  image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
  await image.decode();
  const toile = document.createElement("canvas");
  toile.width = Math.round(Number(largeur) * ECHELLE);
  toile.height = Math.round(Number(hauteur) * ECHELLE);
  const crayon = toile.getContext("2d");
  crayon?.drawImage(image, 0, 0, toile.width, toile.height);
  // `toBlob` gives null when it can't make the image, as for a canvas of size 0.
  const png = await new Promise<Blob | null>((finir) => toile.toBlob(finir, "image/png"));
  if (!png) throw new Error(traduire("PNG impossible"));
  return png;
}
