import { createStore } from "zustand/vanilla";
import { ecrireCle, lireCle, lireJson } from "@/core/device/stockage";

const MAXIMUM = 100;

/** Sends that this device remembers, the latest ones. */
function memoriserEnvois(cle: string) {
  const lus = lireJson(lireCle(cle));
  const magasin = createStore<{ ids: readonly string[] }>()(() => ({
    ids: Array.isArray(lus) ? lus.filter((id) => typeof id === "string") : [],
  }));
  const garder = (ids: readonly string[]) => {
    magasin.setState({ ids });
    ecrireCle(cle, JSON.stringify(ids));
  };
  const sans = (envoiId: string) => magasin.getState().ids.filter((id) => id !== envoiId);
  return {
    magasin,
    ajouter: (envoiId: string) => garder([...sans(envoiId), envoiId].slice(-MAXIMUM)),
    retirer: (envoiId: string) => garder(sans(envoiId)),
  };
}

/** Refused by the till and put aside here, or taken back into a list. */
export const refusIgnores = memoriserEnvois("mavek_refus_ignores");

/** Refused here: another till may have validated them, out of touch. */
export const refusDonnes = memoriserEnvois("mavek_refus_donnes");
