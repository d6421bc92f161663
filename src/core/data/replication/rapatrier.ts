import type { Base } from "../bases";
import type { Selecteur } from "../documents/gardes";
import { nouvelId } from "../ecrireDocument";

const LOT = 200;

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

/**
 * Puts the remote's documents of these ids into the local database, even those deleted here by the purge: a plain
 * pull takes such a deletion for the newest state. Returns how many were missing.
 */
export async function rapatrier(
  locale: Base,
  distante: Base,
  ids: readonly string[],
  marque = MARQUE_RETABLI,
): Promise<number> {
  let arrives = 0;
  for (const lot of parLots(ids)) {
    const ici = new Map((await lireCles(locale, lot)).map((ligne) => [ligne.key, ligne]));
    const absents = lot.filter((id) => ici.get(id)?.error || ici.get(id)?.value?.deleted);
    const la = absents.length ? await lireCles(distante, absents) : [];
    const voulus = la.filter(({ error, value }) => !error && !value?.deleted).map(({ key: id }) => ({ id }));
    if (!voulus.length) continue;
    const { results } = await distante.bulkGet({ docs: voulus, revs: true, attachments: true });
    const documents = results
      .flatMap(({ docs }) =>
        docs.flatMap((doc) => ("ok" in doc ? (doc.ok as unknown as DocumentRevise) : [])),
      )
      .filter(({ _deleted }) => !_deleted)
      .map((document) => (ici.get(document._id)?.value?.deleted ? retabli(document, marque) : document));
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

/** Ids of the remote's living documents that match, oldest change first, page by page. */
export async function* idsDistants(distante: Base, selecteur?: Selecteur): AsyncGenerator<string[]> {
  const limite = 2_000;
  let depuis: string | number = 0;
  let page: PouchDB.Core.ChangesResponse<object>;
  do {
    page = await distante.changes({ since: depuis, limit: limite, batch_size: limite, selector: selecteur });
    yield page.results.filter(({ deleted }) => !deleted).map(({ id }) => id);
    depuis = page.last_seq;
  } while (page.results.length === limite);
}

/** Brings back what the purge had hidden among the documents that match. */
export async function retablir(locale: Base, distante: Base, selecteur?: Selecteur): Promise<void> {
  for await (const ids of idsDistants(distante, selecteur)) {
    for (const lot of parLots(ids)) {
      const caches = (await lireCles(locale, lot))
        .filter(({ value }) => value?.deleted)
        .map(({ key }) => key);
      await rapatrier(
        locale,
        distante,
        caches.filter((id) => !id.startsWith("rupture:")),
      );
    }
  }
}
