import type { Collections } from "@/core/data/documents/collections";
import type { Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import {
  grouper,
  indexer,
  memoriser,
  sommeDe,
  sommeMontants,
  sommesPar,
  trierParDate,
} from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { idAcompteRendu, renduSansArticle } from "./retours";

type Listes = Pick<Collections, "retours" | "tickets" | "paiements">;

const entre = (montant: number, max: number): number => Math.max(0, Math.min(montant, max));

/** By return of one bill. */
function reprises(
  retours: readonly Retour[],
  tickets: readonly Ticket[],
  paiements: readonly Paiement[],
): [string, number][] {
  let [repris, rendu] = [0, 0];
  const ailleurs = ({ lignes }: Retour): number =>
    sommeDe(lignes, (ligne) =>
      renduSansArticle({ lignes: [ligne] }) ||
      tickets.some((ticket) => ticket.lignes.some(({ nom }) => nom.startsWith(ligne.nom)))
        ? 0
        : montantLigne(ligne),
    );
  return trierParDate(retours).map((retour) => {
    const avant = ({ creeLe }: { creeLe: string }) => creeLe <= retour.creeLe;
    const vendu = sommeDe(tickets.filter(avant), ({ net }) => net);
    const verse = sommeMontants(paiements.filter(avant));
    // Of a ticket that this device has forgotten, all that comes back was sold.
    if (!tickets.length && !renduSansArticle(retour)) return [retour._id, retour.montant];
    // Two tills may have settled the bill differently: what only the other ticket told was paid beyond this one.
    const enPlus = Math.min(retour.montant, renduSansArticle(retour) + ailleurs(retour));
    const surArticles = entre(retour.montant - enPlus, vendu - repris);
    const acompte = retour.lignes[0]?.ligneId === idAcompteRendu(retour.commandeId);
    const libre = Math.max(0, verse - vendu - rendu);
    const surTropPercu = acompte ? 0 : entre(enPlus - libre, vendu - repris - surArticles);
    const surVentes = surArticles + surTropPercu;
    repris += surVentes;
    rendu += retour.montant - surVentes;
    return [retour._id, surVentes];
  });
}

const calculer = memoriser(
  (
    retours: Collections["retours"],
    tickets: Collections["tickets"],
    paiements: Collections["paiements"],
  ): ReadonlyMap<string, number> => {
    const parCommande = indexer(paiements, "commandeId");
    return new Map(
      [...grouper(retours, ({ commandeId }) => commandeId)].flatMap(([commandeId, siens]) => {
        const vendus = ticketsAddition(tickets, [commandeId]);
        const commandes = new Set([commandeId, ...vendus.flatMap((ticket) => ticket.commandes)]);
        return reprises(
          siens,
          vendus,
          [...commandes].flatMap((id) => parCommande.get(id) ?? []),
        );
      }),
    );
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
