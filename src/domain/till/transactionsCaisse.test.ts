/*
 * Checks which bills still count as open and what the list of a till's transactions shows. Both
 * tests go through the real selectors on small sets of records, where each order or payment stands
 * for one case to keep or drop. The second also needs bilanSession, which supplies the session and
 * its cash movements.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { bilanSession } from "./bilanSession";
import { additionsOuvertes, MAX_TRANSACTIONS, transactionsCaisse } from "./transactionsCaisse";

test("open bills are those of tables and take-away orders that still hold money to collect", () => {
  // Position gives the id: commande:0 and commande:3 share table:1, while commande:4 to commande:6
  // share table:2. The counter order, commande:2, has 3 000 unpaid but is neither a known table
  // nor a take-away order, so it stays out.
  const commandes = ["table:1", "emporter:1", "comptoir", "table:1", "table:2", "table:2", "table:2"].map(
    (tableId, n) => ({ _id: `commande:${n}`, tableId, serveurId: "utilisateur:eric" as const }),
  );
  const donnees = listesEssai({
    commandes,
    tables: [
      { _id: "table:1", nom: "T1" },
      { _id: "table:2", nom: "T2" },
    ],
    emporters: [{ _id: "emporter:1", mode: "emporter", numero: "007", client: { nom: "Paul" } }],
    utilisateurs: [{ _id: "utilisateur:eric" as const, nom: "Éric" }],
    // The sixth order holds nothing.
    lignes: commandes
      .filter(({ _id }) => _id !== "commande:5")
      .map(({ _id: commandeId }) => ({ commandeId, prix: 1_500, qte: 2 })),
    paiements: [
      { commandeId: "commande:1", montant: 1_000, mode: "especes" },
      { commandeId: "commande:3", montant: 3_000, mode: "especes" },
      { commandeId: "commande:4", montant: 3_000, mode: "especes" },
    ],
    clotures: [{ commandeId: "commande:4" }],
    fusions: [{ commandeId: "commande:6", dansCommandeId: "commande:0" }],
  });
  // T1 owes its own 3 000 plus the 3 000 of commande:6 merged into it. The take-away order owes 3
  // 000 - 1 000, and orders fully paid or without lines are dropped.
  expect(additionsOuvertes(donnees).map(({ nom, serveur, reste }) => [nom, serveur, reste])).toEqual([
    ["T1 · n° 1", "Éric", 6_000],
    ["À emporter 007 · Paul", "Éric", 2_000],
  ]);
});

test("the list of transactions shows the latest of a long day, newest first", () => {
  // Minutes past 59 roll over, so jour(90) is 09:30, later than each payment.
  const jour = (minute: number) => new Date(Date.UTC(2026, 0, 2, 8, minute)).toISOString();
  const session = {
    _id: "session:1",
    type: "session" as const,
    caissierId: "utilisateur:a" as const,
    fondInitial: 0,
    creeLe: jour(0),
  };
  const donnees = listesEssai({
    paiements: Array.from({ length: 60 }, (_, n) => ({
      type: "paiement" as const,
      sessionId: "session:1",
      commandeId: "commande:1",
      creeLe: jour(n),
      mode: "ardoise" as const,
      montant: n,
      clientId: "client:ngo",
    })),
    retours: [
      {
        type: "retour",
        sessionId: "session:1",
        creeLe: jour(90),
        mode: "momo",
        montant: 500,
        numero: "AV-P1-000001",
        ticketNumero: "P1-000009",
        motif: "Échange",
      },
    ],
  });
  const liste = transactionsCaisse(donnees, bilanSession(donnees, session), () => "Mme Ngo");
  // Of 61 entries the cap keeps the refund and the payments of minutes 59 down to 11. Sorting
  // comes before the cut, otherwise the refund, gathered after the payments, would be lost.
  expect(liste).toHaveLength(MAX_TRANSACTIONS);
  expect(liste[0]).toMatchObject({
    libelle: "Retour · P1-000009",
    mode: "momo",
    sens: "sortie",
    reference: "AV-P1-000001 · Échange",
  });
  // A payment in ardoise mode shows the client's name as its reference.
  expect(liste[1]).toMatchObject({ montant: 59, reference: "Mme Ngo" });
});
