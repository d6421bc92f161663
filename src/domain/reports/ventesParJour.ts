import { ajoutsDepuis } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { grouper, sommeDe, sommeMontants } from "@/core/data/listes";
import { resolveurClientTicket } from "@/domain/customers/activiteClients";
import { estArdoise } from "@/domain/payments/modesPaiement";
import type { Sorties } from "@/domain/stock/niveaux";
import { venteTicket } from "./venteTicket";

/** What some tickets sold. */
export interface Vendu {
  ventes: number;
  /** Without VAT. */
  ht: number;
  tickets: number;
  /** Stock that left with it, by article. */
  sorties: ReadonlyMap<string, Sorties>;
}

export interface VentesJour extends Vendu {
  /** Put on clients' tabs. */
  credit: number;
  /** By client, in the order in which they were first served. */
  clients: ReadonlyMap<string, Vendu>;
}

const SUIVIES = ["tickets", "lignes", "annulations", "paiements"] as const;

const AUCUN: readonly never[] = [];

function cumuler(donnees: Collections, tickets: readonly Ticket[]): Vendu {
  const sorties = new Map<string, Sorties>();
  let [ventes, ht] = [0, 0];
  for (const ticket of tickets) {
    const vendu = venteTicket(donnees, ticket);
    ventes += vendu.ventes;
    ht += vendu.ht;
    for (const { creeLe, conso = AUCUN } of vendu.lignes)
      for (const { articleId, quantite } of conso) {
        const siennes = sorties.get(articleId) ?? {
          quantite: 0,
          premiere: creeLe,
          derniere: creeLe,
          fois: [],
        };
        siennes.quantite += quantite;
        if (creeLe < siennes.premiere) siennes.premiere = creeLe;
        if (creeLe > siennes.derniere) siennes.derniere = creeLe;
        siennes.fois.push({ creeLe, quantite });
        sorties.set(articleId, siennes);
      }
  }
  return { ventes, ht, tickets: tickets.length, sorties };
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
      const ajouts = vues && ajoutsDepuis<{ _id: string; commandeId?: string }>(vues[nom], donnees[nom]);
      if (!ajouts) jours.clear();
      for (const [jour, { commandes }] of jours)
        if (ajouts?.some(({ _id, commandeId = _id }) => commandes.has(commandeId))) jours.delete(jour);
    }
    vues = Object.fromEntries(SUIVIES.map((nom) => [nom, donnees[nom]])) as never;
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
