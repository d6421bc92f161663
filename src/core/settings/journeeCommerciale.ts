import { maintenantServeur } from "@/core/device/horloge";
import { enMs, type Instant } from "./fuseaux";
import { debutMs, numeroJournee } from "./journees";
import { debutJourUtc, decalerJour, JOUR_MS, jourNumero, numeroJour } from "./jours";
import { joursHistorique, reglagesEtablissement } from "./reglagesEtablissement";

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
 * The first day all of whose operations this device still has: what it keeps begins with a day of UTC. Undefined when it
 * keeps them all.
 */
export function premierJourGarde(moment: Instant = maintenantServeur()): string | undefined {
  const jours = joursHistorique();
  if (jours === null) return undefined;
  const garde = Date.parse(debutJourUtc(enMs(moment) - jours * JOUR_MS));
  return decalerJour(jourCommercial(garde - 1), 1);
}

/** When that day begins. */
export function debutGarde(moment?: Instant): string | undefined {
  const premier = premierJourGarde(moment);
  return premier && debutJourneeCommerciale(premier).toISOString();
}
