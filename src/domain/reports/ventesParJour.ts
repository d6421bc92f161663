import { ajoutsDepuis } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import { grouper, indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { resolveurClientTicket } from "@/domain/customers/activiteClients";
import { lignesVendues, partTva } from "@/domain/orders/contenuTicket";
import { estArdoise } from "@/domain/payments/modesPaiement";

/** What some tickets sold. */
export interface Vendu {
  ventes: number;
  /** Without VAT. */
  ht: number;
  tickets: number;
  /** Stock that left with it. */
  conso: readonly ConsommationArticle[];
}

export interface VentesJour extends Vendu {
  /** Put on clients' tabs. */
  credit: number;
  /** By client, in the order in which they were first served. */
  clients: ReadonlyMap<string, Vendu>;
}

const SUIVIES = ["tickets", "lignes", "annulations", "retours", "paiements"] as const;

const AUCUN: readonly never[] = [];

/** A bill that went on after it was settled has several tickets: each line left with the one that followed it. */
function lignesDuTicket({ lignes, tickets }: Collections, ticket: Ticket) {
  const siennes = ticket.commandes.flatMap((id) => indexer(lignes, "commandeId").get(id) ?? AUCUN);
  const suite = (indexer(tickets, "commandeId").get(ticket.commandeId) ?? AUCUN).filter(
    ({ doublonDe }) => !doublonDe,
  );
  if (suite.length < 2) return siennes;
  return siennes.filter(
    ({ creeLe }) => (suite.find((suivant) => suivant.creeLe >= creeLe) ?? suite.at(-1)) === ticket,
  );
}

/**
 * Price of the articles that a till sold while a device out of touch cancelled them. It goes back as paid too much, which
 * takes nothing off the sales, unless the articles came back first.
 */
function vendusAnnules(
  { retours }: Collections,
  ticket: Ticket,
  actives: readonly Ligne[],
  annulees: readonly Ligne[],
): number {
  if (!annulees.length) return 0;
  const ids = new Set(annulees.map(({ _id }) => _id));
  const vendues = lignesVendues([...actives, ...annulees], ticket, []).filter(({ _id }) => ids.has(_id));
  if (!vendues.length) return 0;
  const rendues = ticket.commandes
    .flatMap((id) => indexer(retours, "commandeId").get(id) ?? AUCUN)
    .flatMap(({ lignes }) => lignes.filter(({ ligneId }) => ids.has(ligneId)));
  return Math.min(ticket.net, Math.max(0, sommeDe(vendues, montantLigne) - sommeDe(rendues, montantLigne)));
}

function cumuler(donnees: Collections, tickets: readonly Ticket[]): Vendu {
  const annulations = indexer(donnees.annulations, "ligneId");
  const conso = new Map<string, number>();
  let [ventes, ht] = [0, 0];
  for (const ticket of tickets) {
    const lignes = lignesDuTicket(donnees, ticket);
    const annulees = lignes.filter(({ _id }) => annulations.has(_id));
    const actives = annulees.length ? lignes.filter(({ _id }) => !annulations.has(_id)) : lignes;
    for (const ligne of actives)
      for (const { articleId, quantite } of ligne.conso ?? AUCUN)
        conso.set(articleId, (conso.get(articleId) ?? 0) + quantite);
    const annule = vendusAnnules(donnees, ticket, actives, annulees);
    ventes += ticket.net - annule;
    ht += (ticket.tva?.ht ?? ticket.net) - partTva(annule, ticket.tva?.taux ?? 0).ht;
  }
  return {
    ventes,
    ht,
    tickets: tickets.length,
    conso: Array.from(conso, ([articleId, quantite]) => ({ articleId, quantite })),
  };
}

/** What the tickets of a day, or of a part of it, sold. */
export function ventesTickets(donnees: Collections, tous: readonly Ticket[]): VentesJour {
  const tickets = tous.filter(({ doublonDe }) => !doublonDe);
  const parClient = grouper(tickets, resolveurClientTicket(donnees.paiements));
  return {
    ...cumuler(donnees, tickets),
    credit: sommeDe(tickets, ({ paiements }) => sommeMontants(paiements.filter(estArdoise))),
    clients: new Map([...parClient].map(([id, siens]) => [id, cumuler(donnees, siens)])),
  };
}

interface JourTenu {
  tickets: readonly Ticket[];
  commandes: ReadonlySet<string>;
  ventes: VentesJour;
}

/** Keeps the sums of each day until one of its tickets, or a document of their orders, comes in or changes. */
function suivreVentes() {
  let vues: Pick<Collections, (typeof SUIVIES)[number]> | undefined;
  const jours = new Map<string, JourTenu>();

  const oublier = (donnees: Collections) => {
    for (const nom of SUIVIES) {
      const ajouts = vues && ajoutsDepuis<{ commandeId: string }>(vues[nom], donnees[nom]);
      if (!ajouts) jours.clear();
      for (const [jour, { commandes }] of jours)
        if (ajouts?.some(({ commandeId }) => commandes.has(commandeId))) jours.delete(jour);
    }
    const { tickets, lignes, annulations, retours, paiements } = donnees;
    vues = { tickets, lignes, annulations, retours, paiements };
  };

  return (donnees: Collections, jour: string, tickets: readonly Ticket[]): VentesJour => {
    if (SUIVIES.some((nom) => vues?.[nom] !== donnees[nom])) oublier(donnees);
    const connues = jours.get(jour);
    if (connues?.tickets === tickets) return connues.ventes;
    const ventes = ventesTickets(donnees, tickets);
    const commandes = new Set(tickets.flatMap((ticket) => ticket.commandes));
    jours.set(jour, { tickets, commandes, ventes });
    return ventes;
  };
}

/** `ventesTickets` of all the tickets of a day of the store. */
export const ventesDuJour = suivreVentes();
