/*
 * Joins the stations added in the settings with the users kept in the local store, and returns
 * both the list and the functions that query it. Subscribing to the users makes the calling
 * component render again when they change, so its answers follow the store.
 */
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { aDroit } from "./droits";
import { nomStationPreparation, peutOuvrirStation, stationsPreparation } from "./stationsPreparation";

interface Membre {
  _id: string;
  role: string;
  postes?: readonly string[];
}

/** Hook: the stations as the settings have them, and who opens them as the member stands in the store. */
export function useStationsCourantes() {
  const { postes: ajoutes } = useReglagesCourants();
  const utilisateurs = useStore(donneesLocales, (donnees) => donnees.utilisateurs);
  // The stored record wins over the object passed in, which may be older; that object only serves
  // when its id isn't in the store.
  const siennes = (membre: Membre | null | undefined) =>
    (indexerParId(utilisateurs).get(membre?._id ?? "") ?? membre)?.postes;
  return {
    ajoutes,
    stations: stationsPreparation(ajoutes),
    nom: (id: string) => nomStationPreparation(id, ajoutes),
    siennes,
    peutOuvrir: (membre: Membre | null | undefined, id: string) =>
      peutOuvrirStation(id, {
        role: membre?.role,
        ajoutes,
        // The role is read from the member passed in; only the stations come from the store.
        detient: (droit) => aDroit(membre?.role, droit),
        stationsMembre: siennes(membre),
      }),
  };
}
