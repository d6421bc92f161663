import type { Ticket } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { ticketEnTexte } from "@/devices/tickets/ticketEnTexte";
import { ticketCaisse } from "@/devices/tickets/ticketVente";
import { imprimerTicket } from "./imprimerTicket";

/** `auto`: printed without anyone asking, as after a payment. */
export const imprimerTicketVente = async (
  ticket: Ticket,
  caissier: string,
  duplicata = false,
  auto = false,
): Promise<void> =>
  imprimerTicket(
    traduire("Ticket {numero}", { numero: ticket.numero }),
    ticketCaisse(ticket, reglagesEtablissement(), { caissier, duplicata }),
    { auto },
  );

/** The receipt to send in a message. */
export const ticketVenteTexte = (ticket: Ticket, caissier: string): string =>
  ticketEnTexte(ticketCaisse(ticket, reglagesEtablissement(), { caissier }));
