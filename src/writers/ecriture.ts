import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { ADocument, DocumentBase } from "@/core/data/documents/commun";
import { ecrireDocument, estConflit } from "@/core/data/ecrireDocument";

/** `type:uuid`, drawn for one act: only an earlier try of that same act can have used it. */
const ID_TIRE = /^[a-z_]+:[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/;

export interface Acte<D> {
  document: D;
  /** False when an earlier try had already written it. */
  nouveau: boolean;
}

/** Puts a document of the operations database; a second try under the same drawn id finds the first one's. */
export async function ecrireActe<D extends DocumentBase>(document: ADocument<D>): Promise<Acte<D>> {
  try {
    return { document: (await ecrireDocument(baseOperations, document)) as unknown as D, nouveau: true };
  } catch (erreur) {
    if (!estConflit(erreur) || !ID_TIRE.test(document._id)) throw erreur;
    return { document: (await baseOperations.get(document._id)) as unknown as D, nouveau: false };
  }
}

/** Puts a fact that can happen only once. False when it was already recorded. */
export async function ecrireUneFois<D extends DocumentBase>(document: ADocument<D>): Promise<boolean> {
  try {
    await ecrireDocument(baseOperations, document);
    return true;
  } catch (erreur) {
    if (estConflit(erreur)) return false;
    throw erreur;
  }
}

/**
 * Documents that carry their own instant, in one bulk write. A new one whose id is taken is already there; a change
 * whose revision another one overtook fails. Returns the ids that this call wrote.
 */
export async function ecrireEnLot(
  documents: readonly DocumentBase[],
  base = baseOperations,
): Promise<Set<string>> {
  const ecrits = new Set<string>();
  if (!documents.length) return ecrits;
  const reponses = await base.bulkDocs(documents.map((document) => sansVides(document)) as never[]);
  reponses.forEach((reponse, rang) => {
    const document = documents[rang] as DocumentBase;
    if (!("error" in reponse)) ecrits.add(document._id);
    else if (!estConflit(reponse) || "_rev" in document)
      throw Object.assign(new Error(reponse.message), reponse);
  });
  return ecrits;
}

/** As the database has it, where the store may be a moment late. */
export const lireOperation = <D>(id: string): Promise<D | undefined> =>
  baseOperations.get(id).then(
    (document) => document as unknown as D,
    (erreur) => {
      if (erreur?.status === 404) return undefined;
      throw erreur;
    },
  );

/** Without the fields that hold nothing, so that a record keeps only what was filled. */
export function sansVides<T extends object>(valeurs: T): T {
  return Object.fromEntries(Object.entries(valeurs).filter(([, valeur]) => valeur !== undefined)) as T;
}

/** A group of settings or details; one that holds nothing is not stored. */
export const rempli = <T extends object>(groupe: T | undefined): T | undefined =>
  groupe && Object.keys(groupe).length ? groupe : undefined;

/** Every record of one type, read from the catalogue database itself, so that one written a moment ago counts. */
export async function lireCatalogueParType<D extends DocumentBase>(type: D["type"]): Promise<D[]> {
  const { rows } = await baseCatalogue.allDocs({
    include_docs: true,
    startkey: `${type}:`,
    endkey: `${type}:\ufff0`,
  });
  return rows.flatMap((rangee) => (rangee.doc ? [rangee.doc as unknown as D] : []));
}
