/*
 * Checks where a business day begins and ends, and that a search turns to other days only when the
 * day itself has no match.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { chercherTicketsDuJour, ticketsDuJour } from "./ticketsDuJour";

/**
 * Oldest first, as the reversal in `ticketsDuJour` expects. The second ticket comes one
 * millisecond before the day begins, the third at its very first instant.
 */
const { tickets } = listesEssai({
  tickets: [
    { creeLe: "2027-03-11T20:00:00.000Z", numero: "P1-000041", table: "Alcôve" },
    { creeLe: "2027-03-12T04:59:59.999Z", numero: "P1-000042", table: "Table 4" },
    { creeLe: "2027-03-12T05:00:00.000Z", numero: "P1-000043", table: "" },
    { creeLe: "2027-03-12T21:00:00.000Z", numero: "P1-000044", table: "Table 4" },
  ],
});

// "table 4" also fits ticket 000042 of the day before, which stays out because 000044 matches
// within the day.
test.each([
  { texte: " ", trouves: ["P1-000044", "P1-000043"], ailleurs: false },
  { texte: "table 4", trouves: ["P1-000044"], ailleurs: false },
  { texte: " ALCOVE ", trouves: ["P1-000041"], ailleurs: true },
  { texte: "p1-00004", trouves: ["P1-000044", "P1-000043"], ailleurs: false },
  { texte: "000042", trouves: ["P1-000042"], ailleurs: true },
  { texte: "perdu", trouves: [], ailleurs: true },
])('"$texte" finds the tickets of the day, else those of other days', ({ texte, trouves, ailleurs }) => {
  const duJour = ticketsDuJour(tickets, "2027-03-12T05:00:00.000Z", "2027-03-13T05:00:00.000Z");
  const resultat = chercherTicketsDuJour(duJour, tickets, texte);
  expect([resultat.trouves.map(({ numero }) => numero), resultat.ailleurs]).toEqual([trouves, ailleurs]);
});
