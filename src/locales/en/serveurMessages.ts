/**
 * Exports two empty tables of texts, one by default, one named.
 */
export default {} satisfies Record<string, string>;

export const gabarits = {} satisfies Record<string, string>;
