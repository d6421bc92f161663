import type { Ticket } from "@/core/data/documents/ventes";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";

const charger = async () => (await import("./PanneauFacture")).PanneauFacture;

/** The A4 invoice of a ticket, whose code comes when one is first asked for. */
export const FactureTicket = (proprietes: { ticket: Ticket; onFermer: () => void }) => (
  <EcranDiffere charger={charger} avec={proprietes} />
);
