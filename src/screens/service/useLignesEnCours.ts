import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useMaintenant } from "@/core/device/horloge";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { debutsService, type LigneEnCours, lignesEnCours } from "@/domain/service/lignesEnCours";

/** What the stations still have to make, and the waiters to bring. */
export function useLignesEnCours(): readonly LigneEnCours[] {
  const debuts = debutsService(useReglagesCourants(), useMaintenant(60_000));
  return useStore(donneesLocales, (donnees) => lignesEnCours(donnees, debuts));
}
