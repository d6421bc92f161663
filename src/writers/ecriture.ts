import { type Base, baseCatalogue, baseOperations } from "@/core/data/bases";
import { DejaEnregistre, estCleReprise, estCleSaisie } from "@/core/data/clesSaisies";
import type { Audit } from "@/core/data/documents/caisse";
import { type ADocument, cleId, type DocumentBase } from "@/core/data/documents/commun";
import type { Documents, TypeOperation } from "@/core/data/documents/definitions";
import { ecrireDocuments, estConflit, nomAppareil, type Operation } from "@/core/data/ecrireDocument";
import { identiques } from "@/core/data/identiques";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";

/** What a document is about, for whoever entered it. */
function resumer(document: object): string {
  const { numero, nom, client, objet, montant, motif } = document as Partial<
    Record<"numero" | "nom" | "objet" | "motif", string>
  > & { montant?: number; client?: { nom: string } };
  const somme = montant !== undefined && formaterMontant(montant);
  return joindre(numero, nom ?? client?.nom, objet, somme, motif && traduireStocke(motif));
}

/**
 * For forms that change what an earlier press of theirs has recorded. One that came back after a cut may show what was
 * recorded just before: whoever goes on typing there means another one.
 */
export function refuserReprise(cle: string, deja: object | undefined): void {
  if (deja && estCleReprise(cle)) throw new DejaEnregistre(resumer(deja));
}

/** What an earlier try has recorded. Where a form has drawn the id, something else that was typed since isn't taken for it. */
export async function retrouverActe(document: ADocument<Operation>): Promise<Operation> {
  const deja = (await baseOperations.get(document._id)) as unknown as Operation;
  // Nobody types a number: each try draws the next one.
  const { numero: _, ...saisi } = { numero: undefined, ...document };
  if (estCleSaisie(cleId(document._id)) && !essaiPrecedent(saisi as ADocument<Operation>, deja))
    throw new DejaEnregistre(resumer(deja));
  return deja;
}

/**
 * Puts an operation whose id was drawn for it, with its journal entries: only an earlier try can have used that id, and
 * what it wrote is the answer.
 */
export async function ecrireActe<T extends TypeOperation>(
  document: { type: T } & ADocument<Documents[T]>,
  ...recit: readonly ADocument<Audit>[]
): Promise<Documents[T]> {
  const [ecrit] = await ecrireDocuments([document as ADocument<Operation>], ...recit);
  return (ecrit ?? (await retrouverActe(document as ADocument<Operation>))) as Documents[T];
}

/** Whether what is recorded comes from this device in the same words: a try that seemed to fail. */
export const essaiPrecedent = (document: ADocument<Operation>, deja: object): boolean =>
  Object.entries({ ...document, appareil: nomAppareil() }).every(([nom, valeur]) =>
    identiques(valeur, (deja as Record<string, unknown>)[nom]),
  );

/**
 * Puts a fact that can happen only once, with its journal entries. False when it was already recorded, unless by an
 * earlier try.
 */
export async function ecrireUneFois(
  document: ADocument<Operation>,
  ...recit: readonly ADocument<Audit>[]
): Promise<boolean> {
  if ((await ecrireDocuments([document], ...recit)).length) return true;
  return essaiPrecedent(document, await baseOperations.get(document._id));
}

/** The same for those to whom it matters whose it is: a fact that somebody else recorded fails with a conflict. */
export async function ecrireFait<T extends TypeOperation>(
  document: { type: T } & ADocument<Documents[T]>,
  ...recit: readonly ADocument<Audit>[]
): Promise<Documents[T]> {
  if (!(await ecrireUneFois(document as ADocument<Operation>, ...recit)))
    throw Object.assign(new Error(traduire("Déjà enregistré")), { status: 409 });
  return (await baseOperations.get(document._id)) as unknown as Documents[T];
}

/**
 * Documents that carry their own instant, in one bulk write. A new one whose id is taken is already there; a change
 * whose revision another one overtook fails. Returns the ids that this call wrote.
 */
export async function ecrireEnLot(
  documents: readonly DocumentBase[],
  base: Base = baseOperations,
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

/** Those of some operations that an earlier try has written. */
export async function dejaEcrits<D extends object>(ids: readonly string[]): Promise<D[]> {
  const { rows } = await baseOperations.allDocs({ keys: [...ids], include_docs: true });
  return rows.flatMap((rangee) => ("doc" in rangee && rangee.doc ? [rangee.doc as unknown as D] : []));
}

/** Without the fields that hold nothing, so that a record keeps only what was filled. */
export function sansVides<T extends object>(valeurs: T): T {
  return Object.fromEntries(Object.entries(valeurs).filter(([, valeur]) => valeur !== undefined)) as T;
}

/** Every record of one type, read from the catalogue database itself, so that one written a moment ago counts. */
export async function lireCatalogueParType<D extends DocumentBase>(type: D["type"]): Promise<D[]> {
  const { rows } = await baseCatalogue.allDocs({
    include_docs: true,
    startkey: `${type}:`,
    endkey: `${type}:\ufff0`,
  });
  return rows.flatMap((rangee) => (rangee.doc ? [rangee.doc as unknown as D] : []));
}
