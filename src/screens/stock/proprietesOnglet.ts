import type { SuiteFenetre } from "./fenetres";
import type { VueStock } from "./vueStock";

/** What every tab is given besides the lists of the store. */
export interface ProprietesOnglet extends Pick<SuiteFenetre, "ouvrir"> {
  vue: VueStock;
  onVue: (changements: Partial<VueStock>) => void;
}
