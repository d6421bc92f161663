/** A map whose keys stay: another value in it costs the copy of a list, far less than that of a map. */
export class CarteFixe<V> implements ReadonlyMap<string, V> {
  constructor(
    /** Rank of each key in the list. */
    private readonly rangs: ReadonlyMap<string, number>,
    private readonly liste: readonly V[],
  ) {}

  get size(): number {
    return this.liste.length;
  }
  get(cle: string): V | undefined {
    const rang = this.rangs.get(cle);
    return rang === undefined ? undefined : this.liste[rang];
  }
  has(cle: string): boolean {
    return this.rangs.has(cle);
  }
  keys(): MapIterator<string> {
    return this.rangs.keys();
  }
  values(): MapIterator<V> {
    return this.liste.values();
  }
  *entries(): MapIterator<[string, V]> {
    for (const [cle, rang] of this.rangs) yield [cle, this.liste[rang] as V];
  }
  [Symbol.iterator](): MapIterator<[string, V]> {
    return this.entries();
  }
  forEach(faire: (valeur: V, cle: string, carte: ReadonlyMap<string, V>) => void): void {
    for (const [cle, valeur] of this.entries()) faire(valeur, cle, this);
  }
}
