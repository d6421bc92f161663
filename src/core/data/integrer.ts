/**
 * A copy of a sorted list without `retires` and with `ajouts` at their places. It compares only around the
 * insertions: sorting 50,000 documents again for each sale would hold up the till.
 */
export function integrer<T>(
  liste: readonly T[],
  comparer: (a: T, b: T) => number,
  retires: Iterable<T> = [],
  ajouts: Iterable<T> = [],
): readonly T[] {
  const ecartes = new Set(retires);
  const reste = ecartes.size ? liste.filter((element) => !ecartes.has(element)) : liste;
  const resultat: T[] = [];
  let debut = 0;
  for (const ajout of [...ajouts].sort(comparer)) {
    const place = placeDe(reste, ajout, comparer, debut);
    for (; debut < place; debut++) resultat.push(reste[debut] as T);
    resultat.push(ajout);
  }
  if (debut === 0 && resultat.length === 0) return reste;
  for (; debut < reste.length; debut++) resultat.push(reste[debut] as T);
  return resultat;
}

/** First place from `debut` on whose element comes after the new one. */
function placeDe<T>(
  liste: readonly T[],
  nouveau: T,
  comparer: (a: T, b: T) => number,
  debut: number,
): number {
  let bas = debut;
  let haut = liste.length;
  // Most documents are the newest of their list.
  if (haut > bas && comparer(liste[haut - 1] as T, nouveau) <= 0) return haut;
  while (bas < haut) {
    const milieu = (bas + haut) >>> 1;
    if (comparer(liste[milieu] as T, nouveau) <= 0) bas = milieu + 1;
    else haut = milieu;
  }
  return bas;
}
