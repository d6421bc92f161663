import { donneesLocales } from "@/core/data/donneesLocales";
import { annoncerVersement } from "@/dialogs/payments/avisEncaissement";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { estCloturee } from "@/domain/orders/commandes";

export interface Versement {
  commandeId: string;
  /** What it is paid for. */
  titre: string;
  /** Proposed at first. */
  montant: number;
}

/** An instalment, also the last one: the bill stays open until the booking is over, and gets its ticket from then on. */
export const FenetreVersement = ({
  commandeId,
  titre,
  montant,
  onFermer,
}: Versement & { onFermer: () => void }) => (
  <FenetreEncaissement
    commandeId={commandeId}
    versement={{
      titre,
      montant,
      ouverte: !estCloturee(donneesLocales.getState(), commandeId),
      onPartiel: (versement) => {
        annoncerVersement(titre, versement);
        onFermer();
      },
    }}
    onFermer={onFermer}
    onSolde={onFermer}
  />
);
