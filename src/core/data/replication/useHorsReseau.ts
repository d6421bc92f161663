/*
 * Joins two sources into one boolean, the network check and the replication state. A failed sync
 * counts as offline even where the browser reports a line, so a change in either makes the
 * component ask again.
 */
import { useSyncExternalStore } from "react";
import { sansReseau } from "./attenteReseau";
import { etatReplication } from "./etatReplication";

function suivre(prevenir: () => void): () => void {
  const arreter = etatReplication.subscribe(prevenir);
  addEventListener("online", prevenir);
  addEventListener("offline", prevenir);
  return () => {
    arreter();
    removeEventListener("online", prevenir);
    removeEventListener("offline", prevenir);
  };
}

/** True while what other devices do doesn't reach this one. */
export const useHorsReseau = (): boolean =>
  useSyncExternalStore(suivre, () => sansReseau() || etatReplication.getState().sync === "erreur");
