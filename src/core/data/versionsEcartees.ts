import { baseOperations } from "./bases";
import type { DocumentBase } from "./documents/commun";
import type { Documents, TypeOperation } from "./documents/definitions";
import { lireDocument } from "./lireDocument";

/**
 * Two devices out of touch may write different documents under one id. Replication keeps one for the lists of the store;
 * these are the others of a type.
 */
export async function lireVersionsEcartees<T extends TypeOperation>(type: T): Promise<Documents[T][]> {
  const { rows } = await baseOperations.allDocs({
    startkey: `${type}:`,
    endkey: `${type}:\ufff0`,
    include_docs: true,
    conflicts: true,
  });
  const ecartees = await Promise.all(
    rows.flatMap(({ id, doc }) => (doc?._conflicts ?? []).map((rev) => baseOperations.get(id, { rev }))),
  );
  return (ecartees as unknown as DocumentBase[]).filter((document) =>
    lireDocument(document),
  ) as unknown as Documents[T][];
}
