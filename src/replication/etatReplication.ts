import { createStore } from "zustand/vanilla";
import { passeConnu } from "@/core/data/passeConnu";
import { estAJour, surRetour } from "@/core/data/retour";
import type { SanteRelais } from "@/core/device/relais";

/** `isole`: this device has an Internet of its own, and the others of the house have none. */
export type EtatSync = "local" | "relais" | "connecte" | "isole" | "hors-ligne" | "erreur";

export interface EtatReplication {
  sync: EtatSync;
  /** Health answer of the local server through which replication runs. */
  relais: SanteRelais | null;
  /** The device has no space left for what happens. */
  pleine?: boolean;
  /** Some of the past is still on its way to this device. */
  incomplet?: boolean;
  /** So is something that others did while this device was out of touch. */
  enRetard?: boolean;
}

/** How this device reaches the others now. */
export const etatReplication = createStore<EtatReplication>()(() => ({
  sync: "local",
  relais: null,
  enRetard: !estAJour(),
}));

passeConnu.subscribe(({ depuis }) => etatReplication.setState({ incomplet: depuis !== undefined }));
surRetour(() =>
  etatReplication.setState((connu) => (!!connu.enRetard === !estAJour() ? connu : { enRetard: !estAJour() })),
);
