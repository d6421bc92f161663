import { morceaux } from "./cadence";
import { integrer } from "./integrer";

type Cle<T> = keyof T | ((element: T) => unknown);
type Comparer<T> = (a: T, b: T) => number;

/** A map that shares most of its entries with the one it comes from. */
class Carte<K, V> implements ReadonlyMap<K, V> {
  constructor(
    private readonly fond: ReadonlyMap<K, V>,
    private readonly ecarts: ReadonlyMap<K, V | undefined> = new Map(),
  ) {}

  get(cle: K): V | undefined {
    return this.ecarts.has(cle) ? this.ecarts.get(cle) : this.fond.get(cle);
  }
  has(cle: K): boolean {
    return this.get(cle) !== undefined;
  }
  get size(): number {
    let taille = this.fond.size;
    for (const [cle, valeur] of this.ecarts)
      taille += Number(valeur !== undefined) - Number(this.fond.has(cle));
    return taille;
  }
  *entries(): MapIterator<[K, V]> {
    for (const entree of this.fond) if (!this.ecarts.has(entree[0])) yield entree;
    for (const [cle, valeur] of this.ecarts) if (valeur !== undefined) yield [cle, valeur];
  }
  *keys(): MapIterator<K> {
    for (const [cle] of this.entries()) yield cle;
  }
  *values(): MapIterator<V> {
    for (const [, valeur] of this.entries()) yield valeur;
  }
  [Symbol.iterator](): MapIterator<[K, V]> {
    return this.entries();
  }
  forEach(faire: (valeur: V, cle: K, carte: ReadonlyMap<K, V>) => void): void {
    for (const [cle, valeur] of this.entries()) faire(valeur, cle, this);
  }

  avec(changements: ReadonlyMap<K, V | undefined>): Carte<K, V> {
    const ecarts = new Map([...this.ecarts, ...changements]);
    if (ecarts.size < ECARTS_MAXIMUM) return new Carte(this.fond, ecarts);
    return new Carte(new Map(new Carte(this.fond, ecarts)));
  }
}

const ECARTS_MAXIMUM = 200;
/** An index that nobody asked for during so many changes of its list is dropped. */
const AGE_MAXIMUM = 20;

interface Index<T> {
  carte: Carte<unknown, unknown>;
  /** Undefined for an index of single documents. */
  cle: Cle<T> | undefined;
  age: number;
}

const indexParListe = new WeakMap<object, Map<unknown, Index<never>>>();

function demander<T>(liste: readonly T[], nom: unknown, construire: () => Omit<Index<T>, "age">) {
  const connus = (indexParListe.get(liste) ?? new Map()) as Map<unknown, Index<T>>;
  indexParListe.set(liste, connus);
  const index = connus.get(nom) ?? { ...construire(), age: 0 };
  index.age = 0;
  connus.set(nom, index);
  return index.carte;
}

const lecteur = <T>(cle: Cle<T>): ((element: T) => unknown) =>
  typeof cle === "function" ? cle : (element) => element[cle];

/** Elements by key, in their order; those without the key are left out. */
export function grouper<T, K>(
  elements: Iterable<T>,
  cle: (element: T) => K,
  groupes = new Map<NonNullable<K>, T[]>(),
): Map<NonNullable<K>, T[]> {
  // Neighbours of a long list often share their key.
  let courante: K | undefined;
  let groupe: T[] | undefined;
  for (const element of elements) {
    const valeur = cle(element);
    if (valeur === undefined || valeur === null) continue;
    if (!groupe || valeur !== courante) {
      courante = valeur;
      groupe = groupes.get(valeur) ?? [];
      if (!groupe.length) groupes.set(valeur, groupe);
    }
    groupe.push(element);
  }
  return groupes;
}

/**
 * Documents by key, in list order, built once per list; the central store then keeps it up with each change. The key
 * is a field name or a function; a function must be the same object at each call (declared at the top of its file),
 * else the index is built again. Documents without the key are left out.
 */
export function indexer<T extends object, C extends keyof T>(
  liste: readonly T[],
  cle: C,
): ReadonlyMap<NonNullable<T[C]>, readonly T[]>;
export function indexer<T extends object, K>(
  liste: readonly T[],
  cle: (element: T) => K,
): ReadonlyMap<NonNullable<K>, readonly T[]>;
export function indexer<T extends object>(liste: readonly T[], cle: Cle<T>): ReadonlyMap<unknown, unknown> {
  return demander(liste, cle, () => ({
    carte: new Carte<unknown, unknown>(grouper(liste, lecteur(cle))),
    cle,
  }));
}

/** The same index ahead of time, in pieces. */
export function* preparerIndex<T extends object>(liste: readonly T[], cle: keyof T): Generator<void> {
  const groupes = new Map<NonNullable<unknown>, T[]>();
  for (const morceau of morceaux(liste)) {
    grouper(morceau, lecteur(cle), groupes);
    yield;
  }
  demander(liste, cle, () => ({ carte: new Carte<unknown, unknown>(groupes), cle }));
}

/** Each document by its `_id`, built once per list. */
export function indexerParId<T extends { _id: string }>(liste: readonly T[]): ReadonlyMap<string, T> {
  return demander(liste, indexerParId, () => ({
    carte: new Carte<unknown, unknown>(new Map(liste.map((element) => [element._id, element]))),
    cle: undefined,
  })) as ReadonlyMap<string, T>;
}

/** Gives a list the indexes of the one it replaces, changed only where its documents changed. */
export function transmettreIndex<T extends { _id: string }>(
  ancienne: readonly T[],
  nouvelle: readonly T[],
  comparer: Comparer<T>,
  { retires = [], ajouts = [] }: { retires?: readonly T[]; ajouts?: readonly T[] } = {},
): void {
  const transmis = new Map<unknown, Index<T>>();
  const connus = (indexParListe.get(ancienne) ?? new Map()) as Map<unknown, Index<T>>;
  for (const [nom, { carte, cle, age }] of connus) {
    if (age >= AGE_MAXIMUM) continue;
    try {
      const changements =
        cle === undefined
          ? changementsParId(retires, ajouts)
          : changementsParCle(carte as Carte<unknown, readonly T[]>, cle, comparer, { retires, ajouts });
      transmis.set(nom, { carte: carte.avec(changements), cle, age: age + 1 });
    } catch {
      // A document that its key can't read: whoever asks for this index is told, and the list goes on.
    }
  }
  if (transmis.size) indexParListe.set(nouvelle, transmis);
}

function changementsParId(retires: readonly { _id: string }[], ajouts: readonly { _id: string }[]) {
  const changements = new Map<unknown, unknown>();
  for (const { _id } of retires) changements.set(_id, undefined);
  for (const ajout of ajouts) changements.set(ajout._id, ajout);
  return changements;
}

function changementsParCle<T>(
  carte: Carte<unknown, readonly T[]>,
  cle: Cle<T>,
  comparer: Comparer<T>,
  { retires, ajouts }: { retires: readonly T[]; ajouts: readonly T[] },
) {
  const changements = new Map<unknown, unknown>();
  const partis = grouper(retires, lecteur(cle));
  const venus = grouper(ajouts, lecteur(cle));
  for (const valeur of new Set([...partis.keys(), ...venus.keys()])) {
    const groupe = integrer(carte.get(valeur) ?? [], comparer, partis.get(valeur), venus.get(valeur));
    changements.set(valeur, groupe.length ? groupe : undefined);
  }
  return changements;
}
