import { COLLECTION_PAR_TYPE, collectionDe, ordreCollection } from "@/core/data/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { transmettreIndex } from "@/core/data/indexer";
import { integrer } from "@/core/data/integrer";
import { grouper, indexerParId } from "@/core/data/listes";
import type { Catalogue } from "@/domain/catalogue/gestion/regle";
import type { BaseDocuments } from "./baseDocuments";

type Listes = Record<string, readonly DocumentBase[]>;

const connues = new WeakMap<BaseDocuments, { sequence: number; listes: Listes }>();

/**
 * The records of a catalogue by lists, as the rules of management read them, brought up to date with what changed. A
 * record belongs to the list that its id names, whatever type it gives itself.
 */
export function listesCatalogue(base: BaseDocuments): Catalogue {
  const vides = Object.fromEntries(Object.values(COLLECTION_PAR_TYPE).map((collection) => [collection, []]));
  const lues = connues.get(base) ?? { sequence: 0, listes: vides };
  connues.set(base, lues);
  const { results, last_seq } = base.changements({ depuis: lues.sequence, avecDocuments: true });
  lues.sequence = last_seq;
  for (const [collection, changements] of grouper(results, ({ id }) => collectionDe(id) ?? "")) {
    const ancienne = lues.listes[collection] ?? [];
    const parId = indexerParId(ancienne);
    const retires = changements.flatMap(({ id }) => parId.get(id) ?? []);
    const ajouts = changements.flatMap(({ doc, deleted }) => (deleted || !doc ? [] : doc)) as never[];
    const ordre = ordreCollection(collection);
    const nouvelle = integrer(ancienne, ordre, retires, ajouts);
    transmettreIndex(ancienne, nouvelle, ordre, { retires, ajouts });
    lues.listes[collection] = nouvelle;
  }
  return lues.listes as unknown as Catalogue;
}
