import type { Collections } from "@/core/data/documents/collections";
import { dernierChangement, indexer } from "@/core/data/listes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { devisDeCommande } from "@/domain/documents/devis";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { clientDossier } from "./commandesAutresModules";

/** Account of the client whose counter sale it is: as its seller noted, as its booking, quote or ticket says. */
export function clientVente(donnees: Collections, commandeId: string): string | undefined {
  const notes = indexer(donnees.nomsCommandes, "commandeId").get(commandeId);
  const note = dernierChangement(notes);
  const id = note
    ? note.clientId
    : (clientDossier(donnees, commandeId)?.clientId ??
      devisDeCommande(donnees, commandeId)?.client.clientId ??
      ticketDeCommande(donnees.tickets, commandeId).ticket?.client?.id);
  return id && comptesClients(donnees).has(id) ? id : undefined;
}
