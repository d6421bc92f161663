import type { Jour } from "@/core/data/documents/formes";
import type { SuiteOnglet } from "@/ui/blocks/EcranOnglets";
import type { SuiteFenetre } from "./fenetres";

/** What every tab is given besides the lists of the store. */
export interface ProprietesOnglet extends SuiteOnglet, Pick<SuiteFenetre, "ouvrir"> {
  /** The day where the establishment is. */
  aujourdhui: Jour;
}
