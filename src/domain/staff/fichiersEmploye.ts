import type { Collections } from "@/core/data/documents/collections";
import type { DocumentEmploye } from "@/core/data/documents/personnel";
import { indexer, trierParDate } from "@/core/data/listes";

/** Identity documents of one person at most. */
export const MAX_PIECES = 6;
const LONGUEUR_NOM = 80;

type ListesFichiers = Pick<Collections, "documentsEmployes" | "retraitsDocumentsEmployes">;

interface FichiersEmploye {
  /** The latest of the photos. */
  photo?: DocumentEmploye;
  photos: readonly DocumentEmploye[];
  pieces: readonly DocumentEmploye[];
}

/** A person's photos and identity documents, oldest first, without those that were withdrawn. */
export function documentsEmploye(
  { documentsEmployes, retraitsDocumentsEmployes }: ListesFichiers,
  employeId: string,
): FichiersEmploye {
  const retires = indexer(retraitsDocumentsEmployes, "documentId");
  const presents = trierParDate(indexer(documentsEmployes, "employeId").get(employeId) ?? []).filter(
    ({ _id }) => !retires.has(_id),
  );
  const deNature = (voulue: DocumentEmploye["nature"]) => presents.filter(({ nature }) => nature === voulue);
  const photos = deNature("photo");
  return { photo: photos.at(-1), photos, pieces: deNature("piece") };
}

export const estPdf = (mime: string): boolean => mime === "application/pdf";

/** At most 80 characters, the extension kept. */
export function raccourcirNomFichier(nom: string): string {
  if (nom.length <= LONGUEUR_NOM) return nom;
  const [extension = ""] = /\.[a-z\d]{1,5}$/i.exec(nom) ?? [];
  return nom.slice(0, LONGUEUR_NOM - extension.length) + extension;
}
