import { useEffect } from "react";
import { type ChargeurEcran, EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { DIALOGUES, type DialogueStock, type SuiteDialogue } from "./dialogues";

/** The one window that is open over the screen. */
export function DialogueOuvert({ dialogue, onFermer, ouvrir }: SuiteDialogue & { dialogue?: DialogueStock }) {
  // Once the screen is there, its windows open without the network.
  useEffect(() => {
    const charger = () => {
      for (const fenetre of Object.values(DIALOGUES)) fenetre().catch(() => undefined);
    };
    const minuterie = setTimeout(charger, 1_000);
    return () => clearTimeout(minuterie);
  }, []);
  if (!dialogue) return null;
  const { genre, ...avec } = dialogue;
  const charger = DIALOGUES[genre] as ChargeurEcran<SuiteDialogue> | undefined;
  return charger && <EcranDiffere charger={charger} avec={{ ...avec, onFermer, ouvrir }} />;
}
