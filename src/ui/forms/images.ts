import { traduire } from "@/core/i18n/traduire";

/** Side of a photo, in pixels. */
const TAILLE_PHOTO = 320;
/** Characters of its data address at most: a photo travels inside a document. */
const LONGUEUR_MAX_PHOTO = 60_000;

const QUALITES = [0.8, 0.7, 0.6, 0.5, 0.4];

/** A picture that a canvas can draw; fails with the decoding error of the web view. */
export async function decoderImage(fichier: Blob): Promise<ImageBitmap | HTMLImageElement> {
  if ("createImageBitmap" in globalThis) {
    try {
      return await createImageBitmap(fichier);
    } catch {
      // Some views decode in an image element what their bitmap decoder refuses.
    }
  }
  const adresse = URL.createObjectURL(fichier);
  try {
    const image = new Image();
    image.src = adresse;
    await image.decode();
    return image;
  } finally {
    URL.revokeObjectURL(adresse);
  }
}

function encoder(toile: HTMLCanvasElement, qualite: number): string {
  const webp = toile.toDataURL("image/webp", qualite);
  return webp.startsWith("data:image/webp") ? webp : toile.toDataURL("image/jpeg", qualite);
}

/** The central square of a chosen picture, small enough for a document. Its errors are worded for the user. */
export async function photoEnDataUrl(fichier: File): Promise<string> {
  if (!fichier.type.startsWith("image/")) throw new Error(traduire("Ce fichier n’est pas une image."));
  const image = await decoderImage(fichier);

  const toile = document.createElement("canvas");
  toile.width = TAILLE_PHOTO;
  toile.height = TAILLE_PHOTO;
  const dessin = toile.getContext("2d");
  if (!dessin) throw new Error(traduire("Image illisible sur cet appareil."));
  dessin.fillStyle = "#ffffff";
  dessin.fillRect(0, 0, TAILLE_PHOTO, TAILLE_PHOTO);
  dessin.imageSmoothingQuality = "high";
  const cote = Math.min(image.width, image.height);
  const [x, y] = [(image.width - cote) / 2, (image.height - cote) / 2];
  dessin.drawImage(image, x, y, cote, cote, 0, 0, TAILLE_PHOTO, TAILLE_PHOTO);

  for (const qualite of QUALITES) {
    const adresse = encoder(toile, qualite);
    if (adresse.length <= LONGUEUR_MAX_PHOTO) return adresse;
  }
  throw new Error(traduire("Photo trop détaillée : essayez-en une autre."));
}
