import type { ComponentType } from "react";

/** Windows that the screens of table service open. The button of one that isn't written yet stays out of the screens. */
export const autresRubriques: {
  /** Asks the manager for what a station lacks. */
  demande?: ComponentType<{ poste?: string; onFermer: () => void }>;
} = {};
