import { useState } from "react";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import type { SuiteJeux } from "./fenetres";

interface Proprietes extends SuiteJeux {
  commandeId: string;
  avance?: string;
}

/** Takes the money of a game: of time sold ahead while it is played, then of the whole bill. */
export function FenetreEncaisserJeu({ commandeId, avance, onFermer }: Proprietes) {
  /** Players who share the time each pay their part, one after the other. */
  const [parts, setParts] = useState(0);
  const onPartiel = ({ reste }: { reste: number }) => (reste > 0 ? setParts(parts + 1) : onFermer());
  return (
    <FenetreEncaissement
      key={parts}
      commandeId={commandeId}
      versement={avance ? { titre: avance, ouverte: true, onPartiel } : undefined}
      onFermer={onFermer}
      onSolde={onFermer}
    />
  );
}
