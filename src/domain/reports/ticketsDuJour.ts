import type { Ticket } from "@/core/data/documents/ventes";
import { memoriser } from "@/core/data/listes";

/** Receipts issued in [debut, fin[, the newest first. */
export const ticketsDuJour = memoriser(
  (tickets: readonly Ticket[], debut: string, fin: string): readonly Ticket[] =>
    tickets.filter(({ creeLe }) => creeLe >= debut && creeLe < fin).reverse(),
);

/** By number or by table. */
export function chercherTickets(tickets: readonly Ticket[], texte: string): readonly Ticket[] {
  const cherche = texte.trim().toLowerCase();
  if (!cherche) return tickets;
  return tickets.filter(({ numero, table }) =>
    [numero, table].some((champ) => champ.toLowerCase().includes(cherche)),
  );
}
