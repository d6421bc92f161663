import { createStore } from "zustand/vanilla";
import type { SanteRelais } from "@/core/device/relais";

export type EtatSync = "local" | "relais" | "connecte" | "hors-ligne" | "erreur";

export interface EtatReplication {
  sync: EtatSync;
  /** Health answer of the local server through which replication runs. */
  relais: SanteRelais | null;
  /** The device has no space left for what happens. */
  pleine?: boolean;
}

/** How this device reaches the others now. */
export const etatReplication = createStore<EtatReplication>()(() => ({ sync: "local", relais: null }));
