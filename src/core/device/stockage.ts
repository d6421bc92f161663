import { traduire } from "@/core/i18n/traduire";
import { garderValeur, valeursGardees } from "./valeurCommune";

/** Key-value storage of the device. A view without storage, or a full one, must never stop the till. */
export function lireCle(cle: string): string | null {
  try {
    return localStorage.getItem(cle);
  } catch {
    return null;
  }
}

const fermees = new Set<string>();
/** Nothing is written there any more until the page is loaded again. */
export const fermerCle = (cle: string): void => void fermees.add(cle);

/** `null` removes the key. */
export function ecrireCle(cle: string, valeur: string | null): void {
  if (fermees.has(cle)) return;
  try {
    if (valeur === null) localStorage.removeItem(cle);
    else localStorage.setItem(cle, valeur);
  } catch {
    // The choice then holds until the next start.
  }
}

const GARDEES = "cle:";
/** Grows with each kept change: a storage that lags behind was cut short. */
const CLE_MARQUE = "mavek_marque";

/**
 * For what nobody could find again after a power cut: the browser writes the key-value storage to the disk when it has
 * time, minutes later. Fulfilled once the disk has it, or refuses it.
 */
export async function garderCle(cle: string, valeur: string | null): Promise<void> {
  aGarder.delete(cle);
  if (fermees.has(cle)) return;
  const marque = String(Number(lireCle(CLE_MARQUE)) + 1);
  const ecritures = Object.entries({ [cle]: valeur, [CLE_MARQUE]: marque }).map(([nom, texte]) => {
    ecrireCle(nom, texte);
    return garderValeur(GARDEES + nom, texte ?? "");
  });
  await Promise.allSettled(ecritures);
}

const aGarder = new Set<string>();
const DELAI_MS = 1_000;

/**
 * The same for what changes with each press: the disk has it within a second, and is free for the sale that a
 * customer waits for.
 */
export function garderBientot(cle: string, valeur: string | null): void {
  ecrireCle(cle, valeur);
  if (aGarder.has(cle)) return;
  aGarder.add(cle);
  setTimeout(() => {
    if (aGarder.has(cle)) void garderCle(cle, lireCle(cle));
  }, DELAI_MS);
}

/** Gives the storage back what a power cut took from it, before anything reads it. */
export async function rendreCles(): Promise<void> {
  const gardees = await valeursGardees(GARDEES).catch(() => new Map<string, string>());
  if (Number(gardees.get(GARDEES + CLE_MARQUE) ?? 0) <= Number(lireCle(CLE_MARQUE))) return;
  for (const [cle, valeur] of gardees) ecrireCle(cle.slice(GARDEES.length), valeur || null);
}

/** For the person at the till, in place of the browser's own words. */
export const erreurStockage = (cause: unknown, pleine: boolean): Error =>
  new Error(
    pleine
      ? traduire("La mémoire de cet appareil est pleine. Libérez de la place, puis réessayez.")
      : traduire("Le stockage de cet appareil ne répond pas. Fermez l’application, puis rouvrez-la."),
    { cause },
  );

/** What a stored or received text says; undefined when it is no JSON. */
export function lireJson(texte: string | null | undefined): unknown {
  try {
    return JSON.parse(texte ?? "");
  } catch {
    return undefined;
  }
}
