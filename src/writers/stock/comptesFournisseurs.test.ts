/*
 * Checks supplier payments against what is really stored: the payment, the cash movement and the
 * journal. The cases cover a cash payment linked to its drawer movement, a retry after a lost
 * answer, and cash without an open till. Each payment passes the key "1", from which the ids of
 * its documents are made.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { ReglementFournisseur } from "@/core/data/documents/stock";
import { journal, lire, panneEcriture } from "../baseEssai";
import { reglerFournisseur } from "./comptesFournisseurs";

appareilNeuf();

const AWA = "utilisateur:awa";
const BOB = "utilisateur:bob";
const caisse = { sessionId: "session:1", valideParId: BOB };
const dix = { fournisseur: "Dépôt Nord", montant: 10_000 };

test("a supplier paid in cash and the money that left the drawer know each other and who allowed it", async () => {
  await reglerFournisseur({ ...dix, mode: "especes" }, AWA, caisse, "1");
  const [sortie] = await lire<MouvementCaisse>("mouvement_caisse");
  expect(sortie).toMatchObject({
    sens: "sortie",
    nature: "achat",
    montant: 10_000,
    motif: "Règlement Dépôt Nord",
    sessionId: "session:1",
    parId: AWA,
    valideParId: BOB,
  });
  expect(await lire<ReglementFournisseur>("reglement_fournisseur")).toMatchObject([
    { ...dix, mode: "especes", mouvementCaisseId: sortie?._id },
  ]);
  // The journal holds the drawer's line before the payment's, in the order in which the writer
  // passes them.
  expect((await journal()).map((ligne) => ligne.split(" | ")[0])).toEqual([
    "caisse.sortie",
    "achat.reglement",
  ]);
});

test("a payment whose answer was lost is not made again, however the second try is filled in", async () => {
  // The payment is stored although the call fails, which is how a lost answer looks to the caller.
  panneEcriture("Réponse perdue", "reglement_fournisseur", true);
  await expect(reglerFournisseur({ ...dix, mode: "banque" }, AWA, caisse, "1")).rejects.toThrow("perdue");
  // Same key, but another amount and mode: the stored 10,000 by bank must come back, not the 8,000
  // in cash just asked for.
  const relu = await reglerFournisseur({ ...dix, montant: 8_000, mode: "especes" }, AWA, caisse, "1");
  expect(relu).toMatchObject({ montant: 10_000, mode: "banque" });
  // The second try asked for cash, so a movement here would mean that it went past the search for
  // an earlier payment.
  expect(await lire("mouvement_caisse")).toEqual([]);
  expect(await lire("reglement_fournisseur")).toHaveLength(1);
});

test("cash never pays without an open till to leave", async () => {
  await expect(reglerFournisseur({ ...dix, mode: "especes" }, AWA, undefined, "1")).rejects.toThrow(/caisse/);
  expect(await lire("reglement_fournisseur")).toEqual([]);
});
