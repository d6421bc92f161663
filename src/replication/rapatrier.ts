import type { Base } from "@/core/data/bases";
import { nouvelId } from "@/core/data/ecrireDocument";
import type { DocumentRecu } from "./fil";
import { noterProvenance } from "./provenance";

const LOT = 200;
/** Of the documents asked for by id, most are missing on both sides. */
const LOT_CLES = 1_000;

/**
 * Marks revisions that exist on this device only: they bring back a document that was deleted here. The lowest of their
 * height, they give way to the server's next change.
 */
export const MARQUE_RETABLI = "00000000";

export const estRetabli = (rev: string, marque = MARQUE_RETABLI): boolean =>
  rev.split("-")[1]?.startsWith(marque) ?? false;

export function* parLots<T>(elements: readonly T[], taille = LOT): Generator<T[]> {
  for (let debut = 0; debut < elements.length; debut += taille) yield elements.slice(debut, debut + taille);
}

export type LigneCle = {
  id?: string;
  key: string;
  error?: string;
  value?: { rev: string; deleted?: boolean };
};

export async function lireCles(base: Base, keys: string[]): Promise<LigneCle[]> {
  const { rows } = await base.allDocs({ keys });
  return rows as unknown as LigneCle[];
}

interface DocumentRevise {
  _id: string;
  _rev: string;
  _deleted?: boolean;
  _revisions: { start: number; ids: string[] };
}

/** A living document of the remote, perhaps already read. */
export interface Propose {
  id: string;
  revs: readonly string[];
  doc?: DocumentRecu;
}

/** A first and only revision needs no further reading: its history is itself. */
function entier({ revs, doc }: Propose): DocumentRevise[] {
  const [rang, empreinte = ""] = doc?._rev.split("-") ?? [];
  if (!doc || rang !== "1" || revs.length > 1 || doc._attachments) return [];
  return [{ ...doc, _revisions: { start: 1, ids: [empreinte] } }];
}

/**
 * Documents of the remote as the local database takes them: those that it lacks, even those deleted here by the purge, for
 * which a plain pull takes such a deletion for the newest state, and other revisions of those that it holds.
 */
export async function preparerRecus(
  locale: Base,
  distante: Base,
  proposes: readonly Propose[],
  marque = MARQUE_RETABLI,
): Promise<DocumentRevise[]> {
  const ici = new Map(
    (
      await lireCles(
        locale,
        proposes.map(({ id }) => id),
      )
    ).map((ligne) => [ligne.key, ligne]),
  );
  const supprime = (id: string) => !!ici.get(id)?.value?.deleted;
  // A product that is back in stock lost its mark for good.
  const absents = proposes.filter(
    ({ id }) => ici.get(id)?.error || (supprime(id) && !id.startsWith("rupture:")),
  );
  const changes = proposes.filter(({ id, revs }) => {
    const { value } = ici.get(id) ?? {};
    return value && !value.deleted && revs.some((rev) => rev !== value.rev);
  });
  const inconnues = changes.length
    ? await locale.revsDiff(Object.fromEntries(changes.map(({ id, revs }) => [id, [...revs]])))
    : {};
  const documents = absents.flatMap(entier);
  noterProvenance(distante, documents);
  const lus = new Set(documents.map(({ _id }) => _id));
  const aLire = [
    ...absents.flatMap(({ id }) => (lus.has(id) ? [] : { id })),
    ...Object.entries(inconnues as Record<string, { missing?: string[] }>).flatMap(([id, { missing = [] }]) =>
      missing.map((rev) => ({ id, rev })),
    ),
  ];
  for (const docs of parLots(aLire)) {
    const { results } = await distante.bulkGet({ docs, revs: true, attachments: true });
    for (const { docs: revisions } of results)
      for (const lu of revisions) if ("ok" in lu) documents.push(lu.ok as unknown as DocumentRevise);
  }
  return documents
    .filter(({ _deleted }) => !_deleted)
    .map((document) => (supprime(document._id) ? retabli(document, marque) : document));
}

/** On a poor line a thousand documents never arrive at once: those asked for in vain are asked for by halves. */
async function lireDistants(distante: Base, keys: string[]): Promise<Propose[]> {
  try {
    const { rows } = await distante.allDocs({ keys, include_docs: true, conflicts: true });
    return rows.flatMap((ligne) => {
      const doc = "doc" in ligne ? ligne.doc : undefined;
      return doc ? [{ id: doc._id, revs: [doc._rev, ...(doc._conflicts ?? [])], doc }] : [];
    });
  } catch (erreur) {
    if (keys.length < LOT) throw erreur;
    const milieu = keys.length >> 1;
    const debut = await lireDistants(distante, keys.slice(0, milieu));
    return [...debut, ...(await lireDistants(distante, keys.slice(milieu)))];
  }
}

/** Puts the remote's documents of these ids into the local database. Returns how many were missing. */
export async function rapatrier(
  locale: Base,
  distante: Base,
  ids: readonly string[],
  marque = MARQUE_RETABLI,
): Promise<number> {
  let arrives = 0;
  for (const lot of parLots(ids, LOT_CLES)) {
    const absents = (await lireCles(locale, lot)).filter(({ error, value }) => error || value?.deleted);
    if (!absents.length) continue;
    const proposes = await lireDistants(
      distante,
      absents.map(({ key }) => key),
    );
    const documents = await preparerRecus(locale, distante, proposes, marque);
    await locale.bulkDocs(documents, { new_edits: false });
    arrives += documents.length;
  }
  return arrives;
}

/** The same document under a revision of its own, beside the deletion: a living revision wins over a deleted one. */
export function retabli<D extends Pick<DocumentRevise, "_revisions">>(
  document: D,
  marque: string,
): D & { _rev: string } {
  const { start, ids } = document._revisions;
  const revision = marque + nouvelId().replaceAll("-", "").slice(marque.length);
  return {
    ...document,
    _rev: `${start + 1}-${revision}`,
    _revisions: { start: start + 1, ids: [revision, ...ids] },
  };
}
