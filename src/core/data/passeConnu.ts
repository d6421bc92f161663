import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";

interface PasseConnu {
  /** From here on all that happened is on this device, which still fetches what came before. Nothing once it is all here. */
  depuis?: string;
}

export const passeConnu = createStore<PasseConnu>()(() => ({}));

export const noterPasse = (depuis?: string): void =>
  passeConnu.setState((connu) => (connu.depuis === depuis ? connu : { depuis }), true);

/** False while figures that rest on the whole past, as the levels of the stock, would be wrong. */
export const passeComplet = (): boolean => passeConnu.getState().depuis === undefined;

/** Whether something that happened since that instant may still be missing here. */
export const useManqueDepuis = (instant: string): boolean =>
  useStore(passeConnu, ({ depuis = "" }) => depuis > instant);

export const usePasseComplet = (): boolean => useStore(passeConnu, ({ depuis }) => depuis === undefined);
