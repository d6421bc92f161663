import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Collection, Collections } from "./documents/collections";
import { donneesLocales } from "./donneesLocales";

/** The named lists of the store. The component draws again only when one of them has changed. */
export const useListes = <N extends Collection>(...noms: N[]): Pick<Collections, N> =>
  useStore(
    donneesLocales,
    useShallow(
      (donnees) => Object.fromEntries(noms.map((nom) => [nom, donnees[nom]])) as Pick<Collections, N>,
    ),
  );
