import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { additionsTropPayees, tropPercu } from "./tropPercu";

test("a bill that has left the device, but for its payment and an article under warranty, was not overpaid", () => {
  const commandeId = "commande:1";
  const reste = {
    lignes: [
      {
        commandeId,
        nom: "Téléphone",
        prix: 100_000,
        qte: 1,
        series: [{ articleId: "article:tel", numero: "357" }],
      },
    ],
    paiements: [{ commandeId, montant: 105_000, mode: "momo" as const }],
  };
  const complete = listesEssai({ ...reste, commandes: [{ _id: commandeId }] });
  expect(tropPercu(complete, commandeId)).toBe(5_000);
  const partie = listesEssai(reste);
  expect(tropPercu(partie, commandeId)).toBe(0);
  expect(additionsTropPayees(partie, partie.paiements)).toEqual([]);
});
