import { maintenantServeur } from "@/core/device/horloge";
import { decalageFuseau, enMs, type Instant } from "./dates";
import { decalerJour, JOUR_MS, jourNumero, numeroJour } from "./jours";
import { reglagesEtablissement } from "./reglagesEtablissement";

const HEURE_MS = 3_600_000;

function debutMs(numero: number, heure: number, fuseau: string): number {
  const commeUtc = numero * JOUR_MS + heure * HEURE_MS;
  return commeUtc - decalageFuseau(fuseau, commeUtc);
}

/** Number of the business day that holds an instant. */
function numeroJournee(instant: Instant, heure: number, fuseau: string): number {
  const ms = enMs(instant);
  const numero = Math.floor((ms + decalageFuseau(fuseau, ms)) / JOUR_MS);
  return ms < debutMs(numero, heure, fuseau) ? numero - 1 : numero;
}

/** The instant at which the establishment's clock shows a day and a whole hour. */
export const instantLocal = (jour: string, heure: number): Date =>
  new Date(debutMs(numeroJour(jour), heure, reglagesEtablissement().fuseau));

/** A business day is named by the calendar day on which it starts. */
export const debutJourneeCommerciale = (jour: string): Date =>
  instantLocal(jour, reglagesEtablissement().finJournee);

/** The first instant that no longer belongs to the day: 23 or 25 hours after its start when the clocks change. */
export const finJourneeCommerciale = (jour: string): Date => debutJourneeCommerciale(decalerJour(jour, 1));

export function debutJourneeCourante(moment: Instant = maintenantServeur()): Date {
  const { finJournee, fuseau } = reglagesEtablissement();
  return new Date(debutMs(numeroJournee(moment, finJournee, fuseau), finJournee, fuseau));
}

/** The business day of an instant, now by default. */
export function jourCommercial(moment: Instant = maintenantServeur()): string {
  const { finJournee, fuseau } = reglagesEtablissement();
  return jourNumero(numeroJournee(moment, finJournee, fuseau));
}

/**
 * The same for whole lists: the settings are read once, when the function is made, and neighbours in time, which
 * are mostly of the same day, are only compared with its ends.
 */
export function creerJourDe(): (instant: string) => string {
  const { finJournee, fuseau } = reglagesEtablissement();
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
