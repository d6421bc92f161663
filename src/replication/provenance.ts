import type { Base } from "@/core/data/bases";

/** By remote, the revisions that it gave to this page. */
const donnees = new WeakMap<Base, Set<string>>();

export function noterProvenance(distante: Base, documents: readonly { _id: string; _rev?: string }[]): void {
  const siennes = donnees.get(distante) ?? new Set();
  donnees.set(distante, siennes);
  for (const { _id, _rev } of documents) siennes.add(`${_id} ${_rev}`);
}

/** Whether a revision came from that remote, which then needn't be told of it. Answers once: a device receives millions. */
export const vientDe = (distante: Base, id: string, rev: string): boolean =>
  donnees.get(distante)?.delete(`${id} ${rev}`) ?? false;
