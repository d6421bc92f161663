import { baseOperations } from "./bases";
import type { DocumentBase } from "./documents/commun";
import type { Documents, TypeOperation } from "./documents/definitions";
import { lireDocument } from "./lireDocument";

interface Ecart {
  gardee: DocumentBase;
  ecartee: DocumentBase;
}

/**
 * Two devices out of touch may write different documents under one id. Replication keeps one for the lists of the store;
 * these are the others, each beside the one kept.
 */
export async function lireEcarts(
  plage: { keys: string[] } | { startkey: string; endkey: string },
): Promise<Ecart[]> {
  const { rows } = await baseOperations.allDocs({ ...plage, include_docs: true, conflicts: true });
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

/** Those of a type. */
export async function lireVersionsEcartees<T extends TypeOperation>(type: T): Promise<Documents[T][]> {
  const ecarts = await lireEcarts({ startkey: `${type}:`, endkey: `${type}:\ufff0` });
  return ecarts.map(({ ecartee }) => ecartee as unknown as Documents[T]);
}
