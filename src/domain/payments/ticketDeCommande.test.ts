/*
 * Checks that an order leads to its ticket and client, the name coming here from `fidelite`
 * because the payment has none. An unknown or absent order gives an empty object.
 */
import { expect, it } from "vitest";
import type { Ticket } from "@/core/data/documents/ventes";
import { ticketDeCommande } from "./ticketDeCommande";

it("finds the ticket and the client of an order", () => {
  const ticket = {
    commandes: ["c0", "c1"],
    paiements: [{}],
    fidelite: { client: "Awa" },
  } as unknown as Ticket;
  expect(ticketDeCommande([ticket], "c1")).toEqual({ ticket, client: "Awa" });
  expect(ticketDeCommande([ticket], "c2")).toEqual({});
  expect(ticketDeCommande([ticket], undefined)).toEqual({});

  const deux = ["10:00", "12:00"].map((creeLe) => ({ ...ticket, creeLe }));
  const de = (instant?: string) => ticketDeCommande(deux, "c1", instant).ticket?.creeLe;
  // Without an instant the first ticket is taken; otherwise the first one created at or after it.
  expect([de(), de("09:59"), de("11:59")]).toEqual(["10:00", "10:00", "12:00"]);
});
