/*
 * Gives the stays screens their shared view of the data: lists, time zone, current time and stays
 * derived from them, for all stays or for one.
 */
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { jourCommercial } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { type SejourSuivi, vueSejours } from "@/domain/bookings/sejours";

/** Stays as they stand now. */
export function useSejours() {
  const donnees = useListes();
  const { fuseau } = useReglagesCourants();
  // One reading feeds both `maintenant` and `aujourdhui`, so the two can't disagree around a
  // change of day.
  const instant = useMaintenant(60_000);
  return {
    donnees,
    fuseau,
    maintenant: new Date(instant).toISOString(),
    aujourdhui: jourCommercial(instant),
    tous: vueSejours(donnees),
    nomChambre: (id: string) => indexerParId(donnees.ressources).get(id)?.nom ?? "?",
  };
}

/**
 * The id must be that of a stay in the list: the room is read from the result straight away, with
 * no case for a missing one.
 */
export function useSejour(sejourId: string) {
  const suivis = useSejours();
  const sejour = indexerParId(suivis.tous).get(sejourId) as SejourSuivi;
  return { ...suivis, sejour, chambre: suivis.nomChambre(sejour.chambreId) };
}
