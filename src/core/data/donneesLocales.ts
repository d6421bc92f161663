import { createStore } from "zustand/vanilla";
import { COLLECTIONS_VIDES } from "./collections";
import type { Collections } from "./documents/collections";

export interface DonneesLocales extends Collections {
  /** The first load is done. */
  pret: boolean;
  charger: () => Promise<void>;
}

/**
 * Every document of the establishment on this device. Lists never change in place, and a list keeps its identity
 * until one of its own documents changes. Writers write documents; the change feed brings them here.
 *
 * It stands apart from the databases that fill it: what only reads settings and lists runs without a browser.
 */
export const donneesLocales = createStore<DonneesLocales>()(() => ({
  ...COLLECTIONS_VIDES,
  pret: false,
  charger: async () => {},
}));

/** Brings in what was just written, without the feed's wait for a quiet moment. */
export const relireDonnees = (): Promise<void> =>
  donneesLocales
    .getState()
    .charger()
    .catch(() => {});
