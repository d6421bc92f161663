import { rgbEnCouleur } from "@/devices/pages/paletteDocument";

/** Pixels across: enough to tell a colour. */
const LARGEUR = 48;

/** Neither grey, nor nearly black or white, nor see-through. */
function estVif(rouge: number, vert: number, bleu: number, opacite: number): boolean {
  const [sombre, clair] = [Math.min(rouge, vert, bleu), Math.max(rouge, vert, bleu)];
  return opacite >= 128 && clair - sombre >= 40 && clair >= 40 && sombre <= 225;
}

/** The colour that a picture shows most, from its red, green, blue and opacity bytes; nothing when it has hardly any. */
export function couleurDominantePixels(pixels: ArrayLike<number>): string | undefined {
  const teintes = new Map<number, { nombre: number; sommes: [number, number, number] }>();
  for (let i = 0; i < pixels.length; i += 4) {
    const [r, v, b] = [pixels[i] ?? 0, pixels[i + 1] ?? 0, pixels[i + 2] ?? 0];
    if (!estVif(r, v, b, pixels[i + 3] ?? 0)) continue;
    const cle = ((r >> 5) << 6) | ((v >> 5) << 3) | (b >> 5);
    const teinte = teintes.get(cle) ?? { nombre: 0, sommes: [0, 0, 0] };
    teinte.nombre++;
    teinte.sommes = [teinte.sommes[0] + r, teinte.sommes[1] + v, teinte.sommes[2] + b];
    teintes.set(cle, teinte);
  }
  let premiere: { nombre: number; sommes: [number, number, number] } | undefined;
  for (const teinte of teintes.values()) if (teinte.nombre > (premiere?.nombre ?? 0)) premiere = teinte;
  if (!premiere || premiere.nombre < pixels.length / 4 / 200) return undefined;
  const { nombre, sommes } = premiere;
  return rgbEnCouleur(sommes.map((somme) => somme / nombre));
}

/** The same for a picture given by its data address; nothing for one that can't be read. */
export async function couleurDominante(adresse: string): Promise<string | undefined> {
  const image = new Image();
  image.src = adresse;
  try {
    await image.decode();
  } catch {
    return undefined;
  }
  const toile = document.createElement("canvas");
  toile.width = LARGEUR;
  toile.height = Math.max(1, Math.round((LARGEUR * image.naturalHeight) / image.naturalWidth));
  const dessin = toile.getContext("2d");
  dessin?.drawImage(image, 0, 0, toile.width, toile.height);
  return dessin
    ? couleurDominantePixels(dessin.getImageData(0, 0, toile.width, toile.height).data)
    : undefined;
}
