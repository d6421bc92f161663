import type { Collection, Collections } from "./documents/collections";
import { typeId } from "./documents/commun";
import { CATALOGUE, DEFINITIONS, type TypeDocument } from "./documents/definitions";
import { type Ordre, parId } from "./documents/ordres";

/** The list of the central store that holds each document type. */
export const COLLECTION_PAR_TYPE = Object.fromEntries(
  Object.entries(DEFINITIONS).map(([type, { liste }]) => [type, liste]),
) as { readonly [T in TypeDocument]: (typeof DEFINITIONS)[T]["liste"] };

/** The list that holds the document of an id. */
export function collectionDe(id: string): Collection | undefined {
  const type = typeId(id);
  return Object.hasOwn(COLLECTION_PAR_TYPE, type) ? COLLECTION_PAR_TYPE[type as TypeDocument] : undefined;
}

export const COLLECTIONS: readonly Collection[] = Object.values(COLLECTION_PAR_TYPE);

export const COLLECTIONS_CATALOGUE: ReadonlySet<Collection> = new Set(
  Object.values(CATALOGUE).map(({ liste }) => liste),
);

export const COLLECTIONS_VIDES = Object.fromEntries(
  COLLECTIONS.map((collection) => [collection, []]),
) as unknown as Collections;

const ORDRES = new Map<string, Ordre>(
  Object.values(DEFINITIONS).flatMap((definition) =>
    "ordre" in definition ? [[definition.liste, definition.ordre]] : [],
  ),
);

/** Total order of a list: documents of equal rank follow their ids, as the database lists them. */
export function ordreCollection(collection: string): Ordre {
  const ordre = ORDRES.get(collection);
  return ordre ? (a, b) => ordre(a, b) || parId(a, b) : parId;
}
