/*
 * Checks how customer orders and layaways are numbered, how far they are, what is left to pay and
 * how dates and reminders read. Both kinds share one list of records, and a due date, echeance, is
 * what sets a layaway apart.
 */
import { expect, it } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import {
  commandesClientsSuivies,
  libelleJourRelatif,
  messageRelanceMiseDeCote,
  numeroCommandeClient,
  numeroMiseDeCote,
  ratioPaye,
  statutCommandeClient,
} from "./commandesClients";

it("numbers orders by day and layaways for ever", () => {
  const debut = "2025-03-10T05:00:00.000Z";
  const hier = "2025-03-09T12:00:00.000Z";
  const commande = (numero: string, creeLe = debut) => ({ numero, creeLe });
  const miseDeCote = (numero: string, creeLe = debut) => ({ numero, creeLe, echeance: "2025-04-01" });
  // Yesterday's C-041 doesn't count for today, which starts at C-001, whereas MC-007 still counts
  // for the next layaway.
  const feuilles = [commande("C-041", hier), miseDeCote("MC-007", hier)];
  expect(numeroCommandeClient(feuilles, debut)).toBe("C-001");
  // The layaway of today counts as one record, but its 12 isn't read as an order number: the next
  // is C-002, not C-013.
  expect(numeroCommandeClient([...feuilles, miseDeCote("MC-012")], debut)).toBe("C-002");
  expect(numeroCommandeClient([commande("C-004")], debut)).toBe("C-005");
  expect(numeroMiseDeCote([...feuilles, commande("C-099")])).toBe("MC-008");
});

it("follows an order by its steps, its payment and its closing", () => {
  type Etape = "prete" | "depart" | "remis" | "annule";
  // Closing means paid: it ends a layaway, but an order still has to be handed over. A
  // cancellation wins even over a closed order.
  const cas: [{ echeance?: Jour }, Etape[], boolean, string][] = [
    [{}, [], false, "apreparer"],
    // Paid ahead: it is still to be made, and to be handed over.
    [{}, [], true, "apreparer"],
    [{}, ["prete"], true, "prete"],
    [{}, ["prete", "remis"], true, "remise"],
    [{ echeance: "2025-04-01" }, [], true, "remise"],
    [{}, ["prete", "depart"], true, "livraison"],
    [{}, ["depart", "remis"], false, "remise"],
    [{}, ["prete", "annule"], true, "annulee"],
  ];
  for (const [fiche, etapes, cloturee, attendu] of cas) {
    const suivis = etapes.map((statut) => ({ statut }));
    expect(statutCommandeClient(fiche, suivis, cloturee)).toBe(attendu);
  }

  // 2 × 2,000 makes 4,000, of which 1,000 is paid and 3,000 left. The step points to the customer
  // order "f", not to the order "c" that holds the lines.
  const donnees = listesEssai({
    commandes: [{ _id: "c", tableId: "comptoir" }],
    lignes: [{ commandeId: "c", prix: 2000, qte: 2 }],
    paiements: [{ commandeId: "c", montant: 1000, mode: "especes" }],
    commandesClients: [{ _id: "f", commandeId: "c", mode: "retrait" }],
    suivisEmporter: [{ emporterId: "f", statut: "prete" }],
  });
  expect(commandesClientsSuivies(donnees)).toMatchObject([{ statut: "prete", net: 4000, reste: 3000 }]);
  // Emptied at the till, then closed: nobody waits for it.
  const { clotures } = listesEssai({ clotures: [{ commandeId: "c" }] });
  // The step "prete" is still there: an order closed without lines counts as cancelled all the
  // same.
  const videe = { ...donnees, clotures, lignes: [] };
  expect(commandesClientsSuivies(videe)).toMatchObject([{ statut: "annulee" }]);
  // The share paid is capped at 1, and a total of zero counts as fully paid rather than dividing
  // by zero.
  expect([ratioPaye(5000, 4000), ratioPaye(1000, 4000), ratioPaye(0, 0)]).toEqual([1, 0.25, 1]);
});

it("writes days and reminders as people say them", () => {
  // Douala is an hour ahead of UTC, so now is 23:30 on 10 March. 23:00 UTC is already midnight of
  // the 11th there, hence "demain" although the UTC day is the same.
  const jour = (instant: string) => libelleJourRelatif(instant, "2025-03-10T22:30:00.000Z", "Africa/Douala");
  expect(jour("2025-03-10T13:05:00.000Z")).toBe("aujourd’hui 14:05");
  expect(jour("2025-03-10T23:00:00.000Z")).toBe("demain");
  expect(jour("2025-03-14T09:00:00.000Z")).toBe("ven. 14 mars 10:00");

  const message = (aujourdhui: Jour) =>
    messageRelanceMiseDeCote(
      { c: { numero: "MC-001", client: { nom: "Awa" }, echeance: "2025-03-10" }, paye: 5000, reste: 7000 },
      aujourdhui,
      { nom: "Chic", monnaie: resoudreDevise("XAF") },
    );
  expect(message("2025-03-10")).toContain("Déjà versé : 5 000 F. Reste à verser : 7 000 F.");
  expect(message("2025-03-10")).toContain("À régler au plus tard le 10 mars.");
  // The due day itself is still in time; the wording changes from the day after.
  expect(message("2025-03-11")).toContain("L’échéance du 10 mars est passée");
});
