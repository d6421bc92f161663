/*
 * Checks which orders a device must keep when it forgets what is older than a given day. The cases
 * start from a joined bill that is paid, closed and ticketed, or from a lone order, and change
 * what makes it unsettled or touched since; the answer names every order of the bill.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { commandesAGarder } from "./commandesAGarder";

/**
 * Instants are compared as text, so these bare days sort correctly against each other.
 */
const [AVANT, DEPUIS, APRES] = ["2027-03-01", "2027-03-10", "2027-03-11"];
const [a, b] = ["commande:a", "commande:b"];
const paye = (commandeId: string, montant: number, creeLe = AVANT) => ({ commandeId, montant, creeLe });

/** Two orders of 5,000 each, joined and settled before the day from which all is kept. */
const REUNIES = {
  commandes: [a, b].map((_id) => ({ _id, creeLe: AVANT })),
  lignes: [a, b].map((commandeId) => ({ commandeId, prix: 5_000, qte: 1, creeLe: AVANT })),
  fusions: [{ commandeId: b, dansCommandeId: a, creeLe: AVANT }],
  clotures: [a, b].map((commandeId) => ({ commandeId, dansCommandeId: a, creeLe: AVANT })),
  paiements: [paye(a, 10_000)],
  tickets: [{ commandeId: a, commandes: [a, b], net: 10_000, creeLe: AVANT }],
};

// The bill is worth 2 × 5,000 = 10,000. Paying 9,000 leaves 1,000 owed, and 11,000 is 1,000 too
// much: either way a and b both stay, since the bill is judged as a whole. In the insurer's case,
// 70% of 10,000 makes the 7,000 still held. In the last case the order itself is unknown, and an
// order without a known date counts as old.
test.each([
  ["a settled one", REUNIES, []],
  ["one that was paid too little", { ...REUNIES, paiements: [paye(a, 9_000)] }, [a, b]],
  ["one that was paid too much", { ...REUNIES, paiements: [paye(a, 10_000), paye(b, 1_000)] }, [a, b]],
  ["one that was paid and has no ticket yet", { ...REUNIES, tickets: [] }, [a, b]],
  [
    "one that holds only what an insurer bore of articles cancelled since",
    {
      commandes: [{ _id: a, creeLe: AVANT }],
      paiements: [{ ...paye(a, 7_000), tiersPayant: { assure: "", taux: 70, base: 10_000 } }],
    },
    [a],
  ],
  [
    "one of which something came back since",
    { ...REUNIES, retours: [{ commandeId: b, montant: 0, lignes: [], creeLe: APRES }] },
    [a, b],
  ],
  [
    "one that was empty, and to which a waiter has sent articles since",
    { commandes: [{ _id: a, creeLe: AVANT }], envoisCaisse: [{ commandeId: a, creeLe: APRES }] },
    [a],
  ],
  [
    "one that was emptied, and still holds the points that a client gave on it",
    {
      commandes: [{ _id: a, creeLe: AVANT }],
      remises: [
        { commandeId: a, montant: 700, fidelite: { clientId: "client:awa", points: 10 }, creeLe: AVANT },
      ],
    },
    [a],
  ],
  ["one that a new device has only the last payment of", { paiements: [paye(a, 5_000, APRES)] }, [a]],
])("a device that forgets old bills keeps all orders of %s, unless it is settled", (_, listes, gardees) => {
  expect(commandesAGarder(listesEssai(listes), DEPUIS)).toEqual(gardees);
});

test("a bill of which something came back stays until the Z report that tells it", () => {
  const donnees = listesEssai({
    ...REUNIES,
    retours: [{ commandeId: b, montant: 0, lignes: [], creeLe: AVANT }],
  });
  // Without z, returns count from DEPUIS on, and this one is older. With z at AVANT it counts, the
  // bound being included; it names only b, but brings back a too.
  expect([undefined, AVANT].map((z) => commandesAGarder(donnees, DEPUIS, z))).toEqual([[], [a, b]]);
});
