import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { clientPourFacture, comptesClients } from "@/domain/customers/comptesClients";
import { devisDeCommande } from "./devis";
import type { ClientDocument } from "./documentA4";

/**
 * Whom an invoice is for, and what about: as the quote of the sale says, or the client whom the sale names. A sale that
 * isn't paid yet has no ticket: its orders are enough.
 */
export function clientDeFacture(
  donnees: Collections,
  { commandes, client, fidelite }: Pick<Ticket, "commandes"> & Partial<Ticket>,
): (ClientDocument & { objet?: string }) | undefined {
  for (const commandeId of commandes) {
    const devis = devisDeCommande(donnees, commandeId);
    if (devis) return { ...devis.client, ...(devis.objet && { objet: devis.objet }) };
  }
  const id =
    client?.id ??
    donnees.paiements.find(({ clientId, commandeId }) => clientId && commandes.includes(commandeId))
      ?.clientId ??
    fidelite?.clientId;
  const compte = id && comptesClients(donnees).get(id);
  return compte ? clientPourFacture(compte.client) : undefined;
}
