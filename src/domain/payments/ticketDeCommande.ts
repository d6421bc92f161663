import type { Ticket } from "@/core/data/documents/ventes";
import { indexer, memoriser } from "@/core/data/listes";

const ticketsParCommande = memoriser((tickets: readonly Ticket[]) => {
  const parCommande = new Map<string, Ticket[]>();
  for (const ticket of tickets)
    for (const id of ticket.commandes) {
      const siens = parCommande.get(id);
      if (siens) siens.push(ticket);
      else parCommande.set(id, [ticket]);
    }
  return parCommande;
});

/**
 * The ticket that settled an order, and the client it names. `depuis`, the instant of a payment, tells which one when
 * the bill was paid again after it was settled.
 */
export function ticketDeCommande(
  tickets: readonly Ticket[],
  commandeId: string | undefined,
  depuis = "",
): { ticket?: Ticket; client?: string } {
  const siens = (commandeId && ticketsParCommande(tickets).get(commandeId)) || [];
  const ticket = siens.find(({ creeLe }) => creeLe >= depuis) ?? siens.at(-1);
  if (!ticket) return {};
  return { ticket, client: ticket.paiements.find(({ client }) => client)?.client ?? ticket.fidelite?.client };
}

/** The tickets of a bill: one, and one more each time that it was paid again after it was settled. */
export const ticketsAddition = (tickets: readonly Ticket[], commandes: readonly string[]): Ticket[] =>
  commandes
    .flatMap((id) => indexer(tickets, "commandeId").get(id) ?? [])
    .filter(({ doublonDe }) => !doublonDe);

/** A ticket that gives way to another one of the same sale: the number that was printed on it stays in the books. */
export const ticketEvince = ({ _rev, ...ticket }: Ticket) => ({
  ...ticket,
  _id: `${ticket._id as "ticket:"}:${ticket.numero}` as const,
  type: "ticket" as const,
  doublonDe: ticket._id,
});
