/*
 * Checks how open bills are shared out between the functions of the till, with one small set of
 * lists that holds an order for each way of being classed. Orders, lines, payments, steps and
 * sessions are tied together by ids built from the same short names.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { notesOuvertes } from "./notesOuvertes";

test("each unpaid bill counts for the function of the till where it is settled", () => {
  // An order lands on "comptoir" unless told otherwise, which is no known table: only a file or a
  // session can then take it out of "epicerie".
  const commande = (nom: string, tableId = "comptoir") => ({ _id: `commande:${nom}`, tableId });
  const noms = ["salle", "panier", "rdv", "fete", "sejour", "vidange", "billard", "payee"];
  const donnees = listesEssai({
    tables: [{ _id: "table:1" }],
    commandes: [
      commande("salle", "table:1"),
      commande("emporter", "emporter:1"),
      ...noms.slice(1).map((nom) => commande(nom)),
      // The clock of this one still runs.
      commande("console"),
      commande("finie"),
    ],
    lignes: [...noms, "emporter"].map((nom) => ({ commandeId: `commande:${nom}`, prix: 1_000, qte: 1 })),
    paiements: [{ commandeId: "commande:payee", montant: 1_000 }],
    rdvEtapes: [{ rdvId: "rdv:1", etape: "arrive", commandeId: "commande:rdv" }],
    evenementEtapes: [{ evenementId: "evenement:1", etape: "confirme", commandeId: "commande:fete" }],
    sejourEtapes: [{ sejourId: "sejour:1", etape: "arrivee", commandeId: "commande:sejour" }],
    travailEtapes: [{ travailId: "travail:1", etape: "facture", commandeId: "commande:vidange" }],
    seances: ["billard", "console", "finie"].map((nom) => ({
      _id: `seance:${nom}`,
      commandeId: `commande:${nom}`,
    })),
    seanceEtapes: [{ seanceId: "seance:finie", etape: "fin" }],
  });
  // "restauration" has `salle` and `emporter`, "temps" has `billard` and `console`. `payee` has
  // nothing left to pay, and `finie` has ended without any line, so neither counts.
  expect(Object.fromEntries(notesOuvertes(donnees))).toEqual({
    restauration: 2,
    epicerie: 1,
    agenda: 1,
    evenements: 1,
    hebergement: 1,
    atelier: 1,
    temps: 2,
  });
});
