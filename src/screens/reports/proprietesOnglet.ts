import type { Jour } from "@/core/data/documents/formes";
import type { SuiteOnglet } from "@/ui/blocks/EcranOnglets";

/** The business day that is looked at, from its first instant to the first one after it. */
export interface JourneeChoisie {
  jour: Jour;
  debut: string;
  fin: string;
  /** It is the one in progress. */
  enCours: boolean;
  /** This device has its operations no more: what it still holds of them would make false figures. */
  perdue: boolean;
  /** First instant whose operations this device still has; undefined when it keeps them all. */
  gardeDepuis: string | undefined;
}

export interface ProprietesOnglet extends JourneeChoisie, SuiteOnglet {}
