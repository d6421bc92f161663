import { version } from "../../../package.json";
import { COLLECTIONS_VIDES } from "./collections";
import type { Collection, Collections, DocumentsParCollection } from "./documents/collections";

let suivant = 0;

/** A document that has only the fields that a test is about. Unless given, its creation follows that of the one before. */
export function documentEssai<D extends object>(champs: Partial<D>): D {
  suivant++;
  const creeLe = new Date(Date.UTC(2025, 2, 10, 12) + suivant).toISOString();
  return { _id: `essai:${String(suivant).padStart(5, "0")}`, creeLe, ...champs } as unknown as D;
}

/** The lists of the central store for the tests of business rules: those given, the others empty. */
export function listesEssai(
  listes: {
    [C in Collection]?: readonly Partial<DocumentsParCollection[C]>[];
  },
): Collections {
  const remplies = Object.entries(listes).map(([collection, documents]) => [
    collection,
    documents.map((champs) => documentEssai<object>(champs)),
  ]);
  return { ...COLLECTIONS_VIDES, ...Object.fromEntries(remplies) };
}

/** MAVEK_DEVISE plays days and relations in another one, as AOA, which has cents. */
export const DEVISE_ESSAI = process.env.MAVEK_DEVISE ?? "XAF";

/** Whole numbers below a maximum, drawn from a fixed seed, so that a failure comes back. */
export function tirageEssai(graine: number): (max: number) => number {
  let etat = graine * 7919;
  return (max) => {
    etat = (Math.imul(etat, 1_103_515_245) + 12_345) & 0x7fffffff;
    return (etat >>> 8) % max;
  };
}

/**
 * Seeds of this version: the same code always plays the same, the next version others. MAVEK_GRAINES, some numbers with
 * commas between them, plays those.
 */
export function grainesEssai(nombre: number): number[] {
  if (process.env.MAVEK_GRAINES) return process.env.MAVEK_GRAINES.split(",").map(Number);
  const tirer = tirageEssai(Number(version.replace(/\D/g, "")));
  return Array.from({ length: nombre }, () => 1 + tirer(1_000_000));
}
