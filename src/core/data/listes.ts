import type { Inventaire, LigneInventaire } from "./documents/stock";

export { indexer, indexerParId } from "./indexer";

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
