import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { aDroit } from "./droits";
import { nomStationPreparation, peutOuvrirStation, stationsPreparation } from "./stationsPreparation";

/** Hook: the stations as the settings have them, and who opens them as the member stands in the store. */
export function useStationsCourantes() {
  const { postes: ajoutes } = useReglagesCourants();
  const utilisateurs = useStore(donneesLocales, (donnees) => donnees.utilisateurs);
  return {
    ajoutes,
    stations: stationsPreparation(ajoutes),
    nom: (id: string) => nomStationPreparation(id, ajoutes),
    peutOuvrir: (
      membre: { _id: string; role: string; postes?: readonly string[] } | null | undefined,
      id: string,
    ) =>
      peutOuvrirStation(id, {
        role: membre?.role,
        ajoutes,
        detient: (droit) => aDroit(membre?.role, droit),
        stationsMembre: (indexerParId(utilisateurs).get(membre?._id ?? "") ?? membre)?.postes,
      }),
  };
}
