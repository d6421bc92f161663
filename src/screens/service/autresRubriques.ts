import type { ComponentType } from "react";
import { DialogueSuiviPreparation } from "./stations/DialogueSuiviPreparation";

/** Windows that the screens of table service open. The button of one that isn't written yet stays out of the screens. */
export const autresRubriques: {
  /** How far the stations are with a bill. */
  suivi?: ComponentType<{
    commandeId: string;
    titre: string;
    serveur: string;
    onFermer: () => void;
    action?: { libelle: string; onClick: () => void };
  }>;
  /** Asks the manager for what a station lacks. */
  demande?: ComponentType<{ poste?: string; onFermer: () => void }>;
} = { suivi: DialogueSuiviPreparation };
