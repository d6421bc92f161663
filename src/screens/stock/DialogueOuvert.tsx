import { useEffect } from "react";
import { type ChargeurEcran, EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { auRepos } from "./analyseCourante";
import { DIALOGUES, type DialogueStock, type SuiteDialogue } from "./dialogues";

/** Brings the windows of the screen one after the other, so that they open without the network later. */
async function chargerFenetres() {
  for (const charger of Object.values(DIALOGUES)) {
    await new Promise<void>(auRepos);
    await charger().catch(() => undefined);
  }
}

/** The one window that is open over the screen. */
export function DialogueOuvert({ dialogue, onFermer, ouvrir }: SuiteDialogue & { dialogue?: DialogueStock }) {
  useEffect(() => {
    const minuterie = setTimeout(chargerFenetres, 2_000);
    return () => clearTimeout(minuterie);
  }, []);
  if (!dialogue) return null;
  const { genre, ...avec } = dialogue;
  const charger = DIALOGUES[genre] as ChargeurEcran<SuiteDialogue>;
  return <EcranDiffere charger={charger} avec={{ ...avec, onFermer, ouvrir }} />;
}
