import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import { evinces } from "../evinces";

/**
 * Two tills out of touch may settle the same bill. The databases then agree on one of the two tickets, and the number
 * that the other till printed would be in no book: that till files its own again, beside the one kept. `avant`, `apres`:
 * the tickets and the lists of the store before and after a change.
 */
export async function classerTicketsEvinces(avant: readonly Ticket[], apres: Collections): Promise<void> {
  const siens = evinces(avant, apres.tickets, "numero");
  if (!siens.length) return;
  await ecrireDocuments(
    siens.map(({ _rev, ...ticket }) => ({
      ...ticket,
      _id: `${ticket._id as "ticket:"}:${ticket.numero}`,
      type: "ticket",
      doublonDe: ticket._id,
    })),
  );
  const { completerTickets } = await import("./cloturerAvecTicket");
  for (const { commandeId, caissierId } of siens) await completerTickets(apres, commandeId, caissierId);
}
