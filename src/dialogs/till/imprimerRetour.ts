/*
 * Prints a recorded return together with what its insurers' parts add up to, which it takes from
 * the local store. Those parts must be in the store by then, or the ticket leaves them out.
 */
import type { Retour } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, sommeMontants } from "@/core/data/listes";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketRetour } from "@/devices/tickets/ticketVente";
import { estPartDe } from "@/domain/orders/retours";

type Precisions = Omit<Parameters<typeof ticketRetour>[2], "partAssureur">;

/** The refund or credit-note ticket. */
export function imprimerRetour(retour: Retour, precisions: Precisions): Promise<void> {
  // Parts are returns of their own with the same ticketId, so the index by ticket finds them.
  const memeTicket = indexer(donneesLocales.getState().retours, "ticketId").get(retour.ticketId) ?? [];
  // The ticket may have other, unrelated returns, which must stay out of the sum.
  const partAssureur = sommeMontants(memeTicket.filter((autre) => estPartDe(autre, retour._id)));
  return imprimerTicket(
    retour.numero,
    ticketRetour(retour, reglagesEtablissement(), { ...precisions, partAssureur }),
  );
}
