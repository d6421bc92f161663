import { COLLECTIONS } from "./collections";
import type { Collection, Collections } from "./documents/collections";
import { parCreation } from "./documents/ordres";
import type { Inventaire, LigneInventaire } from "./documents/stock";
import { grouper, indexer, indexerParId } from "./indexer";

export { grouper, indexer, indexerParId };

/** The same value, or an object written anew around the same values, as `{ debut, fin }` at each call. */
function memeArgument(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!estSimple(a) || !estSimple(b)) return false;
  const cles = Object.keys(a);
  return cles.length === Object.keys(b).length && cles.every((cle) => cle in b && Object.is(a[cle], b[cle]));
}

const estSimple = (valeur: unknown): valeur is Record<string, unknown> =>
  typeof valeur === "object" && valeur !== null && Object.getPrototypeOf(valeur) === Object.prototype;

/** Keeps the last result while the arguments are the same. */
export function memoriser<A extends readonly unknown[], R>(calculer: (...args: A) => R): (...args: A) => R {
  let derniers: A | undefined;
  let resultat: R;
  return (...args) => {
    if (
      !derniers ||
      args.length !== derniers.length ||
      args.some((arg, i) => !memeArgument(arg, derniers?.[i]))
    ) {
      resultat = calculer(...args);
      derniers = args;
    }
    return resultat;
  };
}

type Lues = { [C in Collection]?: Collections[C] };

/** The lists as a calculation sees them: each is noted when it is first read, and may only be read while it runs. */
function ouvrirLectures(donnees: Collections) {
  const lues: Lues = {};
  const listes = {} as Collections;
  let source: Collections | undefined = donnees;
  const lire = <C extends Collection>(nom: C) => {
    if (!source) throw new Error(`${nom}: read it before the selector returns, so that it is followed.`);
    const liste = source[nom];
    lues[nom] = liste as Lues[C];
    Object.defineProperty(listes, nom, { value: liste, enumerable: true });
    return liste;
  };
  for (const nom of COLLECTIONS)
    Object.defineProperty(listes, nom, { get: () => lire(nom), enumerable: true, configurable: true });
  const fermer = () => {
    // Kept, it would hold back the documents of a past state of the store.
    source = undefined;
  };
  return { lues, listes, fermer };
}

/**
 * A calculation about one document that keeps its last result for each of them: among thousands, what happened to one is
 * worked out alone, and the others stay the same objects.
 */
export function memoriserParDocument<D extends object, A extends readonly unknown[], R>(
  calculer: (document: D, ...args: A) => R,
): (document: D, ...args: A) => R {
  const connus = new WeakMap<D, (...args: A) => R>();
  return (document, ...args) => {
    let sien = connus.get(document);
    if (!sien) {
      sien = memoriser((...autres: A) => calculer(document, ...autres));
      connus.set(document, sien);
    }
    return sien(...args);
  };
}

/**
 * A selector of the store that keeps its last result while the lists that it read, and whatever else it is given, are the
 * same. What is asked for each order or line goes through `memoriser` with the lists themselves, which costs less
 * at each call.
 */
export function memoriserListes<A extends readonly unknown[], R>(
  calculer: (donnees: Collections, ...reste: A) => R,
): (donnees: Collections, ...reste: A) => R {
  let lues: Lues | undefined;
  let dernier: A;
  let resultat: R;
  const aJour = (donnees: Collections, reste: A) =>
    lues &&
    reste.length === dernier.length &&
    reste.every((valeur, i) => memeArgument(valeur, dernier[i])) &&
    Object.entries(lues).every(([nom, liste]) => donnees[nom as Collection] === liste);
  return (donnees, ...reste) => {
    if (aJour(donnees, reste)) return resultat;
    const lectures = ouvrirLectures(donnees);
    resultat = calculer(lectures.listes, ...reste);
    lectures.fermer();
    lues = lectures.lues;
    dernier = reste;
    return resultat;
  };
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

interface Changement {
  _id: string;
  creeLe: string;
  remplace?: string;
}

/**
 * A sorted copy, oldest first, where each change follows the one that it names: a device whose clock ran ahead doesn't
 * keep its own above those that came after.
 */
export function trierChangements<T extends Changement>(liste: readonly T[]): T[] {
  const tries = trierParDate(liste);
  /** How many others, not yet placed, come after each. */
  const suivants = new Map<string, number>();
  for (const { remplace } of liste) if (remplace) suivants.set(remplace, (suivants.get(remplace) ?? 0) + 1);
  if (!suivants.size) return tries;
  const places: T[] = [];
  const retenus = new Map<string, T>();
  const placer = (changement: T) => {
    places.push(changement);
    const { remplace = "" } = changement;
    const restants = (suivants.get(remplace) ?? 0) - 1;
    suivants.set(remplace, restants);
    const retenu = restants === 0 && retenus.get(remplace);
    if (retenu) placer(retenu);
  };
  for (const changement of tries.reverse())
    if (suivants.get(changement._id)) retenus.set(changement._id, changement);
    else placer(changement);
  return places.reverse();
}

/** The change that stands. */
export const dernierChangement = <T extends Changement>(liste: readonly T[] = []): T | undefined =>
  liste.length > 1 ? trierChangements(liste).at(-1) : liste[0];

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

export interface DernierCompte {
  /** The count that an article's level starts from. */
  _id: string;
  creeLe: string;
}

/** The last count of each article. */
export function derniersComptes(inventaires: readonly Inventaire[]): ReadonlyMap<string, DernierCompte> {
  const comptes = inventaires.flatMap((inventaire) =>
    inventaire.lignes.map((ligne) => ({
      _id: inventaire._id,
      articleId: ligne.articleId,
      creeLe: dateLigneInventaire(inventaire, ligne),
      remplace: ligne.remplace,
    })),
  );
  return new Map(
    Array.from(
      grouper(comptes, ({ articleId }) => articleId),
      ([articleId, siens]) => [articleId, dernierChangement(siens) as DernierCompte],
    ),
  );
}
