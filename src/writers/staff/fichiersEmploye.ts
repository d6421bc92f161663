/*
 * Keeps an employee's files as attachments of documents and hands them back for display. Adding a
 * file writes one document that carries both its description and its bytes. Removing it writes a
 * second document that points to the first, which this code doesn't erase. Reading needs only the
 * document's id.
 */
import { baseOperations } from "@/core/data/bases";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { DocumentEmploye } from "@/core/data/documents/personnel";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { joindre } from "@/core/settings/textes";
import { NATURES_FICHIER } from "@/domain/staff/libellesPersonnel";
import { ecrireActe } from "../ecriture";
import type { EmployeNomme } from "./personnel";

/** A file as it will be stored. */
export interface FichierPrepare {
  blob: Blob;
  nom: string;
  mime: string;
}

/**
 * Writing and reading must agree on this name, or a stored file can't be found again.
 */
const ATTACHEMENT = "fichier";

/**
 * `nom` is the employee's name here, not the file's: the journal joins it to the wording of the
 * nature.
 */
const recit = (action: string, nature: DocumentEmploye["nature"], nom: string, parId: IdPersonne) =>
  entree(parId, action, joindre(nom, NATURES_FICHIER[nature]));

/**
 * The stored `nom` is the file's, while the employee's goes to the journal alone. `taille` comes
 * from the blob itself.
 */
export const ajouterDocumentEmploye = (
  { id: employeId, nom: employe }: EmployeNomme,
  { nature, fichier: { blob, nom, mime } }: { nature: DocumentEmploye["nature"]; fichier: FichierPrepare },
  parId: IdPersonne,
  id: IdDe<"document_employe">,
): Promise<DocumentEmploye> =>
  ecrireActe(
    {
      _id: id,
      type: "document_employe",
      employeId,
      nature,
      nom,
      mime,
      taille: blob.size,
      parId,
      _attachments: { [ATTACHEMENT]: { content_type: mime, data: blob } },
    },
    recit("personnel.document", nature, employe, parId),
  );

export async function retirerDocumentEmploye(
  { _id: documentId, nature }: Pick<DocumentEmploye, "_id" | "nature">,
  nom: string,
  parId: IdPersonne,
): Promise<void> {
  // The id derives from the removed document, so that a second removal aims at the same id instead
  // of adding another.
  const _id = `document_employe_retrait:${documentId}` as const;
  await ecrireDocuments(
    [{ _id, type: "document_employe_retrait", documentId, parId }],
    recit("personnel.document_retrait", nature, nom, parId),
  );
}

/** A page or a drawing with scripts would run as the application itself. */
const TYPES_MONTRES = /^(image\/(jpeg|png|webp)|application\/pdf)$/;

export async function lireFichierDocument(documentId: string): Promise<Blob> {
  const fichier = (await baseOperations.getAttachment(documentId, ATTACHEMENT)) as Blob;
  // A JPEG keeps its type, while `text/html` or `image/svg+xml` becomes
  // `application/octet-stream`. The slice spans the whole blob: only the type changes, not the
  // bytes.
  const type = TYPES_MONTRES.test(fichier.type) ? fichier.type : "application/octet-stream";
  return fichier.slice(0, fichier.size, type);
}
