/**
 * What a list of documents holds on top of an earlier state of itself, wherever it was inserted. Nothing when a
 * document was changed or removed since: a result computed from the earlier list can then not be extended.
 */
export function ajoutsDepuis<T>(avant: readonly T[], apres: readonly T[]): readonly T[] | undefined {
  const ajouts: T[] = [];
  if (avant === apres) return ajouts;
  const attendus = apres.length - avant.length;
  let vus = 0;
  for (const element of apres) {
    if (vus < avant.length && element === avant[vus]) vus++;
    else if (ajouts.push(element) > attendus) return;
  }
  return vus === avant.length ? ajouts : undefined;
}

/** The earlier of two lists as long as both hold the same: whoever follows it then sees no change. */
export const listeStable = <T>(avant: readonly T[], apres: readonly T[]): readonly T[] =>
  apres.length === avant.length && apres.every((element, i) => element === avant[i]) ? avant : apres;

/** A filter whose result keeps its identity until one of the documents that pass changes. */
export function filtreStable<T, S extends T>(
  garder: (element: T) => element is S,
): (liste: readonly T[]) => readonly S[] {
  let derniere: readonly T[] | undefined;
  let gardes: readonly S[] = [];
  return (liste) => {
    if (liste === derniere) return gardes;
    gardes = listeStable(gardes, liste.filter(garder));
    derniere = liste;
    return gardes;
  };
}
