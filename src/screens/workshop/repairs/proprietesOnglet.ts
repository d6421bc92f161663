import type { SuiteOnglet } from "@/ui/blocks/EcranOnglets";
import type { SuiteAtelier } from "./fenetres";

export interface ProprietesOnglet extends SuiteOnglet, Pick<SuiteAtelier, "ouvrir"> {
  /** What was typed to find a job. */
  recherche: string;
}
