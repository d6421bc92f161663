import { createStore, type StoreApi } from "zustand/vanilla";
import { ErreurApi } from "@/core/device/appelServeur";
import { ActionAnnulee } from "@/core/device/notifications";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { RefusGestion } from "@/domain/catalogue/gestion/regle";
import { verifierSessionGestion } from "./catalogue/gestionCatalogue";

/** On a slow network nearly all the time goes by waiting for answers. */
const ENSEMBLE = 4;

const PANNES = new Set([401, 403, 408, 429]);

/** Concerns one record alone. Without network, rights or room on the disk, all that follow would fail too. */
const estRefus = (erreur: unknown): erreur is Error =>
  erreur instanceof RefusGestion ||
  (erreur instanceof ErreurApi && erreur.status >= 400 && erreur.status < 500 && !PANNES.has(erreur.status));

export interface EtatSerie<T> {
  total: number;
  faits: number;
  refuses: readonly { element: T; motif: string }[];
}

export interface Serie<T> {
  etat: Pick<StoreApi<EtatSerie<T>>, "getState" | "getInitialState" | "subscribe">;
  /** Does what is still to be done. Fails as soon as the rest can't go on; called again, it goes on from there. */
  mener: () => Promise<void>;
  arreter: () => void;
}

/**
 * A great number of changes of the catalogue. The person's code is asked for before the first, if it must be, and the
 * session stays open as long as the run lasts.
 */
export function creerSerie<T>(
  elements: readonly T[],
  enregistrer: (element: T) => Promise<unknown>,
  /** What this device keeps by itself needs no session. */
  preparer: () => Promise<void> = verifierSessionGestion,
): Serie<T> {
  const aFaire = [...elements].reverse();
  const etat = createStore<EtatSerie<T>>(() => ({ total: elements.length, faits: 0, refuses: [] }));
  let arret: { motif: unknown } | undefined;

  const traiter = async (element: T) => {
    try {
      await enregistrer(element);
      etat.setState(({ faits }) => ({ faits: faits + 1 }));
    } catch (erreur) {
      if (estRefus(erreur))
        etat.setState(({ refuses }) => ({ refuses: [...refuses, { element, motif: erreur.message }] }));
      else {
        aFaire.push(element);
        arret ??= { motif: erreur };
      }
    }
  };
  const avancer = async () => {
    while (!arret && aFaire.length) await traiter(aFaire.pop() as T);
  };

  return {
    etat,
    arreter: () => {
      arret ??= { motif: new ActionAnnulee() };
    },
    mener: async () => {
      arret = undefined;
      const liberer = garderSession({ retenir: true });
      try {
        await preparer();
        await Promise.all(Array.from({ length: ENSEMBLE }, avancer));
      } finally {
        liberer();
      }
      // Read again: the runs above set it.
      const { motif } = (arret as { motif: unknown } | undefined) ?? {};
      if (aFaire.length) throw motif;
    },
  };
}
