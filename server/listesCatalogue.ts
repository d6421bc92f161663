import { COLLECTION_PAR_TYPE } from "@/core/data/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { Catalogue } from "@/domain/catalogue/gestion/regle";
import type { BaseDocuments, DocumentCouch } from "./baseDocuments";

const typeDe = (id: string) => id.slice(0, id.indexOf(":"));

const connues = new WeakMap<BaseDocuments, { sequence: number; listes: Map<string, DocumentCouch[]> }>();

/**
 * The records of a catalogue by lists, as the rules of management read them. A record belongs to the list that its id
 * names, whatever type it gives itself. Only the lists where something changed are read again.
 */
export function listesCatalogue(base: BaseDocuments): Catalogue {
  const lues = connues.get(base) ?? { sequence: 0, listes: new Map() };
  connues.set(base, lues);
  const { results, last_seq } = base.changements({ depuis: lues.sequence });
  for (const { id } of results) lues.listes.delete(typeDe(id));
  lues.sequence = last_seq;
  const listes = Object.entries(COLLECTION_PAR_TYPE).map(([type, collection]) => [
    collection,
    {
      enumerable: true,
      get: () => {
        const liste = lues.listes.get(type) ?? base.documents(type);
        lues.listes.set(type, liste);
        return liste as unknown as DocumentBase[];
      },
    },
  ]);
  return Object.defineProperties({}, Object.fromEntries(listes)) as Catalogue;
}
