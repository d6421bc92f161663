/*
 * Walks the tickets from latest to oldest, testing serial numbers and then the ticket number, and
 * stops as soon as the list of results is full.
 */
import type { Ticket } from "@/core/data/documents/ventes";
import { memoriser, trierParDate } from "@/core/data/listes";
import { normaliserSerie } from "@/domain/stock/series";

const MIN_SERIE = 4;
const TROUVES_MAXIMUM = 30;

export interface TicketTrouve {
  ticket: Ticket;
  /** Serial number that matches. */
  serie?: string;
}

/**
 * reverse() works in place, on the array that trierParDate returns.
 */
const plusRecents = memoriser((tickets: readonly Ticket[]) => trierParDate(tickets).reverse());

/** Latest tickets whose number holds the text, or that sold a device whose serial number does. */
export function chercherTickets(tickets: readonly Ticket[], recherche: string): TicketTrouve[] {
  const numero = recherche.trim().toLowerCase();
  const serie = normaliserSerie(recherche);
  const trouves: TicketTrouve[] = [];
  for (const ticket of plusRecents(tickets)) {
    if (trouves.length === TROUVES_MAXIMUM) break;
    // "447" is too short to be tried, though "SN-4471" holds it.
    const appareil =
      serie.length >= MIN_SERIE
        ? ticket.lignes
            .flatMap(({ series = [] }) => series)
            .find((vendue) => normaliserSerie(vendue).includes(serie))
        : undefined;
    // An empty search is held by every number, so it gives the latest tickets.
    if (appareil || ticket.numero.toLowerCase().includes(numero)) trouves.push({ ticket, serie: appareil });
  }
  return trouves;
}
