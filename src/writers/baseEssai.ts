/** For tests: what the writers left in the operations database, and how it fails. */
// The store reads what was written.
import "@/core/data/magasin";
import { vi } from "vitest";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { Audit } from "@/core/data/documents/caisse";
import { CATALOGUE, type TypeCatalogue, type TypeOperation } from "@/core/data/documents/definitions";

/** The documents of one type, in the order in which they were written. */
export async function lire<D = { _id: string }>(type: string): Promise<D[]> {
  const { results } = await baseOperations.changes({ include_docs: true });
  return results.flatMap(({ id, doc, deleted }) =>
    id.startsWith(`${type}:`) && !deleted ? [doc as unknown as D] : [],
  );
}

export const journal = async (): Promise<string[]> =>
  (await lire<Audit>("audit")).map(({ action, detail }) => `${action} | ${detail}`);

/** The disk refuses, once, documents of that type, or breaks off once they are written. */
export function panneEcriture(
  message: string,
  type: TypeOperation | TypeCatalogue = "ligne",
  apresEcriture = false,
) {
  const base = type in CATALOGUE ? baseCatalogue : baseOperations;
  const ecrire = base.bulkDocs.bind(base) as (...args: unknown[]) => Promise<never>;
  const espion = vi.spyOn(base, "bulkDocs").mockImplementation((async (
    documents: { type?: string }[],
    ...reste: unknown[]
  ) => {
    // A put comes by here too, with an object.
    if (![documents].flat().some((document) => document.type === type)) return ecrire(documents, ...reste);
    espion.mockRestore();
    if (apresEcriture) await ecrire(documents, ...reste);
    throw new Error(message);
  }) as never);
}
