/*
 * Puts `sortAddition` through what can happen to a bill while an unsent list waits for it. One set
 * of records serves all the cases: six bills opened on table:1, some of them then moved, settled,
 * joined or refused. Each row gives the bill that the list was taken for, the one on screen, and
 * the outcome expected.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { sortAddition } from "./feuilleCommande";

const commandes = ["mienne", "voisine", "partie", "reglee", "jointe", "refusee"];
/**
 * `slice(0, -1)` leaves `refusee` without a line: it is closed just as `reglee` is, and the
 * missing line alone makes it `sansObjet` instead of `aChoisir`.
 */
const donnees = listesEssai({
  commandes: commandes.map((_id) => ({ _id, tableId: "table:1" })),
  lignes: commandes.slice(0, -1).map((commandeId) => ({ commandeId, prix: 1_000, qte: 1 })),
  paiements: [{ commandeId: "reglee", montant: 1_000 }],
  transferts: [{ commandeId: "partie", versTableId: "table:2" }],
  fusions: [{ commandeId: "jointe", dansCommandeId: "voisine" }],
  clotures: [{ commandeId: "reglee" }, { commandeId: "refusee" }],
});

test.each([
  ["the bill that shows", "mienne", "mienne", "affichee"],
  ["a free table", undefined, undefined, "affichee"],
  ["a table where somebody else opened a bill meanwhile", undefined, "voisine", "aChoisir"],
  ["one bill while a neighbour's shows", "mienne", "voisine", "aChoisir"],
  ["a bill that another device moved", "partie", "voisine", "deplacee"],
  ["a bill that was settled", "reglee", "voisine", "aChoisir"],
  ["a bill that was settled, on a table free again", "reglee", undefined, "aChoisir"],
  ["a bill that joined another one", "jointe", "voisine", "aChoisir"],
  ["a bill that went with a refused order", "refusee", "voisine", "sansObjet"],
] as const)("a list taken for %s never falls on other guests", (_, pour, affichee, attendu) => {
  expect(sortAddition(donnees, "table:1", pour, affichee)).toBe(attendu);
});
