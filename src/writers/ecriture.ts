import { type Base, baseCatalogue, baseOperations } from "@/core/data/bases";
import { DejaEnregistre, estCleReprise, estCleSaisie } from "@/core/data/clesSaisies";
import type { Audit } from "@/core/data/documents/caisse";
import { type ADocument, cleId, type DocumentBase } from "@/core/data/documents/commun";
import type { Documents, TypeOperation } from "@/core/data/documents/definitions";
import { ecrireDocuments, estConflit, nomAppareil, type Operation } from "@/core/data/ecrireDocument";
import { identiques } from "@/core/data/identiques";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { resumer } from "@/core/settings/resumer";
import { joindre } from "@/core/settings/textes";

/** What the journal tells of a change: the old and the new total, where it moved. */
export const recitModification = (
  sujet: string,
  { avant, apres }: { avant: number; apres: number },
): string => joindre(sujet, avant !== apres && `${formaterMontant(avant)} → ${formaterMontant(apres)}`);

/**
 * For forms that change what an earlier press of theirs has recorded. One that came back after a cut may show what was
 * recorded just before: whoever goes on typing there means another one.
 */
export function refuserReprise(cle: string, deja: object | undefined): void {
  if (deja && estCleReprise(cle)) throw new DejaEnregistre(resumer(deja));
}

/** What the writer works out, draws or finds at each try, and nobody types. */
const CALCULES: ReadonlySet<string> = new Set([
  "_attachments",
  "_rev",
  "appareil",
  "creeLe",
  "fournisseurId",
  "le",
  "lots",
  "mouvementCaisseId",
  "remplace",
  "sessionId",
  "theorique",
  "valideParId",
]);

function saisiDans(valeur: unknown): unknown {
  if (Array.isArray(valeur)) return valeur.map(saisiDans);
  if (typeof valeur !== "object" || valeur === null) return valeur;
  const saisis = Object.entries(valeur).filter(([nom]) => !CALCULES.has(nom));
  return Object.fromEntries(saisis.map(([nom, sienne]) => [nom, saisiDans(sienne)]));
}

/** The number of an invoice is its supplier's; any other is drawn. */
const saisiDe = (document: { type: TypeOperation }): unknown =>
  saisiDans(document.type === "facture_fournisseur" ? document : { ...document, numero: undefined });

/**
 * What an earlier press of the same form has recorded, all at once: the first of these documents. Something else that was
 * typed since isn't taken for it.
 */
export async function retrouverActe<D extends ADocument<Operation>>(
  documents: readonly [D, ...ADocument<Operation>[]],
): Promise<D | undefined> {
  const [acte] = documents;
  if (!estCleSaisie(cleId(acte._id))) return undefined;
  const ecrits = await dejaEcrits<Operation>(documents.map(({ _id }) => _id));
  const deja = ecrits.find(({ _id }) => _id === acte._id);
  if (!deja) return undefined;
  const connus = new Map<string, Operation>(ecrits.map((ecrit) => [ecrit._id, ecrit]));
  const pareil = (document: ADocument<Operation>) => {
    const connu = connus.get(document._id);
    return connu && identiques(saisiDe(document), saisiDe(connu));
  };
  if (!documents.every(pareil)) throw new DejaEnregistre(resumer(deja));
  return deja as unknown as D;
}

type Acte<T extends TypeOperation> = { type: T } & ADocument<Documents[T]>;

/**
 * Puts an operation whose id was drawn for it, with its journal entries: only an earlier try can have used that id, and
 * what it wrote is the answer.
 */
export const ecrireActe = <T extends TypeOperation>(
  acte: Acte<T>,
  ...recit: readonly ADocument<Audit>[]
): Promise<Documents[T]> => ecrireActeAvec(acte, [], ...recit);

/** The same with what only makes sense together with it, in one write. */
export async function ecrireActeAvec<T extends TypeOperation>(
  acte: Acte<T>,
  suites: readonly ADocument<Operation>[],
  ...recit: readonly ADocument<Audit>[]
): Promise<Documents[T]> {
  const documents = [acte as ADocument<Operation>, ...suites] as const;
  const deja = await retrouverActe(documents);
  const ecrits = deja ? [deja] : await ecrireDocuments(documents, ...recit);
  const ecrit = ecrits.find(({ _id }) => _id === acte._id) ?? (await baseOperations.get(acte._id));
  return ecrit as unknown as Documents[T];
}

/** Nobody types which lots goods take: they follow the shelf, which an earlier try has changed. */
const sansLots = (valeur: unknown): unknown =>
  Array.isArray(valeur)
    ? valeur.map((element) => (element?.lots ? { ...element, lots: undefined } : element))
    : valeur;

/** Whether what is recorded comes from this device in the same words: a try that seemed to fail. */
export const essaiPrecedent = (document: ADocument<Operation>, deja: object): boolean =>
  Object.entries({ ...document, appareil: nomAppareil() }).every(
    ([nom, valeur]) =>
      nom === "lots" || identiques(sansLots(valeur), sansLots((deja as Record<string, unknown>)[nom])),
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
