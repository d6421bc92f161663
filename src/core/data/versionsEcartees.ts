import { type Base, baseOperations } from "./bases";
import { repos } from "./blocs";
import type { DocumentBase } from "./documents/commun";
import type { Documents, TypeOperation } from "./documents/definitions";
import { lireDocument } from "./lireDocument";

interface Ecart {
  gardee: DocumentBase;
  ecartee: DocumentBase;
}

const LOT = 1_000;

/** Ids under which more than one document stands, among what a database has learned since a place of its feed. */
export async function* parcourirDisputes(
  base: Base,
  depuis: number,
): AsyncGenerator<{ ids: string[]; sequence: number }> {
  for (let sequence = depuis; ; await repos()) {
    const { results, last_seq } = await base.changes({ since: sequence, limit: LOT, style: "all_docs" });
    if (!results.length) return;
    sequence = Number(last_seq);
    yield { ids: results.flatMap(({ id, changes }) => (changes.length > 1 ? id : [])), sequence };
    // Somebody may be waiting for the few of a start: those need no idle moment.
    if (results.length < LOT) return;
  }
}

type Plage = { keys: readonly string[] } | { startkey: string; endkey: string };

/** All that stands under each id; the first is the one that the lists of the store show. */
export async function lireVersions(base: Base, plage: Plage): Promise<DocumentBase[][]> {
  const { rows } = await base.allDocs({
    ...(plage as { keys: string[] }),
    include_docs: true,
    conflicts: true,
  });
  return Promise.all(
    rows.flatMap((ligne) => {
      if (!("doc" in ligne && ligne.doc)) return [];
      const { _conflicts = [], ...gardee } = ligne.doc;
      const autres = _conflicts.map((rev) => base.get(gardee._id, { rev }));
      return [Promise.all([gardee, ...autres]) as unknown as Promise<DocumentBase[]>];
    }),
  );
}

/**
 * Two devices out of touch may write different documents under one id. Replication keeps one for the lists of the store;
 * these are the others, each beside the one kept.
 */
export async function lireEcarts(plage: Plage): Promise<Ecart[]> {
  const versions = await lireVersions(baseOperations, plage);
  return versions.flatMap(([gardee, ...ecartees]) =>
    ecartees.flatMap((ecartee) => (gardee && lireDocument(ecartee) ? { gardee, ecartee } : [])),
  );
}

/** The versions of a type that its list doesn't show. */
export async function lireVersionsEcartees<T extends TypeOperation>(
  type: T,
  liste: readonly Documents[T][],
): Promise<Documents[T][]> {
  const ecarts = await lireEcarts({ startkey: `${type}:`, endkey: `${type}:\ufff0` });
  const cle = ({ _id, _rev }: DocumentBase) => `${_id} ${_rev}`;
  const versions = new Map(
    ecarts.flatMap(({ gardee, ecartee }) => [gardee, ecartee]).map((version) => [cle(version), version]),
  );
  for (const montree of liste) versions.delete(cle(montree));
  return [...versions.values()] as unknown as Documents[T][];
}
