import { createStore } from "zustand/vanilla";
import { COLLECTIONS_VIDES } from "./collections";
import type { Collections } from "./documents/collections";
import { indexer, indexerParId } from "./indexer";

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

const ATTENTE_MAX_MS = 5_000;

function attendre(condition: (donnees: DonneesLocales) => boolean): Promise<void> {
  return new Promise((terminer) => {
    if (condition(donneesLocales.getState())) return terminer();
    const finir = () => {
      clearTimeout(minuterie);
      arreter();
      terminer();
    };
    const arreter = donneesLocales.subscribe((donnees) => {
      if (condition(donnees)) finir();
    });
    const minuterie = setTimeout(finir, ATTENTE_MAX_MS);
  });
}

/** Until the payment just written is in the store, or 5 s. */
export const attendrePaiement = (id: string): Promise<void> =>
  attendre(({ paiements }) => indexerParId(paiements).has(id));

/** Until the store holds at least `nombre` lines of the order, or 5 s. */
export const attendreLignes = (commandeId: string, nombre: number): Promise<void> =>
  attendre(({ lignes }) => (indexer(lignes, "commandeId").get(commandeId)?.length ?? 0) >= nombre);
