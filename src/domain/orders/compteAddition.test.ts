/*
 * Checks, from one table of cases, how much each return takes off the sales and how much client
 * money is left that nothing sold accounts for. A row holds payments, tickets and returns built by
 * the small helpers around one main order; the test body adds two orders and the merge that ties
 * them, then reads both results from the same lists. Hours matter, and so do earlier returns,
 * since they lower what a later one can still take off.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { avancesClients, reprisDesVentes } from "./compteAddition";

const commandeId = "commande:fete";
const JOINTE = "commande:jointe";
/**
 * Pass hours of two digits: `creeLe` is compared as text, and 9 would give `T9:00`, which sorts
 * after `T10:00`.
 */
const le = (heure: number) => `2027-03-31T${heure}:00:00.000Z`;
const paye = (heure: number, montant: number) => ({ commandeId, creeLe: le(heure), montant });
/**
 * One article named "ligne" carries the whole `net`, so a return of "ligne" finds it on the
 * ticket. `champs` is spread last and can replace the orders sold or mark a double.
 */
const vendu = (heure: number, net: number, champs = {}) => ({
  commandeId,
  commandes: [commandeId],
  creeLe: le(heure),
  net,
  lignes: [{ nom: "ligne", prix: net, qte: 1 }],
  paiements: [{ mode: "especes" as const, montant: net }],
  ...champs,
});
/**
 * `quoi` becomes both the name and the start of the line id. "autre" is on no ticket, so those
 * 7,000 lower the money kept, 16,000 to 9,000, and leave the 9,000 sold untouched. Unless `champs`
 * sets `commandes`, the orders are taken from the tickets, as for older returns.
 */
const rendu = (heure: number, quoi: string, montant: number, champs = {}) => ({
  commandeId,
  creeLe: le(heure),
  montant,
  lignes: [{ ligneId: `${quoi}:${commandeId}`, nom: quoi, prix: montant, qte: 1 }],
  ...champs,
});

/** What each return takes off the sales, and what the client has paid for nothing yet, or owes. */
test.each([
  [
    "an article that was sold",
    { paiements: [paye(10, 9_000)], tickets: [vendu(10, 9_000)], retours: [rendu(11, "ligne", 2_000)] },
    [2_000],
    0,
  ],
  [
    "the deposit of an order that was given up",
    { paiements: [paye(10, 4_000)], retours: [rendu(11, "acompte", 4_000)] },
    [0],
    0,
  ],
  [
    "a deposit, while another till sells what it was left for: sold again once it is paid again",
    {
      paiements: [paye(10, 4_000), paye(11, 6_000)],
      tickets: [vendu(11, 10_000)],
      retours: [rendu(12, "acompte", 4_000)],
    },
    [4_000],
    0,
  ],
  [
    "what two tills were paid for one bill",
    {
      paiements: [paye(10, 9_000), paye(11, 9_000)],
      tickets: [vendu(10, 9_000), vendu(11, 9_000, { doublonDe: "ticket:1" })],
      retours: [rendu(12, "trop-percu", 9_000)],
    },
    [0],
    0,
  ],
  [
    "what two tills were paid for one bill, once on each of them: nothing is sold any more",
    {
      paiements: [paye(10, 9_000), paye(11, 9_000)],
      tickets: [vendu(10, 9_000), vendu(11, 9_000, { doublonDe: "ticket:1" })],
      retours: [rendu(12, "trop-percu", 9_000), rendu(13, "trop-percu", 9_000)],
    },
    [0, 9_000],
    0,
  ],
  [
    "an article that another device had cancelled before it was sold, and what was paid twice",
    {
      paiements: [paye(10, 9_000), paye(11, 9_000)],
      tickets: [vendu(10, 9_000)],
      retours: [rendu(12, "trop-percu", 11_000)],
    },
    [2_000],
    0,
  ],
  [
    "articles of the ticket that doesn't count, and then those of the other",
    {
      paiements: [paye(10, 9_000), paye(11, 7_000)],
      tickets: [vendu(10, 9_000), vendu(11, 7_000, { doublonDe: "ticket:1" })],
      retours: [rendu(12, "autre", 7_000), rendu(13, "ligne", 9_000)],
    },
    [0, 9_000],
    0,
  ],
  [
    "what was paid too much of two bills that were joined after the ticket of one",
    {
      paiements: [paye(10, 9_000), { ...paye(10, 1_000), commandeId: JOINTE }],
      tickets: [vendu(10, 9_000)],
      retours: [rendu(12, "trop-percu", 4_000, { commandes: [commandeId, JOINTE] })],
    },
    [3_000],
    0,
  ],
  [
    "what was paid too much of a bill, before another one that is paid and not sold yet joined it",
    {
      paiements: [paye(10, 9_000), { ...paye(10, 1_000), commandeId: JOINTE }],
      tickets: [vendu(10, 9_000)],
      retours: [rendu(12, "trop-percu", 4_000, { commandes: [commandeId] })],
    },
    [4_000],
    1_000,
  ],
  [
    "an article of two joined bills that were each paid, told by a device that notes one of them",
    {
      paiements: [paye(10, 5_000), { ...paye(10, 4_000), commandeId: JOINTE }],
      tickets: [vendu(11, 9_000, { commandes: [commandeId, JOINTE] })],
      retours: [rendu(12, "ligne", 2_000)],
    },
    [2_000],
    0,
  ],
  [
    "what one till was paid for two joined bills, and another for one of them",
    {
      paiements: [paye(10, 9_000), { ...paye(11, 5_000), commandeId: JOINTE }],
      tickets: [
        vendu(10, 9_000, { commandes: [commandeId, JOINTE] }),
        vendu(11, 5_000, { commandeId: JOINTE, commandes: [JOINTE] }),
      ],
      retours: [rendu(12, "trop-percu", 5_000, { commandes: [commandeId, JOINTE] })],
    },
    [5_000],
    0,
  ],
  [
    "a deposit, before another till that didn't know sells what it was left for",
    { paiements: [paye(10, 9_000)], retours: [rendu(11, "acompte", 9_000)], tickets: [vendu(12, 9_000)] },
    [9_000],
    0,
  ],
  [
    "a deposit, before the order is sold after all with another bill that is paid",
    {
      paiements: [paye(10, 4_000), { ...paye(12, 2_000), commandeId: JOINTE }, paye(13, 7_000)],
      retours: [rendu(11, "acompte", 4_000, { commandes: [commandeId], ticketId: "ticket:1" })],
      tickets: [vendu(13, 9_000, { _id: "ticket:1", commandes: [commandeId, JOINTE] })],
    },
    [0],
    0,
  ],
  [
    "an article of a bill that has left the device",
    { commandes: [], retours: [rendu(12, "ligne", 2_000)] },
    [2_000],
    0,
  ],
  [
    "an article of an old order that has left the device with its deposit",
    {
      commandes: [],
      paiements: [paye(10, 6_000)],
      tickets: [vendu(10, 10_000)],
      retours: [rendu(11, "ligne", 2_000)],
    },
    [2_000],
    0,
  ],
])("gives back %s", (_, documents, reprises, avance) => {
  // `documents` comes last so that a row's `commandes: []` empties the list. The bill is then
  // unknown: its return counts for its articles alone, and the advance is 0 even where 6,000 was
  // paid against a ticket of 10,000.
  const donnees = listesEssai({
    commandes: [{ _id: commandeId }, { _id: JOINTE }],
    fusions: [{ commandeId: JOINTE, dansCommandeId: commandeId }],
    ...documents,
  });
  // The map keeps the order in which returns were handled, oldest first. With 18,000 paid and
  // 9,000 sold, a first 9,000 back leaves 9,000 kept and takes off 0; the second leaves nothing
  // and takes off 9,000.
  expect([...reprisDesVentes(donnees).values()]).toEqual(reprises);
  // Counted over the merged group: 10,000 paid less 4,000 returned keeps 6,000, of which 9,000
  // less 4,000 is sold, hence the advance of 1,000 in the row whose joined order has no ticket
  // yet.
  expect(avancesClients(donnees)).toBe(avance);
});
