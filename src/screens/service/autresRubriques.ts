import type { ComponentType } from "react";

/**
 * Windows of table service that its screens open, each loaded when it is first shown. What is missing here isn't
 * written yet: its buttons stay out of the screens.
 */
export const autresRubriques: {
  /** How far the stations are with a bill. */
  suivi?: ComponentType<{
    commandeId: string;
    titre: string;
    serveur: string;
    onFermer: () => void;
    action?: { libelle: string; onClick: () => void };
  }>;
} = {};
