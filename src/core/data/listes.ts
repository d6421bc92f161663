import type { Collection, Collections } from "./documents/collections";
import { parCreation } from "./documents/ordres";
import type { Inventaire, LigneInventaire } from "./documents/stock";

export { grouper, indexer, indexerParId } from "./indexer";

/** Keeps the last result while the arguments are the same objects. */
export function memoriser<A extends readonly unknown[], R>(calculer: (...args: A) => R): (...args: A) => R {
  let derniers: A | undefined;
  let resultat: R;
  return (...args) => {
    if (
      !derniers ||
      args.length !== derniers.length ||
      args.some((arg, i) => !Object.is(arg, derniers?.[i]))
    ) {
      resultat = calculer(...args);
      derniers = args;
    }
    return resultat;
  };
}

/**
 * A selector of the store that keeps its last result while the named lists, and whatever else it is given, are the same
 * objects. The calculation gets no other list: it can't read one that it doesn't follow. What is asked for each order or
 * line goes through `memoriser` with the lists themselves, which costs less at each call.
 */
export function memoriserListes<N extends Collection, A extends readonly unknown[], R>(
  noms: readonly N[],
  calculer: (listes: Pick<Collections, N>, ...reste: A) => R,
): (donnees: Pick<Collections, N>, ...reste: A) => R {
  const garder = memoriser((...valeurs: unknown[]) => {
    const listes = Object.fromEntries(noms.map((nom, i) => [nom, valeurs[i]]));
    return calculer(listes as Pick<Collections, N>, ...(valeurs.slice(noms.length) as unknown as A));
  });
  return (donnees, ...reste) => garder(...noms.map((nom) => donnees[nom]), ...reste);
}

/** Tells what was created in [debut, fin[. */
export const creeEntre =
  (debut: string, fin: string) =>
  ({ creeLe }: { creeLe: string }): boolean =>
    creeLe >= debut && creeLe < fin;

/** A sorted copy, oldest first. */
export const trierParDate = <T extends { creeLe: string }>(liste: readonly T[]): T[] =>
  [...liste].sort(parCreation);

/** The latest of some documents, in whatever order they arrived. */
export const plusRecent = <T extends { creeLe: string }>(liste: readonly T[] = []): T | undefined =>
  liste.length > 1 ? trierParDate(liste).at(-1) : liste[0];

export function sommeDe<T>(liste: readonly T[], valeur: (element: T) => number): number {
  let somme = 0;
  for (const element of liste) somme += valeur(element);
  return somme;
}

export const sommeMontants = (liste: readonly { montant: number }[]): number =>
  sommeDe(liste, (element) => element.montant);

/** What the elements of each key add up to. */
export function sommesPar<T, K>(
  elements: Iterable<T>,
  cle: (element: T) => K,
  valeur: (element: T) => number,
): Map<K, number> {
  const sommes = new Map<K, number>();
  for (const element of elements) {
    const sienne = cle(element);
    sommes.set(sienne, (sommes.get(sienne) ?? 0) + valeur(element));
  }
  return sommes;
}

export const quantitesParLigne = (lignes: Iterable<{ ligneId: string; qte: number }>): Map<string, number> =>
  sommesPar(
    lignes,
    ({ ligneId }) => ligneId,
    ({ qte }) => qte,
  );

export const sommeChamp = <C extends string>(liste: readonly Record<C, number>[], champ: C): number =>
  sommeDe(liste, (element) => element[champ]);

const UN_JOUR_MS = 86_400_000;

/** Instant at which a line was counted: its own when it lies within the day before the count was written. */
export function dateLigneInventaire(
  { creeLe }: Pick<Inventaire, "creeLe">,
  { compteLe }: LigneInventaire,
): string {
  if (!compteLe || compteLe > creeLe || Date.parse(creeLe) - Date.parse(compteLe) > UN_JOUR_MS) return creeLe;
  return compteLe;
}
