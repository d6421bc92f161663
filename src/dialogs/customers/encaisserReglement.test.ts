import "@/core/data/navigateurEssai";
import { beforeEach, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Reglement } from "@/core/data/documents/ventes";
import { charger, donneesLocales } from "@/core/data/magasin";
import { notificationsEnCours } from "@/core/device/notifications";
import type { DemandeMomo } from "@/dialogs/payment/demandeMomo";
import { type CompteClient, comptesClients, releveClient } from "@/domain/customers/comptesClients";
import { libelleEcritureClient } from "@/domain/customers/libelleEcritureClient";
import { journal, lire } from "@/writers/baseEssai";
import { creerClient } from "@/writers/sales/clients";
import { enregistrerPaiement } from "@/writers/sales/paiements";
import {
  annoncerReglement,
  ecrireReglement,
  refusReglement,
  type SaisieReglement,
} from "./encaisserReglement";
import { soldeApresReglement } from "./imprimerRecuReglement";

const AWA = { _id: "utilisateur:awa", type: "utilisateur", nom: "Awa", role: "caissier" } as Utilisateur;
const SESSION = { _id: "session:1", type: "session", caissierId: AWA._id } as Session;
const NGO = "client:ngo";

appareilNeuf();
beforeEach(async () => {
  await creerClient({ nom: "Mme Ngo", telephone: "", note: "", plafond: 0 }, AWA._id, NGO);
  await charger();
});

const compte = () => comptesClients(donneesLocales.getState()).get(NGO) as CompteClient;

async function devoir(montant: number) {
  const ardoise = { commandeId: "commande:1", mode: "ardoise", clientId: NGO } as const;
  await enregistrerPaiement({ ...ardoise, montant, caissierId: AWA._id, sessionId: SESSION._id });
  await charger();
}

const saisie = (choix: Partial<SaisieReglement>): SaisieReglement => ({
  compte: compte(),
  caissier: AWA,
  session: SESSION,
  nature: "ardoise",
  mode: "especes",
  montant: 5_001,
  reference: "",
  ...choix,
});

const dernierAvis = () => notificationsEnCours.getState().liste.at(-1);

test("what is refused before any money is recorded", async () => {
  await devoir(5_001);
  const suivie = { ...SESSION, momoDepart: { orange: 0 } };
  const cas: [Partial<SaisieReglement>, string | undefined][] = [
    [{}, undefined],
    [{ montant: 0 }, "Saisissez le montant réglé."],
    [{ montant: 5_002 }, "Le montant dépasse ce que doit le client (5 001 F)."],
    [
      { nature: "prepaiement" },
      "Mme Ngo doit déjà 5 001 F : réglez d’abord son ardoise, puis encaissez cet argent.",
    ],
    [{ mode: "carte", reference: " " }, "Saisissez le numéro d'autorisation du terminal de paiement."],
    [{ mode: "momo", reference: "TX", session: suivie }, expect.stringContaining("Choisissez l’opérateur")],
    [{ mode: "momo", reference: "TX", session: suivie, operateur: "orange" }, undefined],
  ];
  for (const [choix, refus] of cas)
    expect(refusReglement(saisie(choix)), JSON.stringify(choix)).toEqual(refus);
});

test("a tab settled in two goes, the first one written again after a failure that had stored it", async () => {
  await devoir(5_001);
  const premiere = saisie({ montant: 2_501 });
  const ecrire = baseOperations.put.bind(baseOperations) as (document: unknown) => Promise<unknown>;
  vi.spyOn(baseOperations, "put").mockImplementationOnce((async (document: unknown) => {
    await ecrire(document);
    throw new Error("disque plein");
  }) as never);
  const id = "reglement:0b9c1a52-8e4f-4a0b-9a55-0a1b2c3d4e5f";
  await expect(ecrireReglement(premiere, id)).rejects.toThrow("disque plein");
  const reglement = await ecrireReglement(premiere, id);
  expect(await lire("reglement")).toHaveLength(1);

  // The store doesn't show it yet: the receipt and the notice count it all the same.
  annoncerReglement(premiere, reglement);
  expect(dernierAvis()).toMatchObject({
    titre: "Règlement enregistré",
    detail: "Mme Ngo · 2 501 F · reste dû 2 500 F",
  });
  await charger();
  const reste = saisie({ montant: compte().du });
  annoncerReglement(reste, await ecrireReglement(reste, "reglement:2"));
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
  const charge = saisie({ nature: "prepaiement", mode: "momo", montant: 1, operateur: "mtn" });
  const reglement = await ecrireReglement(charge, "reglement:3", demande);
  expect(reglement).toMatchObject({ montant: 10_000, reference: "TX1", nature: "prepaiement" });
  expect(reglement.momo).toEqual({ demande: "d1", operateur: "orange", telephone: "237699000001" });
  expect((reglement as Reglement).operateur).toBeUndefined();
  expect((await journal()).at(-1)).toBe("client.prepaiement | 10 000 F (momo) · Mme Ngo");
  annoncerReglement(charge, reglement);
  expect(dernierAvis()).toMatchObject({
    titre: "Carte chargée",
    detail: "Mme Ngo · +10 000 F · solde 10 000 F",
  });

  const credit = { mode: "ardoise", clientId: NGO, prepaye: true, libelle: "Crédit client" } as const;
  const caisse = { caissierId: AWA._id, sessionId: SESSION._id };
  await enregistrerPaiement({ ...credit, ...caisse, commandeId: "commande:inconnue", montant: 3_000 });
  await charger();
  const donnees = donneesLocales.getState();
  expect(releveClient(donnees, NGO).map((ecriture) => libelleEcritureClient(donnees, ecriture))).toEqual([
    "Carte chargée · Mobile Money",
    "Payé avec son crédit",
  ]);
});
