/** Business days: each begins at an hour of its own, where the establishment is. */
import { decalageFuseau, enMs, type Instant } from "./fuseaux";
import { JOUR_MS, jourNumero } from "./jours";
import type { Reglages } from "./reglagesEtablissement";

const HEURE_MS = 3_600_000;

export function debutMs(numero: number, heure: number, fuseau: string): number {
  const commeUtc = numero * JOUR_MS + heure * HEURE_MS;
  return commeUtc - decalageFuseau(fuseau, commeUtc);
}

/** Number of the business day that holds an instant. */
export function numeroJournee(instant: Instant, heure: number, fuseau: string): number {
  const ms = enMs(instant);
  const numero = Math.floor((ms + decalageFuseau(fuseau, ms)) / JOUR_MS);
  return ms < debutMs(numero, heure, fuseau) ? numero - 1 : numero;
}

/**
 * Gives the business day of instants, for whole lists: neighbours in time, which are mostly of the same day, are only
 * compared with its ends.
 */
export function creerJourDe({
  finJournee,
  fuseau,
}: Pick<Reglages, "finJournee" | "fuseau">): (instant: string) => string {
  const debutIso = (numero: number) => new Date(debutMs(numero, finJournee, fuseau)).toISOString();
  let [jour, debut, fin] = ["", "", ""];
  return (instant) => {
    if (instant < debut || instant >= fin) {
      const numero = numeroJournee(instant, finJournee, fuseau);
      [jour, debut, fin] = [jourNumero(numero), debutIso(numero), debutIso(numero + 1)];
    }
    return jour;
  };
}

/** The later of two ISO instants; the second when the first is missing. */
export const plusTardif = (a: string | undefined, b: string): string => (a && a > b ? a : b);
