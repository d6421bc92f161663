import { maintenantServeur } from "@/core/device/horloge";
import type { Instant } from "./fuseaux";
import { debutMs, numeroJournee } from "./journees";
import { decalerJour, jourNumero, numeroJour } from "./jours";
import { reglagesEtablissement } from "./reglagesEtablissement";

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
