import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { clientPourFacture, comptesClients } from "@/domain/customers/comptesClients";
import type { ClientDocument } from "./documentA4";

/** The client whom a sale names, as an invoice writes them. */
export function clientDeFacture(donnees: Collections, ticket: Ticket): ClientDocument | undefined {
  const id =
    ticket.client?.id ??
    donnees.paiements.find(({ clientId, commandeId }) => clientId && ticket.commandes.includes(commandeId))
      ?.clientId ??
    ticket.fidelite?.clientId;
  const compte = id && comptesClients(donnees).get(id);
  return compte ? clientPourFacture(compte.client) : undefined;
}
