/*
 * Checks which open counter sales are listed as waiting, and which of them are paid but still lack
 * their ticket.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { attendTicket, paniersEnAttente } from "./attente";

test("a sale whose ticket never came is told, one on the bill of a stay paid ahead is not", () => {
  const vente = (id: string, paye: number) => ({
    commandes: [{ _id: id, tableId: "comptoir" }],
    lignes: [{ commandeId: id, prix: 1_000, qte: 1 }],
    paiements: [{ commandeId: id, montant: paye }],
  });
  // Each sale is worth 1 000: one is paid in full, one still owes 600, one is merged into the
  // stay's bill, and the stay has paid 50 000 ahead.
  const ventes = [vente("payee", 1_000), vente("entamee", 400), vente("portee", 0), vente("sejour", 50_000)];
  const donnees = listesEssai({
    commandes: ventes.flatMap(({ commandes }) => commandes),
    lignes: ventes.flatMap(({ lignes }) => lignes),
    paiements: ventes.flatMap(({ paiements }) => paiements),
    fusions: [{ commandeId: "portee", dansCommandeId: "sejour" }],
    sejourEtapes: [{ sejourId: "s", commandeId: "sejour" }],
  });
  const enAttente = paniersEnAttente(donnees).map(({ _id }) => _id);
  expect(enAttente).toEqual(["payee", "entamee", "portee"]);
  // `portee` waits without a payment of its own, so it isn't reported as lacking a ticket.
  expect(enAttente.filter((id) => attendTicket(donnees, id))).toEqual(["payee"]);
});
