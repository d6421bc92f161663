import type { Collections } from "@/core/data/documents/collections";
import type { Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, memoriser, sommeDe, sommeMontants, sommesPar, trierParDate } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { rendusAddition } from "./rendusAddition";
import { idAcompteRendu, renduSansArticle } from "./retours";

type Listes = Pick<Collections, "retours" | "tickets" | "paiements">;

const entre = (montant: number, max: number): number => Math.max(0, Math.min(montant, max));

/** Two tills may have settled a bill differently: what only the ticket that gave way told was paid beyond the other. */
const ailleurs = ({ lignes }: Retour, tickets: readonly Ticket[]): number =>
  sommeDe(lignes, (ligne) =>
    !tickets.length ||
    renduSansArticle({ lignes: [ligne] }) ||
    tickets.some((ticket) => ticket.lignes.some(({ nom }) => nom.startsWith(ligne.nom)))
      ? 0
      : montantLigne(ligne),
  );

interface Addition {
  tickets: readonly Ticket[];
  paiements: readonly Paiement[];
  /** What came back before, and what that took off the sales. */
  rendu: number;
  repris: number;
}

const jusqua = <D extends { creeLe: string }>(
  liste: readonly D[],
  instant: string,
  montant: (un: D) => number,
) => sommeDe(liste, (un) => (un.creeLe > instant ? 0 : montant(un)));

/** Payments leave a device before their ticket does, some of a bill before the others: the ticket still names them. */
const tousConnus = ({ tickets, paiements }: Pick<Addition, "tickets" | "paiements">): boolean => {
  const connu = sommeMontants(paiements);
  const nommes = sommesPar(
    tickets,
    ({ commandeId }) => commandeId,
    (ticket) => sommeMontants(ticket.paiements),
  );
  return paiements.length > 0 && [...nommes.values()].every((nomme) => nomme <= connu);
};

/** Its articles, and what the tickets would tell beyond the money that the bill keeps. */
function reprise(retour: Retour, { tickets, paiements, rendu, repris }: Addition): number {
  const { creeLe, commandeId, montant, ticketId } = retour;
  const complets = tousConnus({ tickets, paiements });
  const vendu = (instant: string) => jusqua(tickets, instant, ({ net }) => net) - repris;
  const garde = (instant: string) => {
    const verse = jusqua(paiements, instant, (paiement) => paiement.montant);
    const nomme = complets ? 0 : jusqua(tickets, instant, ({ net }) => net);
    return Math.max(0, Math.max(verse, nomme) - rendu - montant);
  };
  const articles = Math.max(0, montant - renduSansArticle(retour) - ailleurs(retour, tickets));
  // Of a ticket that this device has forgotten, all that comes back was sold.
  if (!tickets.length) return articles;
  // An article comes back after its ticket, whatever the clocks of two tills say.
  const [, apres = ""] = [creeLe, tickets.find(({ _id }) => _id === ticketId)?.creeLe ?? ""].sort();
  const surArticles = entre(articles, vendu(apres));
  const exces = (instant: string) => Math.max(0, vendu(instant) - surArticles - garde(instant));
  const acompte = retour.lignes[0]?.ligneId === idAcompteRendu(commandeId);
  // Another till may sell later what it doesn't know was given up.
  const ignore = acompte ? Math.min(montant, exces(tickets[0]?.creeLe ?? "")) : 0;
  return surArticles + Math.max(exces(creeLe), ignore);
}

const calculer = memoriser(
  (
    retours: Collections["retours"],
    tickets: Collections["tickets"],
    paiements: Collections["paiements"],
  ): ReadonlyMap<string, number> => {
    const reprises = new Map<string, number>();
    for (const retour of trierParDate(retours)) {
      const { _id, commandeId } = retour;
      // Without them, those of its tickets.
      const commandes = retour.commandes ?? [
        ...new Set([
          commandeId,
          ...ticketsAddition(tickets, [commandeId]).flatMap((ticket) => ticket.commandes),
        ]),
      ];
      const deAddition = <D extends { commandeId: string }>(liste: readonly D[]) =>
        commandes.flatMap((id) => indexer(liste, "commandeId").get(id) ?? []);
      const anterieurs = deAddition(retours).filter((un) => reprises.has(un._id));
      const addition = {
        tickets: ticketsAddition(tickets, commandes),
        paiements: deAddition(paiements),
        rendu: sommeMontants(anterieurs),
        repris: sommeDe(anterieurs, (un) => reprises.get(un._id) ?? 0),
      };
      reprises.set(_id, reprise(retour, addition));
    }
    return reprises;
  },
);

/**
 * What each return takes off the sales, on its own day: what a ticket has sold stays as it was told. A deposit was never
 * sold, nor was money that a bill was paid beyond its tickets; whatever tills out of touch did, the sales of a bill don't
 * tell more than the money that it has kept.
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

/**
 * The tickets of a bill whose sale wasn't wholly given back when it was cancelled, and what was sold of what the bill holds,
 * articles that came back included.
 */
export function ventesTenues(
  donnees: Listes & Parameters<typeof rendusAddition>[0],
  commandes: readonly string[],
) {
  const emis = ticketsAddition(donnees.tickets, commandes);
  const reprises = reprisDesVentes(donnees);
  const rendus = commandes.flatMap((id) => indexer(donnees.retours, "commandeId").get(id) ?? []);
  return {
    tickets: emis.filter((ticket) => !ticket.net || venduEncore(donnees, ticket) > 0),
    vendu:
      sommeDe(emis, ({ net }) => net) -
      sommeDe(rendus, ({ _id }) => reprises.get(_id) ?? 0) +
      rendusAddition(donnees, commandes).articles,
  };
}
