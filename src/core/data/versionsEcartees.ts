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
  }
}

/**
 * Two devices out of touch may write different documents under one id. Replication keeps one for the lists of the store;
 * these are the others, each beside the one kept.
 */
export async function lireEcarts(
  plage: { keys: readonly string[] } | { startkey: string; endkey: string },
): Promise<Ecart[]> {
  const { rows } = await baseOperations.allDocs({
    ...(plage as { keys: string[] }),
    include_docs: true,
    conflicts: true,
  });
  const ecarts = await Promise.all(
    rows.flatMap((ligne) => {
      const gardee = "doc" in ligne && ligne.doc;
      if (!gardee) return [];
      return (gardee._conflicts ?? []).map(async (rev) => ({
        gardee: gardee as unknown as DocumentBase,
        ecartee: (await baseOperations.get(gardee._id, { rev })) as unknown as DocumentBase,
      }));
    }),
  );
  return ecarts.filter(({ ecartee }) => lireDocument(ecartee));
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
