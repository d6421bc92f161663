import type { Inventaire, Mouvement } from "@/core/data/documents/stock";

/** Note of what an article starts with: it stays French, whatever the language. */
export const NOTE_STOCK_INITIAL = "Stock initial";
/** Reference of what came with an import; the first ones carry no note. */
export const REFERENCE_IMPORT = "Import";

/** Neither bought nor found by a count: what was on the shelf when the article was entered. */
export const estStockInitial = ({
  note,
  reference,
  fournisseur,
}: Pick<Inventaire, "note"> & Partial<Pick<Mouvement, "reference" | "fournisseur">>): boolean =>
  note === NOTE_STOCK_INITIAL || (reference === REFERENCE_IMPORT && !fournisseur);
