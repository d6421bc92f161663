/**
 * What documents are made of. Each shape gives the type of a value and, for what comes from other devices, the value
 * brought to that type: nothing stored can then stop a screen.
 */
export interface Forme<T> {
  /** The value in its shape; undefined when it can't be brought to it. */
  lire(valeur: unknown): T | undefined;
}

interface Facultatif<T> extends Forme<T> {
  facultatif: true;
}

/** The type that a shape describes. */
export type TypeDe<F> = F extends Forme<infer T> ? T : never;

// biome-ignore lint/suspicious/noExplicitAny: fields of any type stand side by side.
type Champs = Record<string, Forme<any>>;
type Facultatifs<C> = { [K in keyof C]: C[K] extends Facultatif<unknown> ? K : never }[keyof C];
type Objet<C> = { [K in Exclude<keyof C, Facultatifs<C>>]: TypeDe<C[K]> } & {
  [K in Facultatifs<C>]?: TypeDe<C[K]>;
};

const estObjet = (valeur: unknown): valeur is Record<string, unknown> =>
  typeof valeur === "object" && valeur !== null && !Array.isArray(valeur);

export const texte: Forme<string> = {
  lire: (valeur) => (typeof valeur === "string" ? valeur : typeof valeur === "number" ? String(valeur) : ""),
};

export const nombre: Forme<number> = {
  lire: (valeur) => (typeof valeur === "number" ? valeur : Number(valeur) || 0),
};

export const booleen: Forme<boolean> = { lire: (valeur) => valeur as boolean };

/** Present or absent. */
export const vrai: Forme<true> = { lire: (valeur) => (valeur === true ? valeur : undefined) };

export const libre: Forme<unknown> = { lire: (valeur) => valeur };

interface Choix<T extends string> extends Forme<T> {
  valeurs: readonly T[];
}

/** One of these words. */
export const choix = <const T extends string>(...valeurs: readonly T[]): Choix<T> => ({
  valeurs,
  lire: (valeur) => (valeurs.includes(valeur as T) ? (valeur as T) : undefined),
});

export const facultatif = <T>(forme: Forme<T>): Facultatif<T> => ({
  facultatif: true,
  lire: (valeur) => (valeur === undefined || valeur === null ? undefined : forme.lire(valeur)),
});

export const nul = <T>(forme: Forme<T>): Forme<T | null> => ({
  lire: (valeur) => (valeur === null ? null : forme.lire(valeur)),
});

/** The first of these shapes that the value has. */
export const parmi = <F extends Forme<unknown>[]>(...formes: F): Forme<TypeDe<F[number]>> => ({
  lire: (valeur) => {
    for (const forme of formes) {
      const lu = forme.lire(valeur);
      if (lu !== undefined) return lu as TypeDe<F[number]>;
    }
  },
});

/** What can't be read is left out. */
export const liste = <T>(forme: Forme<T>): Forme<T[]> => ({
  lire: (valeur) => {
    if (!Array.isArray(valeur)) return [];
    return valeur.flatMap((element) => forme.lire(element) ?? []);
  },
});

export const parCle = <T>(forme: Forme<T>): Forme<Record<string, T>> => ({
  lire: (valeur) => {
    if (!estObjet(valeur)) return {};
    return Object.fromEntries(
      Object.entries(valeur).flatMap(([cle, element]) => {
        const lu = forme.lire(element);
        return lu === undefined ? [] : [[cle, lu]];
      }),
    );
  },
});

export interface FormeObjet<C> extends Forme<Objet<C>> {
  champs: C;
}

export const objet = <C extends Champs>(champs: C): FormeObjet<C> => ({
  champs,
  lire: (valeur) => {
    const lu: Record<string, unknown> = estObjet(valeur) ? valeur : {};
    for (const [champ, forme] of Object.entries(champs)) {
      const sienne = forme.lire(lu[champ]);
      if (sienne === undefined && !("facultatif" in forme)) return undefined;
      lu[champ] = sienne;
    }
    return lu as Objet<C>;
  },
});

/** The same value for each of these words. */
export const chaque = <K extends string, T>(cles: Choix<K>, forme: Forme<T>) =>
  objet(Object.fromEntries(cles.valeurs.map((cle) => [cle, forme])) as Record<K, Forme<T>>);

/** An object of which any field may be missing. */
export const partiel = <C extends Champs>({ champs }: FormeObjet<C>) =>
  objet(
    Object.fromEntries(Object.entries(champs).map(([champ, forme]) => [champ, facultatif(forme)])) as {
      [K in keyof C]: Facultatif<TypeDe<C[K]>>;
    },
  );

/** What every stored record carries. `creeLe` and `appareil` are stamped when it is put. */
const COMMUNS = {
  _id: texte,
  _rev: facultatif(texte),
  /** Creation instant, ISO 8601 in UTC with milliseconds: compared as text. */
  creeLe: texte,
  appareil: facultatif(texte),
  parId: facultatif(texte),
};

type Communs<C> = Omit<typeof COMMUNS, keyof C>;

export const documentDe = <const T extends string, C extends Champs>(type: T, champs: C) =>
  objet<{ type: Choix<T> } & Communs<C> & C>({ ...COMMUNS, type: choix(type), ...champs } as never);
