import type { Inventaire, LigneInventaire } from "./documents/stock";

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

type Index = ReadonlyMap<unknown, unknown>;
const indexParListe = new WeakMap<object, Map<unknown, Index>>();

function conserver<I extends Index>(liste: object, cle: unknown, construire: () => I): I {
  const parCle = indexParListe.get(liste) ?? new Map<unknown, Index>();
  indexParListe.set(liste, parCle);
  const index = (parCle.get(cle) as I | undefined) ?? construire();
  parCle.set(cle, index);
  return index;
}

/**
 * Documents by key, in list order, built once per list. The key is a field name or a function; a function must be
 * the same object at each call (declared at the top of its file), else the index is built again. Documents without
 * the key are left out.
 */
export function indexer<T extends object, C extends keyof T>(
  liste: readonly T[],
  cle: C,
): ReadonlyMap<NonNullable<T[C]>, readonly T[]>;
export function indexer<T extends object, K>(
  liste: readonly T[],
  cle: (element: T) => K,
): ReadonlyMap<NonNullable<K>, readonly T[]>;
export function indexer<T extends object>(
  liste: readonly T[],
  cle: keyof T | ((element: T) => unknown),
): Index {
  return conserver(liste, cle, () => {
    const lire = typeof cle === "function" ? cle : (element: T) => element[cle];
    const index = new Map<unknown, T[]>();
    for (const element of liste) {
      const valeur = lire(element);
      if (valeur === undefined || valeur === null) continue;
      const groupe = index.get(valeur);
      if (groupe) groupe.push(element);
      else index.set(valeur, [element]);
    }
    return index;
  });
}

/** Each document by its `_id`, built once per list. */
export function indexerParId<T extends { _id: string }>(liste: readonly T[]): ReadonlyMap<string, T> {
  return conserver(liste, indexerParId, () => new Map(liste.map((element) => [element._id, element])));
}

/** Order by creation, oldest first. */
export const parCreation = (a: { creeLe: string }, b: { creeLe: string }): number =>
  a.creeLe < b.creeLe ? -1 : a.creeLe > b.creeLe ? 1 : 0;

/** A sorted copy, oldest first. */
export const trierParDate = <T extends { creeLe: string }>(liste: readonly T[]): T[] =>
  [...liste].sort(parCreation);

export function sommeDe<T>(liste: readonly T[], valeur: (element: T) => number): number {
  let somme = 0;
  for (const element of liste) somme += valeur(element);
  return somme;
}

export const sommeMontants = (liste: readonly { montant: number }[]): number =>
  sommeDe(liste, (element) => element.montant);

export const sommeChamp = <C extends string>(liste: readonly Record<C, number>[], champ: C): number =>
  sommeDe(liste, (element) => element[champ]);

const UN_JOUR_MS = 86_400_000;

/** Instant at which a line was counted: its own when it lies within the day before the count was written. */
export function dateLigneInventaire(inventaire: Inventaire, { compteLe }: LigneInventaire): string {
  const { creeLe } = inventaire;
  if (!compteLe || compteLe > creeLe || Date.parse(creeLe) - Date.parse(compteLe) > UN_JOUR_MS) return creeLe;
  return compteLe;
}
