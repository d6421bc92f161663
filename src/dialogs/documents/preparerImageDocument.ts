import { traduire } from "@/core/i18n/traduire";
import { decoderImage } from "@/ui/forms/images";

export type SorteImage = "logo" | "signature" | "cachet";

/** Characters of its data address at most: pictures travel with the settings. */
const TAILLE_MAX_IMAGE = 110_000;
/** Largest size of each kind, in pixels. */
const DIMENSIONS_IMAGES: Readonly<Record<SorteImage, readonly [largeur: number, hauteur: number]>> = {
  logo: [600, 260],
  signature: [520, 220],
  cachet: [380, 380],
};
const ESSAIS = 6;
const QUALITES_JPEG = [0.9, 0.8, 0.7];

function dessinSur(largeur: number, hauteur: number) {
  const toile = document.createElement("canvas");
  toile.width = largeur;
  toile.height = hauteur;
  const dessin = toile.getContext("2d", { willReadFrequently: true });
  if (!dessin) throw new Error(traduire("Image illisible sur cet appareil."));
  return { toile, dessin };
}

/** The paper around a signature or a stamp disappears, and light grey fades out; ink stays. */
function blanchirFond(dessin: CanvasRenderingContext2D, largeur: number, hauteur: number): void {
  const pixels = dessin.getImageData(0, 0, largeur, hauteur);
  const { data } = pixels;
  for (let i = 0; i < data.length; i += 4) {
    const clarte = Math.min(data[i] ?? 0, data[i + 1] ?? 0, data[i + 2] ?? 0);
    if (clarte > 200) data[i + 3] = Math.round(((data[i + 3] ?? 0) * Math.max(0, 235 - clarte)) / 35);
  }
  dessin.putImageData(pixels, 0, 0);
}

/** The drawing without its transparency, which a JPEG would turn black. */
function surBlanc(toile: HTMLCanvasElement): HTMLCanvasElement {
  const copie = dessinSur(toile.width, toile.height);
  copie.dessin.fillStyle = "#ffffff";
  copie.dessin.fillRect(0, 0, toile.width, toile.height);
  copie.dessin.drawImage(toile, 0, 0);
  return copie.toile;
}

/** A chosen picture, small enough for the settings. Its errors are worded for the user. */
export async function preparerImageDocument(fichier: File, sorte: SorteImage): Promise<string> {
  if (!fichier.type.startsWith("image/")) throw new Error(traduire("Ce fichier n’est pas une image."));
  const image = await decoderImage(fichier);
  const [largeurMax, hauteurMax] = DIMENSIONS_IMAGES[sorte];
  let echelle = Math.min(1, largeurMax / image.width, hauteurMax / image.height);
  for (let essai = 0; essai < ESSAIS; essai++, echelle *= 0.75) {
    const largeur = Math.max(1, Math.round(image.width * echelle));
    const hauteur = Math.max(1, Math.round(image.height * echelle));
    const { toile, dessin } = dessinSur(largeur, hauteur);
    dessin.drawImage(image, 0, 0, largeur, hauteur);
    if (sorte !== "logo") blanchirFond(dessin, largeur, hauteur);
    const png = toile.toDataURL("image/png");
    if (png.length <= TAILLE_MAX_IMAGE) return png;
    if (sorte !== "logo") continue;
    const opaque = surBlanc(toile);
    for (const qualite of QUALITES_JPEG) {
      const jpeg = opaque.toDataURL("image/jpeg", qualite);
      if (jpeg.length <= TAILLE_MAX_IMAGE) return jpeg;
    }
  }
  throw new Error(traduire("Image trop détaillée : essayez-en une plus simple."));
}
