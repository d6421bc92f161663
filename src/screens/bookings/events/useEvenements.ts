/*
 * Gives the event screens their shared reading of the data: the lists, today's date and the events
 * followed as of that day.
 */
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { jourLocal } from "@/core/settings/dates";
import { type EvenementSuivi, evenementsSuivis } from "@/domain/bookings/evenements";

/** Events as they stand today. */
export function useEvenements() {
  const donnees = useListes();
  const aujourdhui = jourLocal(useMaintenant(60_000));
  return { donnees, aujourdhui, tous: evenementsSuivis(donnees, aujourdhui) };
}

export function useEvenement(evenementId: string) {
  const suivis = useEvenements();
  // The id must be in the list: the cast hides a missing event from the type.
  return { ...suivis, evenement: indexerParId(suivis.tous).get(evenementId) as EvenementSuivi };
}
