import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { memoriser, trierParDate } from "@/core/data/listes";
import { reprisParTicket } from "@/domain/orders/compteAddition";

/** Purchases of one client, from the tickets that the device still holds. */
export interface ActiviteClient {
  /** Newest first. */
  tickets: Ticket[];
  /** Purchases since the device has them all, and what they cost, less what came back. */
  achats: number;
  depense: number;
  premiere: string;
  derniere: string;
}

const nommes = filtreStable((p: Paiement): p is Paiement & { clientId: string } => Boolean(p.clientId));

const resolveur = memoriser((paiements: readonly (Paiement & { clientId: string })[]) => {
  const parCommande = new Map(paiements.map(({ commandeId, clientId }) => [commandeId, clientId]));
  return ({ client, fidelite, commandes }: Ticket): string | undefined =>
    client?.id ??
    fidelite?.clientId ??
    commandes.map((id) => parCommande.get(id)).find((clientId) => clientId !== undefined);
});

/** Who a ticket was for: named on it, by its loyalty points, or by a payment of one of its orders. */
export const resolveurClientTicket = (paiements: readonly Paiement[]) => resolveur(nommes(paiements));

const calculer = memoriser(
  (
    tickets: readonly Ticket[],
    clientDe: (ticket: Ticket) => string | undefined,
    repris: ReadonlyMap<string, number>,
    depuis: string,
  ): ReadonlyMap<string, ActiviteClient> => {
    const activites = new Map<string, ActiviteClient>();
    for (const ticket of trierParDate(tickets).reverse()) {
      const clientId = clientDe(ticket);
      if (!clientId || ticket.doublonDe) continue;
      const { creeLe } = ticket;
      const connue = activites.get(clientId);
      const activite = connue ?? { tickets: [], achats: 0, depense: 0, premiere: creeLe, derniere: creeLe };
      if (!connue) activites.set(clientId, activite);
      activite.tickets.push(ticket);
      activite.premiere = creeLe;
      if (creeLe < depuis) continue;
      activite.achats++;
      activite.depense += ticket.net - (repris.get(ticket._id) ?? 0);
    }
    return activites;
  },
);

/** Purchases of each client, as a selector of the store. `depuis`: from when on the device has all tickets. */
export const activiteClients = (donnees: Collections, depuis = "") =>
  calculer(donnees.tickets, resolveurClientTicket(donnees.paiements), reprisParTicket(donnees), depuis);
