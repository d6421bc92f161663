/** For tests: what the writers left in the operations database. */
import { baseOperations } from "@/core/data/bases";
import type { Audit } from "@/core/data/documents/caisse";

/** The documents of one type, in the order in which they were written. */
export async function lire<D = { _id: string }>(type: string): Promise<D[]> {
  const { results } = await baseOperations.changes({ include_docs: true });
  return results.flatMap(({ id, doc, deleted }) =>
    id.startsWith(`${type}:`) && !deleted ? [doc as unknown as D] : [],
  );
}

export const journal = async (): Promise<string[]> =>
  (await lire<Audit>("audit")).map(({ action, detail }) => `${action} | ${detail}`);
