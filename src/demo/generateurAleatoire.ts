const MULTIPLICATEUR = 16_807;
const MODULO = 2_147_483_647;

/** Next number of the sequence, strictly between 0 and 1. */
export type Tirage = () => number;

/** The same sequence for the same seed, from 1 to 2,147,483,646. Products stay below 2^53: nothing is rounded. */
export function generateurAleatoire(graine: number): Tirage {
  let etat = graine;
  return () => {
    etat = (etat * MULTIPLICATEUR) % MODULO;
    return etat / MODULO;
  };
}

/** One of the choices whose weight is above 0, as often as it weighs. */
export function tirerPondere<T>(tirer: Tirage, choix: readonly T[], poids: (un: T) => number): T {
  const possibles = choix.filter((un) => poids(un) > 0);
  let reste = tirer() * possibles.reduce((somme, un) => somme + poids(un), 0);
  for (const un of possibles) {
    reste -= poids(un);
    if (reste <= 0) return un;
  }
  return possibles[0] as T;
}

/** A whole number, both ends included. */
export const tirerEntier = (tirer: Tirage, min: number, max: number): number =>
  min + Math.floor(tirer() * (max - min + 1));

export const tirerParmi = <T>(tirer: Tirage, choix: readonly T[]): T =>
  choix[Math.floor(tirer() * choix.length)] as T;
