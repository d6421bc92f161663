import { createStore } from "zustand/vanilla";

/** What the local server of this device has to say to the people in front of it. */
export interface AvisServeurLocal {
  titre: string;
  detail: string;
  action?: () => void;
}

/** Hook: the notice that the bell shows. */
export const alerteServeurLocal = createStore<AvisServeurLocal | undefined>()(() => undefined);

export const signalerServeurLocal = (avis?: AvisServeurLocal): void =>
  alerteServeurLocal.setState(avis, true);
