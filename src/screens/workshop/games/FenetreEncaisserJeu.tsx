import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import type { SuiteJeux } from "./fenetres";

interface Proprietes extends SuiteJeux {
  commandeId: string;
  avance?: string;
}

/** Takes the money of a game: of time sold ahead while it is played, then of the whole bill. */
export const FenetreEncaisserJeu = ({ commandeId, avance, onFermer }: Proprietes) => (
  <FenetreEncaissement
    commandeId={commandeId}
    versement={avance ? { titre: avance, ouverte: true } : undefined}
    onFermer={onFermer}
    onSolde={onFermer}
  />
);
