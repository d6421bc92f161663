import { estEntiere, type OperationRecue, retouches } from "@/core/data/acquis";
import { baseOperations } from "@/core/data/bases";
import { lireVersions } from "@/core/data/versionsEcartees";

export interface LectureGroupee {
  results: { id: string; docs: ({ ok: OperationRecue } | { error: unknown })[] }[];
}

/**
 * What a remote database gave, less what would erase or rewrite an operation: anybody on the local network may answer in
 * the place of the local server. The central server's own word is weighed when it refuses this device's.
 */
export async function sansRetouches(
  { results }: LectureGroupee,
  deCentrale: boolean,
): Promise<LectureGroupee> {
  const versions = deCentrale
    ? []
    : await lireVersions(baseOperations, { keys: results.map(({ id }) => id) });
  const connues = new Map<string, readonly OperationRecue[]>(
    versions.map((siennes) => [siennes[0]?._id ?? "", siennes]),
  );
  const estCrue = (recue: OperationRecue) =>
    estEntiere(recue) && !(connues.get(recue._id) ?? []).some((connue) => retouches(connue, recue).length);
  return {
    results: results.map(({ id, docs }) => ({
      id,
      docs: docs.filter((lu) => !("ok" in lu) || estCrue(lu.ok)),
    })),
  };
}
