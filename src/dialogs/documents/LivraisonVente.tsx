import { Truck } from "lucide-react";
import type { Ticket } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";

const charger = async () => (await import("./FenetreBonLivraison")).FenetreBonLivraison;

/** The delivery note of a sale, whose code comes when one is first asked for. */
export const LivraisonVente = (proprietes: { commandeId: string; onFermer: () => void }) => (
  <EcranDiffere charger={charger} avec={proprietes} />
);

interface ProprietesBouton {
  ticket: Ticket;
  /** The owner of the list shows `LivraisonVente`, outside the rows. */
  onLivrer: (ticket: Ticket) => void;
}

/** In the row of a ticket. */
export const BoutonLivraison = ({ ticket, onLivrer }: ProprietesBouton) => (
  <BoutonIcone
    icone={Truck}
    libelle={traduire("Bon de livraison du ticket {numero}", { numero: ticket.numero })}
    onClick={() => onLivrer(ticket)}
  />
);
