/*
 * Checks who sejoursPresents lists, in which room and in what order. The helpers build bare stays
 * and steps, listesEssai turns them into the lists that the function reads, and the five guests
 * differ in their steps, so that a single call covers the cases.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { sejoursPresents } from "./sejoursPresents";

test("guests who have arrived and not left are there, each in the room that they moved to", () => {
  const sejour = (_id: string, chambreId: string) => ({
    _id,
    chambreId,
    client: { nom: _id },
    depart: "2027",
  });
  const etape = (sejourId: string, nom: string, commandeId?: string) => ({
    sejourId,
    etape: nom,
    commandeId,
  });
  // Paul has left, Joël has only paid a deposit and Nadia has arrived without an order, so none of
  // them is expected. Eric's change moves him from room 12 to room 2.
  const donnees = listesEssai({
    ressources: ["2", "10", "12"].map((nom) => ({ _id: `chambre:${nom}`, nom })),
    sejours: [
      sejour("Awa", "chambre:10"),
      sejour("Eric", "chambre:12"),
      sejour("Paul", "chambre:2"),
      sejour("Joël", "chambre:2"),
      sejour("Nadia", "chambre:12"),
    ],
    sejourModifs: [
      { ...sejour("modif", "chambre:2"), creeLe: "2027", sejourId: "Eric", client: { nom: "Eric" } },
    ],
    sejourEtapes: [
      // The bill was opened with the deposit.
      etape("Awa", "acompte", "commande:awa"),
      etape("Awa", "arrivee"),
      etape("Eric", "arrivee", "commande:eric"),
      etape("Paul", "arrivee", "commande:paul"),
      etape("Paul", "depart"),
      etape("Joël", "acompte", "commande:joel"),
      etape("Nadia", "arrivee"),
    ] as never,
  });
  expect(
    sejoursPresents(donnees).map(({ chambre, client, commandeId }) => [chambre, client.nom, commandeId]),
  ).toEqual([
    ["2", "Eric", "commande:eric"],
    ["10", "Awa", "commande:awa"],
  ]);
});
