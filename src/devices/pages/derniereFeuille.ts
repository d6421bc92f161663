/** Rows that go with what follows them, so that no sheet carries signatures alone. */
const DERNIERES_LIGNES = 2;

/** How many rows stand before them: an even number, which keeps the stripes. */
export const rangAvantFin = (lignes: number): number => Math.max(0, lignes - DERNIERES_LIGNES - (lignes % 2));
