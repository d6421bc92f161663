/*
 * Plays the life of an event, from its quote to its ticket, on one or two simulated devices.
 * `ouvrirAppareil` chooses the device on which the calls that follow read and write, and
 * `repliquerAppareils` lets the devices exchange what they hold. The tests go through the same
 * writers in order: create, confirm, pay, change, end. Many steps are run twice in a row, as after
 * a failure, and must leave the same documents as one run. Amounts are then read from the lists,
 * loaded anew, or from the stored tickets and drawer movements.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test, vi } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { POSTE_ESSAI } from "@/core/device/pageEssai";
import { enregistrerPoste, oublierPoste } from "@/core/device/poste";
import {
  type ChampsEvenement,
  cautionEvenement,
  comptesEvenement,
  detailEvenement,
  evenementsSuivis,
} from "@/domain/bookings/evenements";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { idTropPercu } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { fenetreDesDonnees } from "@/replication/calculerFenetre";
import { dansFenetre } from "@/replication/dansFenetre";
import { lire, panneEcriture } from "../baseEssai";
import { cloturerCommande } from "../orders/commandes";
import { enregistrerPaiement } from "../orders/paiementsEssai";
import { enregistrerRetours } from "../till/caisse";
import { alignerVentes } from "./dossiers";
import {
  confirmerEvenement,
  creerEvenement,
  encaisserCaution,
  modifierEvenement,
  ouvrirNoteJourJ,
  rendreCaution,
  terminerEvenement,
} from "./evenements";

const AWA = "utilisateur:awa" as const;
const APPAREILS = ["caisse", "terrasse"] as const;
const ID = "evenement:1";

/**
 * The quote comes to 280 000: 300 000 for the room less a discount of 20 000. The deposit of 100
 * 000 is held apart and isn't part of what the event costs.
 */
const champs: ChampsEvenement = {
  titre: "Mariage",
  nature: "mariage",
  client: { nom: "Awa" },
  salleId: "ressource:salle",
  debut: "2099-06-20T14:00:00.000Z",
  fin: "2099-06-20T22:00:00.000Z",
  montage: 120,
  demontage: 60,
  lignes: [{ nom: "Salle", prix: 300_000, qte: 1 }],
  remise: 20_000,
  echeancier: [],
  caution: 100_000,
};

afterEach(viderAppareils);

/**
 * Loads the lists before reading them, as the device may have changed, or documents may have been
 * put in its base directly. Ask again after a write rather than keep an earlier result.
 */
async function magasin() {
  await charger();
  return donneesLocales.getState();
}
/**
 * Each test creates a single event, hence the first one; it has to exist already.
 */
const suivi = async () => evenementsSuivis(await magasin(), "2099-06-01")[0]!;
/**
 * A new id at each call: paying twice makes two payments, unlike the steps below, which can be
 * repeated.
 */
const payer = (commandeId: string, montant: number) =>
  enregistrerPaiement(
    { mode: "especes", montant, sessionId: "session:1", parId: AWA, commandeId } as never,
    undefined,
    tirerId("paiement"),
  );

/**
 * Gives back what the order was paid beyond its total, as a return whose one line has the id set
 * aside for this: 20 000 when 300 000 were paid for 280 000.
 */
async function rendreTropPercu(commandeId: string) {
  const { enTrop: montant } = totauxCommande(await magasin(), commandeId);
  const lignes = [{ ligneId: idTropPercu(commandeId), nom: "", qte: 1, prix: montant }];
  const ticket = { ticketId: `ticket:${commandeId}`, ticketNumero: "", commandeId };
  const champs = { ...ticket, lignes, montant, mode: "especes", motif: "", parId: AWA } as const;
  await enregistrerRetours([{ ...champs, _id: tirerId("retour") }], []);
}

test("an event confirmed on two devices has one bill, which follows its quote and ends with one ticket", async () => {
  ouvrirAppareil("caisse");
  await creerEvenement({ ...champs, numero: "EV-001" }, AWA, ID);
  await repliquerAppareils(APPAREILS);
  // Neither device knows that the other confirms too. Both have to come to the same order id, or
  // the two payments of 50 000 would land on two bills.
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    await payer(await confirmerEvenement(await suivi(), AWA, AWA), 50_000);
  }
  // The terrace device is still the open one, being the last of the loop: the change is made
  // there, and the till learns of it through the exchange below.
  const vu = await suivi();
  await modifierEvenement(
    ID,
    { avant: vu, apres: { ...vu, lignes: [...vu.lignes, { nom: "Sono", prix: 70_000, qte: 1 }] } },
    AWA,
  );
  await repliquerAppareils(APPAREILS);
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    const donnees = await magasin();
    await alignerVentes(donnees);
    // 280 000 and the 70 000 added make 350 000; the two payments of 50 000 leave 250 000 to pay.
    // Both devices must find the same figures.
    expect(comptesEvenement(donnees, await suivi())).toEqual({
      total: 350_000,
      paye: 100_000,
      reste: 250_000,
      tropPercu: 0,
    });
  }
  const { commandeId = "" } = await suivi();
  // The room and the sound system, once each: the room was written by both devices, and would
  // count twice if its lines had different ids.
  expect(lignesActives(await magasin(), commandeId)).toHaveLength(2);
  await payer(commandeId, 250_000);
  // The second call finds the event over, and must not make another ticket.
  for (let essai = 0; essai < 2; essai++) await terminerEvenement(await magasin(), await suivi(), AWA);
  expect(await suivi()).toMatchObject({ statut: "termine" });
  expect(await lire("ticket")).toMatchObject([{ net: 350_000 }]);
});

test("what is added to an event whose ticket was printed just before the power went has a ticket too", async () => {
  ouvrirAppareil("caisse");
  await creerEvenement({ ...champs, numero: "EV-001" }, AWA, ID);
  const commandeId = await confirmerEvenement(await suivi(), AWA, AWA);
  await payer(commandeId, 280_000);
  // The failure strikes the closing of the order, after its ticket: the ticket for 280 000 stands,
  // while the event isn't over and can still change.
  panneEcriture("Plus de courant.", "cloture");
  await expect(terminerEvenement(await magasin(), await suivi(), AWA)).rejects.toThrow("Plus de courant.");
  const vu = await suivi();
  const lignes = [...vu.lignes, { nom: "Sono", prix: 70_000, qte: 1 }];
  await modifierEvenement(ID, { avant: vu, apres: { ...vu, lignes } }, AWA);
  await payer(commandeId, 70_000);
  for (let essai = 0; essai < 2; essai++) await terminerEvenement(await magasin(), await suivi(), AWA);
  // The second ticket holds the addition alone. One of 350 000 would count the first 280 000
  // again.
  expect(await lire("ticket")).toMatchObject([{ net: 280_000 }, { net: 70_000 }]);
});

test("what one till adds to an event and is paid, while another closes it, has a ticket from the till that was paid", async () => {
  ouvrirAppareil("caisse");
  await creerEvenement({ ...champs, numero: "EV-001" }, AWA, ID);
  const commandeId = await confirmerEvenement(await suivi(), AWA, AWA);
  await payer(commandeId, 280_000);
  await repliquerAppareils(APPAREILS);
  ouvrirAppareil("terrasse");
  const vu = await suivi();
  const lignes = [...vu.lignes, { nom: "Sono", prix: 70_000, qte: 1 }];
  await modifierEvenement(ID, { avant: vu, apres: { ...vu, lignes } }, AWA);
  await payer(commandeId, 70_000);
  // The till ends the event without having heard of the 70 000 added and paid on the terrace
  // device.
  ouvrirAppareil("caisse");
  await terminerEvenement(await magasin(), await suivi(), AWA);
  // The first round tells each device what the other did; the second carries what aligning wrote
  // in the first, and must add nothing more.
  for (let tour = 0; tour < 2; tour++) {
    await repliquerAppareils(APPAREILS);
    for (const appareil of APPAREILS) {
      ouvrirAppareil(appareil);
      await alignerVentes(await magasin());
    }
  }
  const tickets = (await lire<Ticket>("ticket")).map(({ net, appareil }) => [net, appareil]);
  // Compared as a map by amount, since the order in which the tickets are read doesn't matter.
  expect(new Map(tickets as [number, string][])).toEqual(
    new Map([
      [280_000, "caisse"],
      [70_000, "terrasse"],
    ]),
  );
});

test("the deposit passes through the drawer once each way; a paid note of the day is followed by another", async () => {
  ouvrirAppareil("caisse");
  await creerEvenement({ ...champs, numero: "EV-001" }, AWA, ID);
  await confirmerEvenement(await suivi(), AWA, AWA);
  const caisse = { sessionId: "session:1", parId: AWA, valideParId: AWA };
  for (let essai = 0; essai < 2; essai++)
    await encaisserCaution(await suivi(), { ...caisse, montant: 100_000 });
  // What is given back and what is kept make up the deposit: 70 000 and 30 000 for 100 000, so
  // nothing is left to settle.
  const retour = { ...caisse, montant: 70_000, retenue: 30_000, motif: "Casse" };
  for (let essai = 0; essai < 2; essai++) await rendreCaution(await suivi(), retour);
  // Two movements for four calls. The part kept makes none of its own, as that money doesn't leave
  // the drawer.
  expect(await lire<MouvementCaisse>("mouvement_caisse")).toMatchObject([
    { sens: "entree", montant: 100_000, nature: "caution", motif: "Caution EV-001 · Awa" },
    { sens: "sortie", montant: 70_000, motif: "Caution EV-001 rendue · Casse" },
  ]);
  expect(cautionEvenement(await magasin(), await suivi())).toMatchObject({
    etatLieux: { retenue: 30_000, motif: "Casse" },
    aRegulariser: 0,
  });

  const ouvrir = async () => ouvrirNoteJourJ(await magasin(), await suivi(), AWA);
  const premiere = await ouvrir();
  // An open note is given again as it is; it takes a closing for another to be opened.
  expect(await ouvrir()).toBe(premiere);
  await cloturerCommande(premiere, AWA);
  const suivante = await ouvrir();
  // The id of the next note derives from that of the first, so two devices that open it apart can
  // come to the same one.
  expect(suivante).toBe(`${premiere}-2`);
  expect(await suivi()).toMatchObject({ noteJourJ: suivante });
});

test("goods of an event leave the shelf when it is over, though it was paid weeks before and no device was started since", async () => {
  ouvrirAppareil("caisse");
  await baseCatalogue.put({
    _id: "produit:eau",
    type: "produit",
    nom: "Eau",
    prix: 500,
    categorieId: "",
    actif: true,
    composition: [{ articleId: "article:eau", quantite: 1 }],
  } as never);
  await charger();
  // Several lines, some free, so that a bill that lost their order or dropped those without a
  // price would show.
  const lignes = [
    { nom: "Salle", prix: 0, qte: 1 },
    { produitId: "produit:eau", nom: "Eau", prix: 500, qte: 40 },
    ...["Bar", "Accueil", "Sono"].map((nom) => ({ nom, prix: 0, qte: 1 })),
  ];
  await creerEvenement({ ...champs, lignes, remise: undefined, numero: "EV-001" }, AWA, ID);
  const commandeId = await confirmerEvenement(await suivi(), AWA, AWA);
  await payer(commandeId, 20_000);
  const sortis = async () => lignesActives(await magasin(), commandeId).flatMap(({ conso = [] }) => conso);
  // Paid in full, 40 at 500, yet nothing has left the stock: the lines of a booking are written
  // without their composition until it is served.
  expect(await sortis()).toEqual([]);
  // The bill lists them as the quote does.
  const { lignes: vendues } = detailEvenement(await magasin(), await suivi());
  expect(vendues.map(({ nom }) => nom)).toEqual(lignes.map(({ nom }) => nom));
  // Ending the event is enough for the goods to go out: `alignerVentes` isn't called in this test.
  for (let essai = 0; essai < 2; essai++) await terminerEvenement(await magasin(), await suivi(), AWA);
  // 40 bottles with one article each. The second call must not take them out again.
  expect(await sortis()).toEqual([{ articleId: "article:eau", quantite: 40 }]);
});

test("goods that are counted since an event began were no longer on the shelf", async () => {
  ouvrirAppareil("caisse");
  const enStock = { type: "article", actif: true, creeLe: "2099-06-01T08:00:00.000Z" };
  const suivis = ["eau", "vin"].map((nom) => ({ ...enStock, _id: `article:${nom}`, nom }));
  const produits = suivis.map(({ nom, _id: articleId }) => ({
    _id: `produit:${nom}`,
    type: "produit",
    nom,
    composition: [{ articleId, quantite: 1 }],
  }));
  await baseCatalogue.bulkDocs([...suivis, ...produits] as never[]);
  // The event starts at 14:00, and its setting up two hours earlier. Water is counted at 09:00,
  // before both, and wine at 18:00, while the event is on.
  await baseOperations.bulkDocs(
    [
      { articleId: "article:eau", creeLe: "2099-06-20T09:00:00.000Z" },
      { articleId: "article:vin", creeLe: "2099-06-20T18:00:00.000Z" },
    ].map(({ articleId, creeLe }, rang) => ({
      _id: `inventaire:${rang}`,
      type: "inventaire",
      creeLe,
      lignes: [{ articleId, compte: 100, theorique: 0 }],
    })) as never[],
  );
  await charger();
  const lignes = produits.map(({ _id: produitId, nom }) => ({ produitId, nom, prix: 500, qte: 2 }));
  await creerEvenement({ ...champs, lignes, remise: undefined, numero: "EV-001" }, AWA, ID);
  const commandeId = await confirmerEvenement(await suivi(), AWA, AWA);
  await terminerEvenement(await magasin(), await suivi(), AWA);
  const sortis = lignesActives(await magasin(), commandeId).flatMap(({ conso = [] }) => conso);
  // Both were sold by two, but the wine was already missing when it was counted: taking it out now
  // would remove it twice.
  expect(sortis).toEqual([{ articleId: "article:eau", quantite: 2 }]);
});

test("an event whose bill has left the device tells what it came to, and sells nothing again when its deposit goes back", async () => {
  const base = ouvrirAppareil("caisse");
  await enregistrerPoste(POSTE_ESSAI);
  // Only the date is faked: real timers still run, so what waits on them isn't blocked.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2099-03-01T10:00:00.000Z") });
  await creerEvenement({ ...champs, numero: "EV-001" }, AWA, ID);
  const commandeId = await confirmerEvenement(await suivi(), AWA, AWA);
  // 20 000 more than the quote, to be given back once the event is over.
  await payer(commandeId, 300_000);
  vi.setSystemTime(Date.parse("2099-06-21T10:00:00.000Z"));
  const caisse = { sessionId: "session:1", parId: AWA, valideParId: AWA };
  await encaisserCaution(await suivi(), { ...caisse, montant: 100_000 });
  await terminerEvenement(await magasin(), await suivi(), AWA);
  await rendreTropPercu(commandeId);
  vi.setSystemTime(Date.parse("2099-08-21T10:00:00.000Z"));
  // Two months later, the window says which documents a device still keeps. The order and its
  // lines must be among those that fall out, or the rest of the test would prove nothing.
  const fenetre = fenetreDesDonnees(await magasin(), Date.now())!;
  const { rows } = await base.allDocs<DocumentBase>({ include_docs: true });
  const oublies = rows.flatMap(({ doc }) => (doc && !dansFenetre(doc, fenetre) ? doc : []));
  expect(oublies.map(({ type }) => type)).toEqual(expect.arrayContaining(["commande", "ligne"]));
  // Deletes them from the base as read, revisions included, which is what lets the deletion
  // through.
  await base.bulkDocs(oublies.map((doc) => ({ ...doc, _deleted: true })));
  // This writes on the event again, whose order is no longer here. An order opened before the days
  // still kept counts as settled, so its lines must not be sold anew.
  await rendreCaution(await suivi(), { ...caisse, montant: 100_000, retenue: 0, motif: "" });
  expect(await lire("ligne")).toEqual([]);
  // 300 000 paid less the 20 000 given back, still told although the lines are gone.
  expect(comptesEvenement(await magasin(), await suivi())).toMatchObject({ paye: 280_000, reste: 0 });
  oublierPoste();
  vi.useRealTimers();
});
