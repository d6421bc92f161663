import type { DEFINITIONS, Documents, TypeDocument } from "./definitions";

/** The document type of each list of the central store. */
export type DocumentsParCollection = {
  [T in TypeDocument as (typeof DEFINITIONS)[T]["liste"]]: Documents[T];
};

export type Collection = keyof DocumentsParCollection;
export type Collections = { readonly [C in Collection]: readonly DocumentsParCollection[C][] };
