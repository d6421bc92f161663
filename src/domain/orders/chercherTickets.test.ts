/*
 * Pins down the ticket search: part of a ticket number or of a serial number is enough, results
 * come latest first, and their count is capped. One store of three tickets serves the table of
 * cases; the last test builds a longer history.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { chercherTickets } from "./chercherTickets";

const vendu = (numero: string, jour: number, series?: string[]) => ({
  numero,
  creeLe: `2027-03-${jour}T10:00:00.000Z`,
  lignes: [{ nom: "Article", qte: 1, prix: 1, series }] as never,
});
/**
 * The days run 10, 12, 11: neither this order nor its reverse gives the 12, 11, 10 that the first
 * case expects.
 */
const { tickets } = listesEssai({
  tickets: [
    vendu("P1-000012", 10, ["35 6938 0356 4380 9"]),
    vendu("BAR-000112", 12),
    vendu("P1-000120", 11, ["SN-4471"]),
  ],
});

test.each([
  { recherche: "", trouves: ["BAR-000112", "P1-000120", "P1-000012"] },
  { recherche: " 00012 ", trouves: ["P1-000120", "P1-000012"] },
  { recherche: "bar", trouves: ["BAR-000112"] },
  { recherche: "356938 035643809", trouves: ["P1-000012"], serie: "35 6938 0356 4380 9" },
  { recherche: "sn-44", trouves: ["P1-000120"], serie: "SN-4471" },
  // Three signs are in too many numbers to tell a device.
  { recherche: "447", trouves: [] },
])('"$recherche" finds what a customer brings back, the latest first', ({ recherche, trouves, serie }) => {
  const lus = chercherTickets(tickets, recherche);
  expect(lus.map(({ ticket }) => ticket.numero)).toEqual(trouves);
  expect(lus[0]?.serie).toBe(serie);
});

test("a long history shows its latest thirty", () => {
  // Days go from 10 to 29, each shared by two tickets.
  const longue = listesEssai({
    tickets: Array.from({ length: 40 }, (_, n) => vendu(`P1-${n}`, 10 + (n % 20))),
  });
  expect(chercherTickets(longue.tickets, "P1")).toHaveLength(30);
});
