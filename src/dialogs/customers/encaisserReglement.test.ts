/*
 * Tests the settlement functions through real writes to the test database: which amounts are
 * refused, what is stored, and what the notices and the statement say. The functions read balances
 * from the local store, which the tests refresh with charger. They call it where the next step
 * needs the new balance, and leave it out where the result has to be right without it.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import type { Reglement } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { notificationsEnCours } from "@/core/device/notifications";
import type { DemandeMomo } from "@/dialogs/payments/demandeMomo";
import type { ArgentRecu } from "@/dialogs/payments/FenetrePaiement";
import { champsMoyen } from "@/dialogs/payments/formulairePaiement";
import { type CompteClient, comptesClients, releveClient } from "@/domain/customers/comptesClients";
import { libelleEcritureClient } from "@/domain/customers/libelleEcritureClient";
import { journal, lire, panneEcriture } from "@/writers/baseEssai";
import { creerClient } from "@/writers/customers/clients";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import {
  annoncerReglement,
  ecrireReglement,
  type NatureReglement,
  refusMontantReglement,
} from "./encaisserReglement";
import { soldeApresReglement } from "./imprimerRecuReglement";

const AWA = documentEssai<Utilisateur>({
  _id: "utilisateur:awa",
  type: "utilisateur",
  nom: "Awa",
  role: "caissier",
});
const NGO = "client:ngo";

// Called while the module loads, before the hook below is registered. The first two tests each put
// 5 001 on the tab and count on exactly that debt, so nothing may carry over from one to the next.
appareilNeuf();
beforeEach(async () => {
  await creerClient({ nom: "Mme Ngo", telephone: "", note: "", plafond: 0 }, AWA._id, NGO);
  // Last, because compte reads the client from the store and not from the database.
  await charger();
});

/**
 * A function, so that each call gives the balance of that moment. The cast hides an undefined
 * account, which is what a call before charger would get.
 */
const compte = () => comptesClients(donneesLocales.getState()).get(NGO) as CompteClient;

/**
 * Creates a debt the way a sale does, with a payment in ardoise mode, then reloads so that
 * compte().du counts it.
 */
async function devoir(montant: number) {
  const ardoise = { commandeId: "commande:1", mode: "ardoise", clientId: NGO } as const;
  await enregistrerPaiement(
    { ...ardoise, montant, caissierId: AWA._id, sessionId: "session:1" },
    undefined,
    tirerId("paiement"),
  );
  await charger();
}

/**
 * Carries no reservation, so ecrireReglement skips its check of one.
 */
const pour = (nature: NatureReglement) => ({ compte: compte(), nature });
/**
 * champs is spread last: a test can replace the cash mode or add the details of a phone payment.
 */
const argent = (
  _id: IdDe<"reglement">,
  montant: number,
  champs: Partial<ArgentRecu<"reglement">> = {},
): ArgentRecu<"reglement"> => ({
  _id,
  montant,
  mode: "especes",
  caissierId: AWA._id,
  sessionId: "session:1",
  ...champs,
});

const dernierAvis = () => notificationsEnCours.getState().liste.at(-1);

test("nobody pays more than their tab, nor a card before it", async () => {
  await devoir(5_001);
  // The limit is tested on both sides: 5 001 settles the tab exactly, 5 002 is one too many. In
  // the last row the same 5 001 is refused because of the debt, not because of the amount.
  const cas: [NatureReglement, number, string | undefined][] = [
    ["ardoise", 5_001, undefined],
    ["ardoise", 0, "Saisissez le montant réglé."],
    ["ardoise", 5_002, "Le montant dépasse ce que doit le client (5 001 F)."],
    [
      "prepaiement",
      5_001,
      "Mme Ngo doit déjà 5 001 F : réglez d’abord son ardoise, puis encaissez cet argent.",
    ],
  ];
  // The second argument of expect names the row, so a failure tells which case broke.
  for (const [nature, montant, refus] of cas)
    expect(refusMontantReglement({ ...pour(nature), montant }), `${nature} ${montant}`).toBe(refus);
});

test("a tab settled in two goes, the first one written again after a failure that had stored it", async () => {
  await devoir(5_001);
  const premiere = argent("reglement:0b9c1a52-8e4f-4a0b-9a55-0a1b2c3d4e5f", 2_501);
  const ardoise = pour("ardoise");
  // The failure comes once the settlement is stored. The retry carries the same id, so it must end
  // with one settlement in the database and not two.
  panneEcriture("disque plein", "reglement", true);
  await expect(ecrireReglement(ardoise, premiere)).rejects.toThrow("disque plein");
  const reglement = await ecrireReglement(ardoise, premiere);
  expect(await lire("reglement")).toHaveLength(1);

  // The store doesn't show it yet: the receipt and the notice count it all the same.
  annoncerReglement(ardoise, reglement);
  // 5 001 less 2 501 leaves 2 500, although charger has not run since the write.
  expect(dernierAvis()).toMatchObject({
    titre: "Règlement enregistré",
    detail: "Mme Ngo · 2 501 F · reste dû 2 500 F",
  });
  await charger();
  // Now the store has to be up to date, since the rest to pay is read from it. Paying those 2 500
  // brings the balance to 0 and changes the end of the notice.
  const reste = argent("reglement:2", compte().du);
  annoncerReglement(pour("ardoise"), await ecrireReglement(pour("ardoise"), reste));
  expect(dernierAvis()?.detail).toBe("Mme Ngo · 2 500 F · ardoise soldée");
  await charger();
  // The receipt of the first one, printed again, tells what was left at that time.
  expect(soldeApresReglement(donneesLocales.getState(), reglement)).toBe(2_500);
});

test("a card loaded by phone keeps the request, and the statement tells each entry", async () => {
  const demande: DemandeMomo = {
    id: "d1",
    statut: "reussi",
    operateur: "orange",
    telephone: "237699000001",
    montant: 10_000,
    transaction: "TX1",
    motif: null,
  };
  const moyen = { id: "momo", mode: "momo", actif: true } as const;
  // The form says mtn and the request says orange, so the checks below show which one is kept:
  // that of the request, under momo, while the settlement's own operateur stays undefined.
  const recu = champsMoyen({ moyen, reference: "", operateur: "mtn" }, demande);
  const charge = pour("prepaiement");
  const reglement = await ecrireReglement(
    charge,
    argent("reglement:3", demande.montant, { ...recu, mode: "momo" }),
  );
  // The reference is the transaction of the request.
  expect(reglement).toMatchObject({ montant: 10_000, reference: "TX1", nature: "prepaiement" });
  expect(reglement.momo).toEqual({ demande: "d1", operateur: "orange", telephone: "237699000001" });
  expect((reglement as Reglement).operateur).toBeUndefined();
  expect((await journal()).at(-1)).toBe("client.prepaiement | 10 000 F (momo) · Mme Ngo");
  annoncerReglement(charge, reglement);
  // The client owed nothing, so 10 000 received makes a balance of -10 000, which the notice shows
  // without its sign. The store has not been reloaded here either.
  expect(dernierAvis()).toMatchObject({
    titre: "Carte chargée",
    detail: "Mme Ngo · +10 000 F · solde 10 000 F",
  });

  // The mode is that of a tab, but prepaye makes the statement call it a payment from the client's
  // credit.
  const credit = { mode: "ardoise", clientId: NGO, prepaye: true, libelle: "Crédit client" } as const;
  const caisse = { caissierId: AWA._id, sessionId: "session:1" };
  // The test creates no such order, so the label has to do without one.
  await enregistrerPaiement(
    { ...credit, ...caisse, commandeId: "commande:inconnue", montant: 3_000 },
    undefined,
    tirerId("paiement"),
  );
  await charger();
  const donnees = donneesLocales.getState();
  // The entries come in the order in which they happened: the card is loaded, then used.
  expect(releveClient(donnees, NGO).map((ecriture) => libelleEcritureClient(donnees, ecriture))).toEqual([
    "Carte chargée · Mobile Money",
    "Payé avec son crédit",
  ]);
});
