/** A row of a list whose elements have no key of their own, such as an article that stands on it twice. */
export interface Rangee<L> {
  cle: string;
  ligne: L;
}

export const enRangees = <L>(lignes: readonly L[]): Rangee<L>[] =>
  lignes.map((ligne, rang) => ({ cle: String(rang), ligne }));

export const cleRangee = (rangee: Rangee<unknown>): string => rangee.cle;
