/** What people choose becomes light enough to travel to every device of the establishment. */

import { traduire } from "@/core/i18n/traduire";
import { estPdf, raccourcirNomFichier } from "@/domain/staff/fichiersEmploye";
import { decoderImage, photoEnDataUrl } from "@/ui/forms/images";
import type { FichierPrepare } from "@/writers/staff/fichiersEmploye";

/**
 * 3,145,728 bytes. A PDF is passed on as it is, so one above this size can only be refused; the
 * error message repeats the figure.
 */
const TAILLE_MAX_PDF = 3 * 1024 * 1024;
/** Pixels. */
const COTE_MAX = 1600;
/**
 * In bytes. A target and not a limit: if no attempt reaches it, the last one is kept although
 * heavier.
 */
const POIDS_VISE = 450_000;
/**
 * Must stay in descending order, since the first quality that meets the target ends the search.
 */
const QUALITES = [0.85, 0.75, 0.65, 0.55, 0.45];

export async function preparerPhoto(fichier: File): Promise<FichierPrepare> {
  const adresse = await photoEnDataUrl(fichier);
  // Fetching the data URL turns it back into binary content, whose own type is then recorded in
  // place of the chosen file's.
  const blob = await (await fetch(adresse)).blob();
  return { blob, nom: raccourcirNomFichier(fichier.name), mime: blob.type };
}

const illisible = () => new Error(traduire("Image illisible sur cet appareil."));

/** An identity document: a PDF as it is, a picture made smaller where it can be. */
export async function preparerPiece(fichier: File): Promise<FichierPrepare> {
  const { type, name, size } = fichier;
  if (estPdf(type)) {
    if (size > TAILLE_MAX_PDF)
      throw new Error(traduire("PDF trop lourd : 3 Mo au plus. Photographiez plutôt la pièce."));
    return { blob: fichier, nom: raccourcirNomFichier(name), mime: type };
  }
  if (!type.startsWith("image/")) throw new Error(traduire("Choisissez une photo ou un PDF."));
  const image = await decoderImage(fichier);
  // A 4000 × 3000 picture gets 0.4 and becomes 1600 × 1200. Capping at 1 keeps an 800 × 600 one
  // from being enlarged.
  const echelle = Math.min(1, COTE_MAX / Math.max(image.width, image.height));
  const toile = document.createElement("canvas");
  // A very thin picture could round down to 0, and an empty canvas can't be encoded.
  toile.width = Math.max(1, Math.round(image.width * echelle));
  toile.height = Math.max(1, Math.round(image.height * echelle));
  const dessin = toile.getContext("2d");
  if (!dessin) throw illisible();
  // JPEG has no transparency: without this white base, transparent areas would turn black.
  dessin.fillStyle = "#ffffff";
  dessin.fillRect(0, 0, toile.width, toile.height);
  dessin.imageSmoothingQuality = "high";
  dessin.drawImage(image, 0, 0, toile.width, toile.height);
  let blob: Blob | null = null;
  for (const qualite of QUALITES) {
    blob = await new Promise<Blob | null>((finir) => toile.toBlob(finir, "image/jpeg", qualite));
    if (blob && blob.size <= POIDS_VISE) break;
  }
  if (!blob) throw illisible();
  // The content is now JPEG, so the extension is replaced: `carte.png` becomes `carte.jpg`.
  return { blob, nom: `${name.replace(/\.[^.]*$/, "").slice(0, 70)}.jpg`, mime: "image/jpeg" };
}
