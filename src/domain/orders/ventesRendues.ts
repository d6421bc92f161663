import type { Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, sommeDe } from "@/core/data/listes";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { reprisDesVentes } from "./compteAddition";
import { renduSansArticle } from "./retours";

type Listes = Parameters<typeof reprisDesVentes>[0];

/** What a ticket has sold and that still stands; articles that came back do, what was cancelled since doesn't. */
const venduEncore = (donnees: Listes, { _id, net }: Ticket): number => {
  const reprises = reprisDesVentes(donnees);
  const siens = indexer(donnees.retours, "ticketId").get(_id) ?? [];
  const annule = ({ _id: id, montant, lignes }: Retour) =>
    Math.max(0, (reprises.get(id) ?? 0) - montant + renduSansArticle({ lignes }));
  return net - sommeDe(siens, annule);
};

/** The tickets of a bill whose sale wasn't wholly given back when it was cancelled. */
export const ticketsTenus = (donnees: Listes, commandes: readonly string[]): Ticket[] =>
  ticketsAddition(donnees.tickets, commandes).filter(
    (ticket) => !ticket.net || venduEncore(donnees, ticket) > 0,
  );
