import { FileText } from "lucide-react";
import type { Ticket } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";

const charger = async () => (await import("./FenetreFacture")).FenetreFacture;

/** The A4 invoice of a ticket, whose code comes when one is first asked for. */
export const FactureTicket = (proprietes: { ticket: Ticket; onFermer: () => void }) => (
  <EcranDiffere charger={charger} avec={proprietes} />
);

interface ProprietesBouton {
  ticket: Ticket;
  /** The owner of the list shows `FactureTicket`, outside the rows. */
  onFacture: (ticket: Ticket) => void;
}

/** In the row of a ticket. */
export const BoutonFacture = ({ ticket, onFacture }: ProprietesBouton) => (
  <BoutonIcone
    icone={FileText}
    libelle={traduire("Facture A4 du ticket {numero}", { numero: ticket.numero })}
    onClick={() => onFacture(ticket)}
  />
);
