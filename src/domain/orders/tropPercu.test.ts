/*
 * Pins down how much of a payment counts as beyond a bill's total once devices disagree: part of
 * the bill missing, an article both returned and cancelled, a discount after a return, a cancelled
 * line sold again. Each test builds in-memory lists with `listesEssai` and reads `enTrop` from
 * `totauxCommande`. Two of them carry on into what is built on those totals: the list of overpaid
 * bills, and the amount that a last return pays out.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { additionPayee } from "./additionPayee";
import { lignesActives } from "./etatsLignes";
import { lignesRetournables, montantRetour } from "./retours";
import { totauxCommande } from "./totauxCommande";
import { additionsTropPayees } from "./tropPercu";

test("a bill that has left the device, but for its payment and an article under warranty, was not overpaid", () => {
  const commandeId = "commande:1";
  // Shared by both halves of the test, which differ only by the order document: with it, 105,000
  // paid on 100,000 leaves 5,000 too much; without it, the same lines and payment must give 0.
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
  expect(totauxCommande(complete, commandeId).enTrop).toBe(5_000);
  const partie = listesEssai(reste);
  expect(totauxCommande(partie, commandeId).enTrop).toBe(0);
  expect(additionsTropPayees(partie, partie.paiements)).toEqual([]);
});

test("an article given back, then cancelled by a device that was out of touch, is paid back once", () => {
  const commandeId = "commande:1";
  const ticket = { _id: "ticket:1", net: 3_000 };
  const article = { ligneId: "poulet", nom: "Poulet", qte: 1, prix: 1_000 };
  const reglee = {
    commandes: [{ _id: commandeId }],
    lignes: [
      { _id: "poulet", commandeId, prix: 1_000, qte: 1 },
      { _id: "poisson", commandeId, prix: 2_000, qte: 1 },
    ],
    paiements: [{ commandeId, montant: 3_000 }],
    clotures: [{ commandeId }],
    annulations: [{ commandeId, ligneId: "poulet" }],
  };
  // The cancelled chicken leaves 2,000 due out of 3,000 paid.
  expect(totauxCommande(listesEssai(reglee), commandeId).enTrop).toBe(1_000);

  const retours = [{ commandeId, ticketId: ticket._id, montant: 1_000, lignes: [article] }];
  const donnees = listesEssai({ ...reglee, retours });
  // The return already paid out that 1,000, so the cancellation must not make it due again.
  expect(totauxCommande(donnees, commandeId).enTrop).toBe(0);
  const { cout } = additionPayee(donnees, commandeId);
  const restants = lignesRetournables(ticket, lignesActives(donnees, commandeId), cout, donnees.retours);
  const rendues = restants.map((restant) => ({ ...restant, qte: restant.possible }));
  // Giving back all that is still possible pays 2,000: the ticket's 3,000 less the 1,000 already
  // returned.
  expect(montantRetour(ticket, rendues, donnees.retours)).toBe(2_000);
});

test("what came back of a bill isn't owed a second time by a discount that is granted later", () => {
  const commandeId = "commande:1";
  const donnees = listesEssai({
    commandes: [{ _id: commandeId }],
    lignes: ["riz", "poisson"].map((_id) => ({ _id, commandeId, prix: 5_000, qte: 1 })),
    paiements: [{ commandeId, montant: 10_000 }],
    retours: [{ commandeId, montant: 5_000, lignes: [{ ligneId: "riz", nom: "Riz", qte: 1, prix: 5_000 }] }],
    remises: [{ commandeId, montant: 8_000 }],
  });
  // Payments exceed the net by 8,000, but 5,000 of the 10,000 has already gone back, so only the
  // other 5,000 can still be owed.
  expect(totauxCommande(donnees, commandeId)).toMatchObject({ net: 2_000, enTrop: 5_000, reste: 0 });
});

test.each([
  ["stands there again: it came back from there", 8_500, 4_250],
  ["was replaced by another: it is due no more", 4_250, 0],
])("an article given back that its booking had taken off the bill, and that %s", (_, prix, attendu) => {
  const commandeId = "commande:1";
  const donnees = listesEssai({
    commandes: [{ _id: commandeId }],
    lignes: [
      { _id: "ligne:nuit", commandeId, prix: 8_500, qte: 1 },
      { _id: "ligne:tenue", commandeId, prix, qte: 1 },
    ],
    annulations: [{ _id: "annulation:nuit", commandeId, ligneId: "ligne:nuit" }],
    paiements: [{ commandeId, montant: 12_750 }],
    retours: [
      { commandeId, montant: 8_500, lignes: [{ ligneId: "ligne:nuit", nom: "Nuitée", qte: 1, prix: 8_500 }] },
    ],
  });
  // The till still holds 12,750 - 8,500 = 4,250. Where the new line costs 8,500 like the returned
  // one, the return counts against it and the 4,250 is owed; where it costs 4,250, that money pays
  // for it.
  expect(totauxCommande(donnees, commandeId).enTrop).toBe(attendu);
});
