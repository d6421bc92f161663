import { baseOperations } from "../bases";
import { aDesAcquis, estEntiere, type OperationRecue, retouches } from "../documents/acquis";

export interface LectureGroupee {
  results: { id: string; docs: ({ ok: OperationRecue } | { error: unknown })[] }[];
}

/**
 * What a remote database gave, less what would erase or rewrite an operation: anybody on the local network may answer in
 * the place of the local server.
 */
export async function sansRetouches({ results }: LectureGroupee): Promise<LectureGroupee> {
  const keys = results.flatMap(({ docs }) =>
    docs.flatMap((lu) => ("ok" in lu && aDesAcquis(lu.ok) ? lu.ok._id : [])),
  );
  const { rows } = keys.length ? await baseOperations.allDocs({ keys, include_docs: true }) : { rows: [] };
  const connues = new Map<string, OperationRecue>();
  for (const row of rows) if ("doc" in row && row.doc) connues.set(row.doc._id, row.doc);
  const estCrue = (recue: OperationRecue) => {
    const connue = connues.get(recue._id);
    return estEntiere(recue) && !(connue && retouches(connue, recue).length);
  };
  return {
    results: results.map(({ id, docs }) => ({
      id,
      docs: docs.filter((lu) => !("ok" in lu) || estCrue(lu.ok)),
    })),
  };
}
