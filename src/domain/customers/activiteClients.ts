import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { memoriser, trierParDate } from "@/core/data/listes";

/** Purchases of one client, from the tickets that the device still holds. */
export interface ActiviteClient {
  /** Newest first. */
  tickets: Ticket[];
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
  ): ReadonlyMap<string, ActiviteClient> => {
    const activites = new Map<string, ActiviteClient>();
    for (const ticket of trierParDate(tickets).reverse()) {
      const clientId = clientDe(ticket);
      if (!clientId || ticket.doublonDe) continue;
      const { creeLe, net } = ticket;
      const connue = activites.get(clientId);
      if (!connue) {
        activites.set(clientId, { tickets: [ticket], depense: net, premiere: creeLe, derniere: creeLe });
        continue;
      }
      connue.tickets.push(ticket);
      connue.depense += net;
      connue.premiere = creeLe;
    }
    return activites;
  },
);

/** Purchases of each client, as a selector of the store. */
export const activiteClients = ({ tickets, paiements }: Collections) =>
  calculer(tickets, resolveurClientTicket(paiements));
