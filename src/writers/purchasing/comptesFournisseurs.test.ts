/*
 * Checks that money owed and paid to suppliers is counted once, through second tries and through
 * devices that work apart. The first tests follow a payment: its link with the drawer, a lost
 * answer, cash without a till. The last two bill deliveries on two devices, replicate, and look at
 * what is still owed: first two invoices for the same delivery, then one paper entered under two
 * different deliveries.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf, ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { tirerCle } from "@/core/data/clesSaisies";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { FactureFournisseur, ReglementFournisseur } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { listesEssai } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { journal, lire, panneEcriture } from "../baseEssai";
import { enregistrerFactureFournisseur, rattacherReception, reglerFournisseur } from "./comptesFournisseurs";

appareilNeuf();

const AWA = "utilisateur:awa" as const;
const BOB = "utilisateur:bob" as const;
/**
 * The person who pays isn't part of the till passed: the writer adds it from its own argument.
 */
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
  // The settlement carries the id of the movement, which ties the debt paid to the money that
  // left.
  expect(await lire<ReglementFournisseur>("reglement_fournisseur")).toMatchObject([
    { ...dix, mode: "especes", mouvementCaisseId: sortie?._id },
  ]);
  expect((await journal()).map((ligne) => ligne.split(" | ")[0])).toEqual([
    "caisse.sortie",
    "achat.reglement",
  ]);
});

test("a payment whose answer was lost is not made again, and another one isn't taken for it", async () => {
  const cle = tirerCle();
  const regler = (montant: number, mode: "banque" | "especes") =>
    reglerFournisseur({ ...dix, montant, mode }, AWA, caisse, cle);
  // The failure stands for a write that went through and whose answer didn't come back, so the
  // caller sees an error although the payment is recorded.
  panneEcriture("Réponse perdue", "reglement_fournisseur", true);
  await expect(regler(10_000, "banque")).rejects.toThrow("perdue");
  expect(await regler(10_000, "banque")).toMatchObject({ montant: 10_000, mode: "banque" });
  // The key is the same but the sum and the mode aren't, so the payment is refused, with the
  // recorded 10,000 in the message.
  await expect(regler(8_000, "especes")).rejects.toThrow(/^Déjà enregistré : .*10.000/);
  // No cash movement: the refusal came before anything could leave the drawer.
  expect(await lire("mouvement_caisse")).toEqual([]);
  expect(await lire("reglement_fournisseur")).toHaveLength(1);
});

test("cash never pays without an open till to leave", async () => {
  await expect(reglerFournisseur({ ...dix, mode: "especes" }, AWA, undefined, "1")).rejects.toThrow(/caisse/);
  expect(await lire("reglement_fournisseur")).toEqual([]);
});

test("a delivery that two devices bill out of touch is owed once", async () => {
  // The record's name is in capitals while the invoice's isn't; the invoice must still find
  // `f:nord`.
  donneesLocales.setState(listesEssai({ fournisseurs: [{ _id: "f:nord", nom: "DÉPÔT NORD" }] }));
  // Each device has a key of its own, so only the delivery can bring the two invoices together.
  const facturer = (montant: number, cle: string) =>
    enregistrerFactureFournisseur(
      { fournisseur: "Dépôt Nord", date: "2027-03-12", montant, receptionId: "mouvement:1" },
      AWA,
      cle,
    );
  for (const appareil of ["terrasse", "caisse"] as const) {
    ouvrirAppareil(appareil);
    await facturer(10_000, appareil);
  }
  await repliquerAppareils();
  expect(await lire<FactureFournisseur>("facture_fournisseur")).toMatchObject([
    { montant: 10_000, fournisseurId: "f:nord" },
  ]);
  // A new key doesn't help: the delivery already has an invoice, and 9,000 isn't its amount.
  await expect(facturer(9_000, "autre")).rejects.toThrow(/a déjà sa facture : 10.000.F/);
  await viderAppareils();
});

test("one paper for two deliveries, entered on two devices out of touch under each of them, is owed once", async () => {
  // Bills the first delivery, then attaches the other one to that invoice; the order matters,
  // since the attachment needs the invoice returned.
  const saisir = async (receptionId: string, autre: string, montant: number) => {
    const facture = { fournisseur: "Dépôt Nord", date: "2027-03-12", montant, receptionId } as const;
    await rattacherReception(autre, await enregistrerFactureFournisseur(facture, AWA, ""), AWA);
  };
  ouvrirAppareil("terrasse");
  // The two devices start from opposite deliveries, so their invoices have different ids and both
  // survive replication.
  await saisir("mouvement:1", "mouvement:2", 10_000);
  ouvrirAppareil("caisse");
  await saisir("mouvement:2", "mouvement:1", 12_000);
  await repliquerAppareils();
  await charger();
  const [compte] = comptesFournisseurs(donneesLocales.getState(), "2027-03-13");
  // Only one invoice of 10,000 is owed; the 12,000 is listed under it as a double, not added to
  // make 22,000.
  expect(compte).toMatchObject({ du: 10_000, factures: [{ doubles: [{ montant: 12_000 }] }] });
  await viderAppareils();
});
