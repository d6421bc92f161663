/*
 * Checks which settled bills come back among those to be paid, and whether a device without
 * network explains it. Each test builds lists, adds documents one by one with `avec`, and reads
 * the bills through `dues`. The code under test remembers the lists it last read and the bills it
 * found, so the order of the `dues` calls matters: each one starts from what the reading before it
 * left. A call taken out or moved changes which path the next one exercises.
 */
import { expect, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { additionsEnCours, completeeHorsReseau, preparerAdditions } from "./additionsEnCours";
import { idTropPercu } from "./retours";
import { totauxCommande } from "./totauxCommande";

/**
 * Open bills come first, then the settled ones that owe money again, so a test that expects
 * several ids in a fixed order also checks that order.
 */
const dues = (donnees: Collections) => additionsEnCours(donnees).map(({ _id }) => _id);

/** The lists as the store gives them after one more document. */
const avec = <C extends keyof Collections>(donnees: Collections, liste: C, champs: object): Collections => ({
  ...donnees,
  [liste]: [...donnees[liste], documentEssai(champs)],
});

// Payments follow the order of `commandes`: 4,500 settles c-t1, whose 5,000 has a discount of 500,
// and 5,000 settles each of the others.
test("a settled bill owes money again when a device comes back with articles for it, until they are paid or cancelled", () => {
  const commandes = ["t1", "t2", "comptoir"].map((tableId) => ({ _id: `c-${tableId}`, tableId }));
  let donnees: Collections = listesEssai({
    commandes,
    lignes: commandes.map(({ _id: commandeId }) => ({ commandeId, prix: 5_000, qte: 1 })),
    remises: [{ commandeId: "c-t1", montant: 500 }],
    paiements: [4_500, 5_000, 5_000].map((montant, i) => ({ commandeId: commandes[i]?._id, montant })),
    clotures: commandes.map(({ _id: commandeId }) => ({ commandeId })),
  });
  // This first reading finds nothing due and leaves the lists against which the later additions
  // are compared.
  expect(dues(donnees)).toEqual([]);

  // Each bill gets 2 × 1,200 = 2,400 that no payment covers.
  for (const { _id: commandeId } of commandes)
    donnees = avec(donnees, "lignes", { _id: `tard-${commandeId}`, commandeId, prix: 1_200, qte: 2 });
  expect(dues(donnees)).toEqual(["c-t1", "c-t2", "c-comptoir"]);
  // A cancellation carries the order's id as well as the line's, which is how the bill it concerns
  // is found and read again.
  for (const id of ["c-t1", "c-comptoir"])
    donnees = avec(donnees, "annulations", { ligneId: `tard-${id}`, commandeId: id });
  expect(dues(donnees)).toEqual(["c-t2"]);
  // Exactly the 2,400 of the late line: a bill with 0 left to pay drops out.
  donnees = avec(donnees, "paiements", { commandeId: "c-t2", montant: 2_400 });
  expect(dues(donnees)).toEqual([]);

  // A device that starts gets the closing before the order it closes.
  donnees = avec(donnees, "clotures", { commandeId: "c-t3" });
  // The line is unpaid and the closing is there, but without its order document there is no bill
  // to list.
  donnees = avec(donnees, "lignes", { commandeId: "c-t3", prix: 700, qte: 1 });
  expect(dues(donnees)).toEqual([]);
  // The order counts as touched by its own `_id`, so the line and closing that were already read
  // are looked at again with it.
  donnees = avec(donnees, "commandes", { _id: "c-t3", tableId: "t3" });
  expect(dues(donnees)).toEqual(["c-t3"]);
});

// Bill c-7 alone starts short, with 4,000 paid of 5,000. The preparation is stopped partway, a
// full reading overtakes it, and then it is resumed.
test("what comes to settled bills while the first screen is made ready owes money there", () => {
  const commandes = Array.from({ length: 600 }, (_, rang) => ({ _id: `c-${rang}`, tableId: "t" }));
  let donnees: Collections = listesEssai({
    commandes,
    lignes: commandes.map(({ _id: commandeId }) => ({ commandeId, prix: 5_000, qte: 1 })),
    paiements: commandes.map(({ _id }, rang) => ({ commandeId: _id, montant: rang === 7 ? 4_000 : 5_000 })),
    clotures: commandes.map(({ _id: commandeId }) => ({ commandeId })),
  });
  const preparation = preparerAdditions(donnees);
  for (let morceau = 0; morceau < 5; morceau++) preparation.next();
  donnees = avec(donnees, "lignes", { commandeId: "c-3", prix: 700, qte: 1 });
  expect(dues(donnees).sort()).toEqual(["c-3", "c-7"]);
  // Pieces must be left, or the overlap would not be tested. The resumed pass still works on the
  // lists from before c-3's line and ends by storing those lists and c-7 alone, so the next
  // reading has to find c-3 again along with c-5.
  expect([...preparation].length).toBeGreaterThan(0);
  donnees = avec(donnees, "lignes", { commandeId: "c-5", prix: 700, qte: 1 });
  expect(dues(donnees).sort()).toEqual(["c-3", "c-5", "c-7"]);
});

test("what was given back of a bill paid twice no longer pays for what comes to it later", () => {
  const commandeId = "c";
  let donnees: Collections = listesEssai({
    commandes: [{ _id: commandeId, tableId: "t" }],
    lignes: [{ commandeId, prix: 5_000, qte: 1 }],
    paiements: [5_000, 5_000].map((montant) => ({ commandeId, montant })),
    clotures: [{ commandeId }],
  });
  // The return names the id for overpaid money instead of a line of the bill, so no article is
  // taken back.
  const lignes = [{ ligneId: idTropPercu(commandeId), nom: "", qte: 1, prix: 5_000 }];
  donnees = avec(donnees, "retours", { commandeId, montant: 5_000, lignes });
  expect(dues(donnees)).toEqual([]);
  // Articles now come to 6,200, and 10,000 − 5,000 = 5,000 was kept, which leaves 1,200. Counting
  // both payments in full would hide the debt.
  donnees = avec(donnees, "lignes", { commandeId, prix: 1_200, qte: 1 });
  expect([dues(donnees), totauxCommande(donnees, commandeId).reste]).toEqual([[commandeId], 1_200]);
});

// Taken by itself, "payee" has 3,000 of articles and 3,000 paid, so it raises no suspicion. It is
// "jointe", read from the merges with 3,000 and no payment, that leads to the main order.
test("a bill merged into one that was settled without it is found when the application opens", () => {
  const donnees = listesEssai({
    commandes: [
      { _id: "payee", tableId: "t1" },
      { _id: "jointe", tableId: "t2" },
    ],
    lignes: ["payee", "jointe"].map((commandeId) => ({ commandeId, prix: 3_000, qte: 1 })),
    paiements: [{ commandeId: "payee", montant: 3_000 }],
    clotures: [{ commandeId: "payee", dansCommandeId: "payee" }],
    fusions: [{ commandeId: "jointe", dansCommandeId: "payee" }],
  });
  expect(dues(donnees)).toEqual(["payee"]);
});

// The till closes at 21:00 and the 1,200 line varies. A line counts as added in touch when it is
// under a minute from the closing, or later on the closing's own device. The debt is then
// explained, since 1,200 is not above 1,200; otherwise 1,200 is above 0 and the answer is true.
test.each([
  ["by another device ten minutes later, which knew nothing of it", "21:10", "téléphone", true],
  ["by the till itself, for guests who stay", "21:10", "caisse", false],
  ["by a waiter at that very moment", "21:00", "téléphone", false],
  ["by a waiter whose order came long after it was taken", "20:30", "téléphone", true],
])("a settled bill is added to %s", (_, heure, appareil, horsReseau) => {
  const commandeId = "c";
  const a = (instant: string) => `2025-03-10T${instant}:00.000Z`;
  const donnees = listesEssai({
    commandes: [{ _id: commandeId, tableId: "t" }],
    lignes: [
      { commandeId, prix: 5_000, qte: 1, appareil: "téléphone", creeLe: a("20:00") },
      { commandeId, prix: 1_200, qte: 1, appareil, creeLe: a(heure) },
    ],
    paiements: [{ commandeId, montant: 5_000 }],
    clotures: [{ commandeId, appareil: "caisse", creeLe: a("21:00") }],
  });
  // The bill is due in every row; only the reason differs.
  expect([dues(donnees), completeeHorsReseau(donnees, commandeId)]).toEqual([[commandeId], horsReseau]);
});
