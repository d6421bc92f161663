import type { Retour } from "@/core/data/documents/ventes";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketRetour } from "@/devices/tickets/ticketVente";

/** The refund or credit-note ticket. */
export const imprimerRetour = (retour: Retour, noms: Parameters<typeof ticketRetour>[2]): Promise<void> =>
  imprimerTicket(retour.numero, ticketRetour(retour, reglagesEtablissement(), noms));
