import { create } from "zustand";

/** What the local server of this device has to say to the people in front of it. */
export interface AvisServeurLocal {
  titre: string;
  detail: string;
  action?: () => void;
}

const avis = create<{ actuel: AvisServeurLocal | undefined }>(() => ({ actuel: undefined }));

export const signalerServeurLocal = (actuel?: AvisServeurLocal): void => avis.setState({ actuel });

/** Hook: the notice that the bell shows. */
export const alerteServeurLocal = (): AvisServeurLocal | undefined => avis(({ actuel }) => actuel);
