/*
 * Picks the loader that matches the open window's kind and mounts its screen.
 */
import { type ChargeurEcran, EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
import { DIALOGUES, type DialogueStock, type SuiteDialogue } from "./dialogues";

const CHARGEURS = Object.values(DIALOGUES);

/** The one window that is open over the screen. */
export function DialogueOuvert({ dialogue, onFermer, ouvrir }: SuiteDialogue & { dialogue?: DialogueStock }) {
  // Called before the early return, as hooks must run on every render; loading can thus start
  // while no window is open.
  usePrechargement(CHARGEURS);
  if (!dialogue) return null;
  // The kind only selects the loader; the remaining fields become the window's own properties.
  const { genre, ...avec } = dialogue;
  const charger = DIALOGUES[genre] as ChargeurEcran<SuiteDialogue>;
  return <EcranDiffere charger={charger} avec={{ ...avec, onFermer, ouvrir }} />;
}
