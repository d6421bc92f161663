/*
 * Checks the list that affairesDuJour gives an owner on the morning of 12 March, from a small set
 * of tickets, tills, orders and cash movements. The bare import stands first so that its side
 * effects run before the other modules load.
 */
import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { affairesDuJour } from "./aFaire";

/**
 * Each till opens with 20 000. "nuit" is counted at 12 000, hence the missing 8 000; "oubliee" has
 * no closing, so it is still open.
 */
const caisse = { caissierId: "utilisateur:awa", fondInitial: 20_000 } as const;

it("tells in the morning what was missing from the tills at night, which were never counted, and who never paid", () => {
  const affaires = affairesDuJour(
    listesEssai({
      tickets: [
        { creeLe: "2027-03-08T12:00:00.000Z", commandes: [] },
        { creeLe: "2027-03-10T21:00:00.000Z", commandes: [] },
        { creeLe: "2027-03-12T08:00:00.000Z", commandes: [] },
      ],
      sessions: [
        { ...caisse, _id: "nuit", creeLe: "2027-03-10T17:00:00.000Z" },
        { ...caisse, _id: "oubliee", creeLe: "2027-03-10T18:00:00.000Z" },
      ],
      tables: [{ _id: "t1", nom: "Terrasse 1" }],
      commandes: [
        { _id: "partie", tableId: "t1", creeLe: "2027-03-10T20:00:00.000Z" },
        { _id: "servie", tableId: "t1", creeLe: "2027-03-12T08:00:00.000Z" },
      ],
      lignes: ["partie", "servie"].map((commandeId) => ({ commandeId, prix: 2_500, qte: 2 })),
      // After midnight, before the house closes.
      fermetures: [{ sessionId: "nuit", especesComptees: 12_000, creeLe: "2027-03-11T01:00:00.000Z" }],
      mouvementsCaisse: [
        { sens: "sortie", montant: 15_000, creeLe: "2027-03-10T19:00:00.000Z", sessionId: "" },
        { sens: "sortie", montant: 15_000, creeLe: "2027-03-12T08:00:00.000Z", sessionId: "" },
        { sens: "sortie", montant: 15_000, creeLe: "2027-03-08T12:00:00.000Z", sessionId: "" },
      ],
    }),
    "2027-03-12",
    { ...reglagesEtablissement(), modules: ["restauration"] },
    "proprietaire",
  );
  // Order matters, and nothing else may appear. The 8 March withdrawal is absent because 10 March
  // is the last earlier day that sold. Only "partie" is from another day: 2 × 2 500 makes the 5
  // 000 unpaid.
  expect(affaires.map(({ texte, vers }) => [texte, vers])).toEqual([
    ["Il manque 8\u00a0000\u00a0F en caisse · mer. 10 mars", "/rapports?onglet=vigilance&jour=2027-03-10"],
    ["1 opération à contrôler · aujourd’hui", "/rapports?onglet=vigilance&jour=2027-03-12"],
    ["1 caisse d’un autre jour à fermer", "/rapports?onglet=caisses"],
    ["1 vente d’un autre jour jamais payée · 5\u00a0000\u00a0F", "/salle"],
  ]);
});
