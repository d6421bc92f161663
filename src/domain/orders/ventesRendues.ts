import type { Collections } from "@/core/data/documents/collections";
import type { Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, memoriser, sommeDe, sommeMontants, sommesPar, trierParDate } from "@/core/data/listes";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { idAcompteRendu, renduSansArticle } from "./retours";

type Listes = Pick<Collections, "retours" | "tickets" | "paiements">;

const entre = (montant: number, max: number): number => Math.max(0, Math.min(montant, max));

const calculer = memoriser(
  (
    retours: Collections["retours"],
    tickets: Collections["tickets"],
    paiements: Collections["paiements"],
  ): ReadonlyMap<string, number> => {
    const reprises = new Map<string, number>();
    for (const retour of trierParDate(retours)) {
      const { _id, creeLe, commandeId, commandes = [commandeId], montant, ticketId, ticketNumero } = retour;
      const deAddition = <D extends { commandeId: string }>(liste: readonly D[]) =>
        commandes.flatMap((id) => indexer(liste, "commandeId").get(id) ?? []);
      const avant = (un: { creeLe: string }) => un.creeLe <= creeLe;
      const emis = deAddition(tickets);
      const sansArticle = renduSansArticle(retour);
      // Of a ticket that this device has forgotten, all that comes back was sold.
      if (!emis.length && !sansArticle) {
        reprises.set(_id, montant);
        continue;
      }
      const anterieurs = deAddition(retours).filter((un) => reprises.has(un._id));
      const vendus = emis.filter((un) => !un.doublonDe && (un._id === ticketId || avant(un)));
      const tenu = sommeDe(vendus, ({ net }) => net) - sommeDe(anterieurs, (un) => reprises.get(un._id) ?? 0);
      const libre = sommeMontants(deAddition(paiements).filter(avant)) - sommeMontants(anterieurs) - tenu;
      // Two tills may have settled the bill: what the ticket that gave way told was paid beyond the other.
      const ecarte = emis.some(({ doublonDe, numero }) => doublonDe && numero === ticketNumero);
      const enTrop = ecarte ? montant : Math.min(montant, sansArticle);
      const surArticles = entre(montant - enTrop, tenu);
      const acompte = retour.lignes[0]?.ligneId === idAcompteRendu(commandeId);
      const surTropPercu = acompte ? 0 : entre(enTrop - Math.max(0, libre), tenu - surArticles);
      reprises.set(_id, surArticles + surTropPercu);
    }
    return reprises;
  },
);

/**
 * What each return takes off the sales, on its own day: what a ticket has sold stays as it was told. A deposit was never
 * sold, nor was money that a bill was paid beyond its tickets; what tills out of touch sold though another device had
 * cancelled it goes back as paid too much, and was.
 */
export const reprisDesVentes = ({ retours, tickets, paiements }: Listes): ReadonlyMap<string, number> =>
  calculer(retours, tickets, paiements);

const parTicket = memoriser(
  (retours: Collections["retours"], reprises: ReadonlyMap<string, number>): ReadonlyMap<string, number> =>
    sommesPar(
      retours,
      ({ ticketId }) => ticketId,
      ({ _id }) => reprises.get(_id) ?? 0,
    ),
);

/** What was taken back of the sale of each ticket. */
export const reprisParTicket = (listes: Listes): ReadonlyMap<string, number> =>
  parTicket(listes.retours, reprisDesVentes(listes));

/** What a ticket has sold and that still stands; articles that came back do, what was cancelled since doesn't. */
const venduEncore = (donnees: Listes, { _id, net }: Ticket): number => {
  const reprises = reprisDesVentes(donnees);
  const siens = indexer(donnees.retours, "ticketId").get(_id) ?? [];
  const annule = ({ _id: id, montant, lignes }: Retour) =>
    Math.max(0, (reprises.get(id) ?? 0) - montant + renduSansArticle({ lignes }));
  return net - sommeDe(siens, annule);
};

/** The tickets of a bill whose sale wasn't wholly given back when it was cancelled, and what they have sold. */
export function ventesTenues(donnees: Listes, commandes: readonly string[]) {
  const tickets = ticketsAddition(donnees.tickets, commandes).filter(
    (ticket) => !ticket.net || venduEncore(donnees, ticket) > 0,
  );
  return { tickets, vendu: sommeDe(tickets, (ticket) => venduEncore(donnees, ticket)) };
}
