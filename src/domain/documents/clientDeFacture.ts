import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { clientPourFacture, comptesClients } from "@/domain/customers/comptesClients";
import { devisDeCommande } from "./devis";
import type { ClientDocument } from "./documentA4";

/** Whom an invoice is for, and what about: as the quote of the sale says, or the client whom the sale names. */
export function clientDeFacture(
  donnees: Collections,
  ticket: Ticket,
): (ClientDocument & { objet?: string }) | undefined {
  for (const commandeId of ticket.commandes) {
    const devis = devisDeCommande(donnees, commandeId);
    if (devis) return { ...devis.client, ...(devis.objet && { objet: devis.objet }) };
  }
  const id =
    ticket.client?.id ??
    donnees.paiements.find(({ clientId, commandeId }) => clientId && ticket.commandes.includes(commandeId))
      ?.clientId ??
    ticket.fidelite?.clientId;
  const compte = id && comptesClients(donnees).get(id);
  return compte ? clientPourFacture(compte.client) : undefined;
}
