import type { Ticket } from "@/core/data/documents/ventes";
import { creeEntre, memoriser, sommeChamp } from "@/core/data/listes";
import { replierAccents, sansAccents } from "@/core/settings/textes";

/** Receipts issued in [debut, fin[, the newest first. */
export const ticketsDuJour = memoriser(
  (tickets: readonly Ticket[], debut: string, fin: string): readonly Ticket[] =>
    tickets.filter(creeEntre(debut, fin)).reverse(),
);

/** What they sold, each sale once. */
export function totalTickets(tickets: readonly Ticket[]): { nombre: number; montant: number } {
  const ventes = tickets.filter(({ doublonDe }) => !doublonDe);
  return { nombre: ventes.length, montant: sommeChamp(ventes, "net") };
}

const correspond = (texte: string) => {
  const cherche = sansAccents(texte);
  return ({ numero, table }: Ticket) =>
    [numero, table].some((champ) => replierAccents(champ).includes(cherche));
};

const AILLEURS_MAXIMUM = 100;

/**
 * Tickets by number or table: those of the day, else the latest of the other days. `ailleurs` tells which, so that
 * nobody takes an old ticket for one of the day.
 */
export function chercherTicketsDuJour(
  duJour: readonly Ticket[],
  tickets: readonly Ticket[],
  texte: string,
): { trouves: readonly Ticket[]; ailleurs: boolean } {
  if (!texte.trim()) return { trouves: duJour, ailleurs: false };
  const trouves = duJour.filter(correspond(texte));
  if (trouves.length) return { trouves, ailleurs: false };
  return { trouves: tickets.filter(correspond(texte)).slice(-AILLEURS_MAXIMUM).reverse(), ailleurs: true };
}
