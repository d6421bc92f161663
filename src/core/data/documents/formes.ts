import type { TexteStocke } from "@/core/i18n/traduire";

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

type Valeurs = Record<string, unknown>;

const estObjet = (valeur: unknown): valeur is Valeurs =>
  typeof valeur === "object" && valeur !== null && !Array.isArray(valeur);

/** Characters. Longer than any name or note, short enough for whatever searches in it. */
const LONGUEUR_TEXTE = 5_000;

export const texte: Forme<string> = {
  lire: (valeur) => {
    if (typeof valeur === "string")
      return valeur.length > LONGUEUR_TEXTE ? valeur.slice(0, LONGUEUR_TEXTE) : valeur;
    return typeof valeur === "number" ? String(valeur) : "";
  },
};

/** What people typed, or the application wrote for them: in French, which each device translates when it shows it. */
export const raison: Forme<TexteStocke> = { lire: texte.lire };

/** Looked up in a table of the application, which has nothing under the names that every object answers to. */
export const mot: Forme<string> = {
  lire: (valeur) => {
    const lu = texte.lire(valeur) as string;
    return lu in Object.prototype ? "" : lu;
  },
};

/** A picture, or several pages. */
export const texteLong: Forme<string> = { lire: (valeur) => (typeof valeur === "string" ? valeur : "") };

/** As the application writes them: told at a glance, since every document has one. */
const INSTANT = /^(19|20)\d\d-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])T([01]\d|2[0-3]):[0-5]\d:[0-5]\d\.\d{3}Z$/;
/** Years that a calendar or a sum over days can go through. */
const SIECLE = /^(19|20)\d\d-/;

/** An instant in ISO 8601. */
export const date: Forme<string> = {
  lire: (valeur) =>
    typeof valeur === "string" &&
    (INSTANT.test(valeur) || (SIECLE.test(valeur) && !Number.isNaN(Date.parse(valeur))))
      ? valeur
      : undefined,
};

/** A calendar day, `2027-01-31`, and a month, `2027-01`: no other text, and no instant, passes for one. */
export type Jour = `${number}-${number}-${number}`;
export type Mois = `${number}-${number}`;

/** A day as a form holds it: empty until one is chosen. */
export type JourSaisi = Jour | "";

const JOUR = /^\d{4}-\d\d-\d\d$/;

/** A calendar day, `YYYY-MM-DD`. An instant in its place would stop whoever counts days. */
export const jour: Forme<Jour> = {
  lire: (valeur) => {
    const lu = date.lire(valeur);
    if (lu === undefined || JOUR.test(lu)) return lu as Jour | undefined;
    return new Date(lu).toISOString().slice(0, 10) as Jour;
  },
};

/** `YYYY-MM`. */
export const mois: Forme<Mois> = { lire: (valeur) => jour.lire(valeur)?.slice(0, 7) as Mois | undefined };

export const nombre: Forme<number> = {
  lire: (valeur) => {
    const lu = typeof valeur === "number" ? valeur : typeof valeur === "string" ? Number(valeur) : 0;
    return Math.abs(lu) <= Number.MAX_SAFE_INTEGER ? lu : 0;
  },
};

/** Counts what is added to a date, which has to stay one. */
export const nombreJusqua = (maximum: number): Forme<number> => ({
  lire: (valeur) => Math.min(maximum, Math.max(0, nombre.lire(valeur) ?? 0)),
});

/** Minutes that something lasts: a week at most. */
export const duree = nombreJusqua(7 * 24 * 60);

export const booleen: Forme<boolean> = { lire: Boolean };

/** Whether a record is in use: only a clear no hides it. */
export const enService: Forme<boolean> = { lire: (valeur) => valeur !== false };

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

/** The same for readers who have an answer to any other word, which a newer application may have written. */
export const choixOuvert = <const T extends string>(...valeurs: readonly T[]): Choix<T> => ({
  valeurs,
  lire: (valeur) => mot.lire(valeur) as T,
});

export const facultatif = <T>(forme: Forme<T>): Facultatif<T> => ({
  facultatif: true,
  lire: (valeur) => (valeur === undefined || valeur === null ? undefined : forme.lire(valeur)),
});

export const nul = <T>(forme: Forme<T>): Forme<T | null> => ({
  lire: (valeur) => (valeur === null || valeur === undefined ? null : forme.lire(valeur)),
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
    const objets = "champs" in forme;
    const lire = (element: unknown) => (objets && !estObjet(element) ? undefined : forme.lire(element));
    if (valeur.every((element) => element !== undefined && lire(element) === element)) return valeur;
    return valeur.flatMap((element) => lire(element) ?? []);
  },
});

export const parCle = <T>(forme: Forme<T>): Forme<Record<string, T>> => ({
  lire: (valeur) => {
    if (!estObjet(valeur)) return {};
    for (const cle in valeur) {
      const lu = forme.lire(valeur[cle]);
      if (lu === undefined) delete valeur[cle];
      else if (lu !== valeur[cle]) valeur[cle] = lu;
    }
    return valeur as Record<string, T>;
  },
});

export interface FormeObjet<C> extends Forme<Objet<C>> {
  champs: C;
}

export const objet = <C extends Champs>(champs: C): FormeObjet<C> => {
  const noms = Object.keys(champs);
  const formes = Object.values(champs);
  const facultatifs = formes.map((forme) => "facultatif" in forme);
  return {
    champs,
    // Changed in place: a hundred thousand documents go through here when the application starts.
    lire: (valeur) => {
      const lu: Valeurs = estObjet(valeur) ? valeur : {};
      for (let i = 0; i < noms.length; i++) {
        const nom = noms[i] as string;
        const recu = lu[nom];
        if (recu === undefined && facultatifs[i]) continue;
        const sien = (formes[i] as Forme<unknown>).lire(recu);
        if (sien === recu && sien !== undefined) continue;
        if (sien !== undefined) lu[nom] = sien;
        else if (facultatifs[i]) delete lu[nom];
        else return undefined;
      }
      return lu as Objet<C>;
    },
  };
};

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

/**
 * Former values of the fields beside it, oldest first: each held until the day `jusquau`. `le`: the day on which a first
 * value was given, which counted for days before it.
 */
const anciennesJusqua =
  <J>(jusquau: Forme<J>) =>
  <C extends Champs>(champs: C) =>
    facultatif(liste(objet({ ...champs, jusquau, le: facultatif(jour) })));
export const anciennes = anciennesJusqua(jour);
/** Each held until the instant `jusquau`, or until a day when an older device wrote it. */
export const anciennesInstants = anciennesJusqua(date);

/** Without one, what bears it comes before all others. */
export const dateOuOrigine: Forme<string> = {
  lire: (valeur) => date.lire(valeur) ?? "1970-01-01T00:00:00.000Z",
};

/** Who works here, by the id of their account; empty when nobody is signed in. */
export type IdPersonne = `utilisateur:${string}` | "";
export const personne = texte as Forme<IdPersonne>;

/** What every stored record carries. `creeLe` and `appareil` are stamped when it is put. */
const COMMUNS = {
  _id: texte,
  _rev: facultatif(texte),
  /** Creation instant, ISO 8601 in UTC with milliseconds: compared as text. */
  creeLe: dateOuOrigine,
  appareil: facultatif(texte),
  parId: facultatif(personne),
};

type Communs<C> = Omit<typeof COMMUNS, keyof C>;

export const documentDe = <const T extends string, C extends Champs>(type: T, champs: C) =>
  objet<{ type: Choix<T> } & Communs<C> & C>({ ...COMMUNS, type: choix(type), ...champs } as never);
