/*
 * Records payments through the writers into test databases, then reads back what was stored, to
 * show that a bill is settled once whatever fails on the way. The usual path is to open an order,
 * load it into the store with charger, build a request from that store and record it; another
 * charger lets the next request start from what remains. Retries depend on passing the same
 * attempt twice, while separate payments each draw a new one. The last group writes no payment and
 * checks the verdict on a request.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { Ressource, Utilisateur } from "@/core/data/documents/catalogue";
import type { Cloture, Fidelite, Paiement, Remise, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { type CompteClient, comptesClients } from "@/domain/customers/comptesClients";
import { compteFidelite } from "@/domain/offers/fidelite";
import { etatAddition } from "@/domain/orders/calculEncaissement";
import { journal, lire } from "@/writers/baseEssai";
import { creerClient, enregistrerReglement } from "@/writers/customers/clients";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { fusionnerCommandes, ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { accorderRemise } from "@/writers/orders/remises";
import type { DemandeMomo } from "./demandeMomo";
import { encaissementEssai } from "./encaissementEssai";
import {
  type Encaissement,
  enregistrerEncaissement,
  nouvelleTentative,
  type Obtenu,
  validerEncaissement,
} from "./enregistrerEncaissement";

/**
 * A plain caissier, so a tab over its limit gives plafond: true for her; the same person with the
 * role gerant, further down, approves it herself.
 */
const AWA = documentEssai<Utilisateur>({
  _id: "utilisateur:awa" as const,
  type: "utilisateur",
  nom: "Awa",
  role: "caissier",
  actif: true,
});
/**
 * Without momoDepart, a transfer passes with a reference alone; suivie, which has one, also needs
 * an operator.
 */
const SESSION = { _id: "session:1", type: "session", caissierId: AWA._id, fondInitial: 0 } as Session;
const NADIA = { _id: "ressource:nadia", type: "ressource", nom: "Nadia", genre: "personne" } as Ressource;
const ARDOISE = { id: "ardoise", mode: "ardoise", actif: true } as const;
const MOMO = { id: "momo", mode: "momo", actif: true } as const;
const CHEQUE = { id: "cheque", mode: "cheque", actif: true } as const;
const CLIENT = { nom: "Mme Ngo", telephone: "699112233", note: "", plafond: 0 };
const LOT = { id: "promotion:3pour2", nom: "Trois pour deux", quantite: 3, prix: 2_000 };

const ouvrir = async () => {
  localStorage.clear();
  ouvrirBases();
  // The palier gives one point per 1,000 paid: a bill of 10,000 earns 10 points, and two merged
  // bills of 9,000 net earn 18.
  const fidelite = { actif: true, palier: 1_000, seuil: 100, valeur: 5_000 };
  const catalogue = [{ _id: "parametres:1", type: "parametres", fidelite, creeLe: "2025" }, AWA, NADIA];
  await baseCatalogue.bulkDocs(catalogue as never[]);
};

beforeEach(ouvrir);
// Spies go first, so that a write broken by casserEcriture can't outlive its test, even one that
// ended on a failed expectation.
afterEach(async () => {
  vi.restoreAllMocks();
  await detruireBases();
});

/** A bill of 10,000: 3 coffees in a multi-buy offer (2,000 in place of 3,000) and a haircut by Nadia. */
async function ouvrirAddition(id: string) {
  const commande = await ouvrirCommande("comptoir", AWA._id, 1, `commande:${id}`);
  const cafe = {
    produitId: "produit:cafe",
    nom: "Café",
    prix: 1_000,
    station: "bar",
    qte: 3,
    promoLot: [LOT],
  };
  const coupe = { produitId: "produit:coupe", nom: "Coupe", prix: 8_000, station: "bar", qte: 1 };
  await envoyerLignes(commande, [cafe, { ...coupe, intervenantId: NADIA._id }], {
    parId: AWA._id,
    prefixe: tirerId("ligne"),
  });
  // encaissementEssai works out reste from the store, not from the databases, so the new order has
  // to be loaded before a request is built.
  await charger();
  return commande._id;
}

const demander = (commandeId: string, choix?: Partial<Encaissement>) =>
  encaissementEssai(commandeId, AWA, choix);

/**
 * New ids are drawn at each call, so calling this twice records two payments. A test of a retry
 * keeps its own attempt and calls enregistrerEncaissement itself.
 */
const encaisser = (encaissement: Encaissement, obtenu: Obtenu = {}) =>
  enregistrerEncaissement(encaissement, obtenu, nouvelleTentative());

/** A client with 4,000 of credit and a limit of 5,000. */
async function compteAvecCredit() {
  // The limit doesn't stop the payments below: validerEncaissement compares it, and
  // enregistrerEncaissement doesn't call that.
  const { _id: clientId } = await creerClient({ ...CLIENT, plafond: 5_000 }, AWA._id, "client:ngo");
  const avance = { clientId, montant: 4_000, mode: "especes", nature: "prepaiement" } as const;
  await enregistrerReglement(
    { ...avance, caissierId: AWA._id, sessionId: SESSION._id },
    CLIENT.nom,
    tirerId("reglement"),
  );
  await charger();
  return comptesClients(donneesLocales.getState()).get(clientId);
}

/** Everything that a payment writes, without ids and instants. */
async function bilan() {
  const tickets = await lire<Ticket>("ticket");
  return {
    paiements: (await lire<Paiement>("paiement")).map((p) => [p.mode, p.montant, !!p.prepaye]),
    tickets: tickets.map(({ net, remise, paiements }) => [net, remise, paiements.length]),
    points: (await lire<Fidelite>("fidelite")).map(({ clientId, gagnes }) => [clientId, gagnes]),
    clotures: (await lire<Cloture>("cloture")).map(({ commandeId }) => commandeId),
    lots: (await lire<Remise>("remise")).map(({ montant }) => montant),
    caisse: (await lire<MouvementCaisse>("mouvement_caisse")).map(({ motif, montant }) => [motif, montant]),
  };
}

/** The business write number `rang` fails, before or after the database has stored it. */
function casserEcriture(rang: number, stockee: boolean) {
  // One counter serves both spied methods, since rang is a place in the whole run of writes. It
  // goes on after the failure, so a single write breaks and the retry gets through.
  let vues = 0;
  for (const nom of ["put", "bulkDocs"] as const) {
    // Bound before the spy takes its place; otherwise a write that is let through would land on
    // the mock again.
    const ecrire = baseOperations[nom].bind(baseOperations) as (...args: unknown[]) => Promise<unknown>;
    vi.spyOn(baseOperations, nom).mockImplementation((async (...args: unknown[]) => {
      // put takes one document and bulkDocs a list; flat turns both into a list.
      const documents = [args[0]].flat() as { type?: string }[];
      // A call that holds nothing but audit documents passes uncounted, while a batch that mixes a
      // payment with audit entries counts as one write.
      const metier = documents.some(({ type }) => type && type !== "audit");
      if (!metier || ++vues !== rang) return ecrire(...args);
      // With stockee, the documents are in the database although the caller sees an error, so a
      // retry has to find them instead of adding them again.
      if (stockee) await ecrire(...args);
      throw new Error("disque plein");
    }) as never);
  }
  // False means that fewer than rang writes took place, which is how the loop below knows that it
  // has broken each of them in turn.
  return { aServi: () => vues >= rang };
}

/**
 * Three coffees at 1,000, sold for 2,000, make a discount of 1,000; the net of 10,000 gives 10
 * points.
 */
const SOLDE = { lots: [1_000], points: [["client:ngo", 10]], caisse: [] };

test.each([
  {
    nom: "cash with a tip and a loyalty client",
    preparer: async (commandeId: string) => {
      // She has 4,000 of credit, but the request names her as clientFidele and not as compte, so
      // payer leaves the credit alone and records 10,000 in cash.
      await compteAvecCredit();
      const pourboire = { montant: 500, intervenant: NADIA };
      // Of the 11,000 handed over, 10,000 pays the bill, 500 is the tip and 500 goes back.
      return demander(commandeId, { clientFidele: "client:ngo", remis: 11_000, rendu: 500, pourboire });
    },
    attendu: {
      ...SOLDE,
      paiements: [["especes", 10_000, false]],
      tickets: [[10_000, 1_000, 1]],
      caisse: [["Pourboire · Nadia", 500]],
    },
  },
  {
    nom: "a tab whose client has some credit",
    // payer splits the 10,000: 4,000 from the credit under ids.prepaye and 6,000 on the tab under
    // ids.paiement, hence two payments on the ticket.
    preparer: async (commandeId: string) =>
      demander(commandeId, { moyen: ARDOISE, compte: await compteAvecCredit(), clientFidele: "client:ngo" }),
    attendu: {
      ...SOLDE,
      paiements: [
        ["ardoise", 4_000, true],
        ["ardoise", 6_000, false],
      ],
      tickets: [[10_000, 1_000, 2]],
    },
  },
])("$nom: whatever write fails, a second press writes everything once", async ({ preparer, attendu }) => {
  // 0 means that there is no earlier round to compare with.
  let dernierNumero = 0;
  // Four runs: the failed write was stored or not, and the retry works from a reloaded store or
  // from the old one.
  const essais = [false, true].flatMap((stockee) => [false, true].map((recharge) => ({ stockee, recharge })));
  for (const { stockee, recharge } of essais)
    for (let rang = 1; ; rang++) {
      // beforeEach has already opened databases, and each round needs empty ones for bilan to show
      // its own writes alone.
      await detruireBases();
      await ouvrir();
      const commandeId = await ouvrirAddition(`${stockee}-${recharge}-${rang}`);
      const encaissement = await preparer(commandeId);
      // Both calls below share it: its ids, drawn once, let the second call recognise what the
      // first one stored.
      const tentative = nouvelleTentative();
      const panne = casserEcriture(rang, stockee);
      const premiere = await enregistrerEncaissement(encaissement, {}, tentative).catch(
        (e: Error) => e.message,
      );
      vi.restoreAllMocks();
      // The bill was settled without a failure, so the run is over. Ending at rang 5 or later
      // means that writes 1 to 4 were each broken, which guards against a loop that stops without
      // having tested much.
      if (!panne.aServi()) {
        expect(rang).toBeGreaterThan(4);
        // This unbroken round took a ticket number too, and dernierNumero doesn't know it, so the
        // next run can't compare its first number.
        dernierNumero = 0;
        break;
      }
      expect(premiere).toBe("disque plein");
      if (recharge) await charger();
      const issue = await enregistrerEncaissement(encaissement, {}, tentative);
      const quand = `write ${rang}, stored: ${stockee}, store reloaded: ${recharge}`;
      expect(issue, quand).toMatchObject({ etat: "solde", montant: 10_000, reste: 0 });
      expect(await bilan(), quand).toEqual({ ...attendu, clotures: [commandeId] });
      // No number is skipped.
      const numero = Number((await lire<Ticket>("ticket"))[0]?.numero.slice(-6));
      // Numbering runs on although the databases are emptied: if one round gave 7, the next must
      // give 8. A retry that drew a second number would leave a gap.
      if (dernierNumero) expect(numero, quand).toBe(dernierNumero + 1);
      dernierNumero = numero;
    }
});

test("a payment that was stored stays what it was, even when the cashier changes their mind after the failure", async () => {
  const compte = await compteAvecCredit();
  const commandeId = await ouvrirAddition("vente");
  const tentative = nouvelleTentative();
  // The payment is stored but payer throws, so tentative.paiements stays unset and the second call
  // builds its payments anew, now from the credit and the tab. enregistrerPaiements receives both
  // ids of the attempt, and the cash payment stored under one of them wins.
  casserEcriture(1, true);
  await expect(enregistrerEncaissement(demander(commandeId), {}, tentative)).rejects.toThrow("disque plein");
  vi.restoreAllMocks();
  const autrement = demander(commandeId, { moyen: ARDOISE, compte });
  expect(await enregistrerEncaissement(autrement, {}, tentative)).toMatchObject({ etat: "solde" });
  expect((await bilan()).paiements).toEqual([["especes", 10_000, false]]);
});

test("a till that stops between the payment and its ticket finds a paid bill and its tip, and finishes it", async () => {
  const commandeId = await ouvrirAddition("vente");
  // The first write holds the payment together with its tip; the second fails before anything of
  // it is stored.
  casserEcriture(2, false);
  const pourboire = { montant: 500, intervenant: NADIA };
  await expect(encaisser(demander(commandeId, { pourboire }))).rejects.toThrow("disque plein");
  vi.restoreAllMocks();
  await charger();
  const donnees = donneesLocales.getState();
  expect(etatAddition(donnees, commandeId)).toMatchObject({ paye: 10_000, reste: 0 });
  // Neither the request nor the attempt is used here: the reloaded store is enough to finish the
  // bill.
  const ticket = await cloturerAvecTicket(donnees, commandeId, AWA._id);
  expect(ticket).toMatchObject({ net: 10_000, paiements: [{ mode: "especes", montant: 10_000 }] });
  expect(await bilan()).toMatchObject({
    clotures: [commandeId],
    paiements: [["especes", 10_000, false]],
    caisse: [["Pourboire · Nadia", 500]],
  });
});

test("payments in part, then the rest: one ticket for the merged orders, with all of them", async () => {
  const commandeId = await ouvrirAddition("vente");
  const autre = await ouvrirAddition("autre");
  await fusionnerCommandes(autre, commandeId, AWA._id, "");
  await charger();
  // This id belongs to no line of the order; the payment keeps articles as they were given.
  const articles = [{ ligneId: "ligne:x", qte: 1 }];
  const especes = await encaisser(
    demander(commandeId, { montant: 5_000, remis: 5_000, facon: "articles", articles }),
  );
  expect(especes).toMatchObject({ etat: "partiel", montant: 5_000, reste: 15_000 });
  expect(especes.paiement).toMatchObject({ articles, recu: 5_000, rendu: 0 });
  await charger();

  const cheque = { moyen: CHEQUE, reference: " 0042 ", banque: " Banque du Port ", montant: 6_000 };
  expect((await encaisser(demander(commandeId, cheque))).paiement).toMatchObject({
    mode: "cheque",
    reference: "0042",
    banque: "Banque du Port",
  });
  await charger();

  // Of 20,000 for both orders, 5,000 in cash and 6,000 by cheque are paid. These 9,000 bring reste
  // to 0, which leads to the ticket.
  const issue = await encaisser(demander(commandeId, { montant: 9_000 }));
  expect(issue).toMatchObject({
    etat: "solde",
    ticket: { commandes: [commandeId, autre], table: "", net: 20_000, remise: 2_000, serveur: "Awa" },
  });
  const clos = (await bilan()).clotures;
  expect(clos.sort()).toEqual([autre, commandeId].sort());
});

test("two clients who each gave points on bills joined since have both spent theirs", async () => {
  const commandeId = await ouvrirAddition("vente");
  const autre = await ouvrirAddition("autre");
  const donner = (id: string, clientId: string, points: number) => {
    const fidelite = { clientId, points };
    const par = { parId: AWA._id, valideParId: AWA._id };
    return accorderRemise({ commandeId: id, montant: 1_000, motif: "", ...par, fidelite }, tirerId("remise"));
  };
  await donner(commandeId, "client:ngo", 100);
  await donner(autre, "client:paul", 300);
  await fusionnerCommandes(autre, commandeId, AWA._id, "");
  await charger();
  // Two bills of 10,000, each less 1,000, make 18,000 and so 18 points. The request has no
  // clientFidele: they go to the client whose discount is on the order that was kept, and the
  // other earns none.
  await encaisser(demander(commandeId));
  await charger();
  const donnees = donneesLocales.getState();
  expect(compteFidelite(donnees, "client:ngo")).toMatchObject({ gagnes: 18, utilises: 100, reserves: 0 });
  expect(compteFidelite(donnees, "client:paul")).toMatchObject({ gagnes: 0, utilises: 300, reserves: 0 });
});

test("money that a customer sent is recorded in full, also when the bill was settled meanwhile", async () => {
  const commandeId = await ouvrirAddition("vente");
  // Built while 10,000 was still owed; the cash payment that follows then settles the bill first.
  const encaissement = demander(commandeId, { moyen: MOMO, operateur: "orange" });
  await encaisser(demander(commandeId));
  await charger();
  const demande: DemandeMomo = {
    id: "d1",
    statut: "reussi",
    operateur: "mtn",
    telephone: "237677000001",
    montant: 10_000,
    transaction: "TX9",
    motif: null,
  };
  // The request shows 0, but montant comes from demande, so 10,000 is recorded. reste is max(0, 0
  // - 10,000) = 0, and solderGroupe gives back the existing ticket, which lists the cash alone.
  const issue = await encaisser({ ...encaissement, reste: 0, montant: 0 }, { demande });
  expect(issue).toMatchObject({
    etat: "solde",
    montant: 10_000,
    ticket: { _id: `ticket:${commandeId}`, paiements: [{ mode: "especes" }] },
  });
  expect(issue.paiement).toMatchObject({
    mode: "momo",
    montant: 10_000,
    reference: "TX9",
    momo: { demande: "d1", operateur: "mtn", telephone: "237677000001" },
  });
  // The cashier had chosen orange and the money came through mtn: the payment keeps the operator
  // of the demande, under momo.
  expect(issue.paiement.operateur).toBeUndefined();
  expect((await bilan()).tickets).toHaveLength(1);
});

test("an insurer's share, an instalment and a tab over its limit say what they are", async () => {
  const compte = await compteAvecCredit();
  const commandeId = await ouvrirAddition("vente");
  const part = { assure: "Paul", taux: 70, base: 10_000 };
  const assureur = { ...part, assureurId: "client:ngo" };
  // 70% of 10,000 is 7,000, and the state is assureur because 3,000 remains to pay.
  const prise = await encaisser(demander(commandeId, { moyen: ARDOISE, compte, assureur, montant: 7_000 }));
  expect(prise).toMatchObject({ etat: "assureur", reste: 3_000 });
  // The credit of an insurer's account pays nothing of its share.
  expect(prise.paiement).toMatchObject({ montant: 7_000, tiersPayant: part });
  await charger();

  // Pays the last 3,000, so reste is 0, but ouverte makes enregistrerEncaissement return before
  // solderGroupe. The ticket waits for cloturerAvecTicket.
  const versement = await encaisser(demander(commandeId, { versement: { ouverte: true } }));
  expect(versement).toMatchObject({ etat: "versement", reste: 0 });
  expect((await bilan()).tickets).toEqual([]);
  await charger();
  const ticket = await cloturerAvecTicket(donneesLocales.getState(), commandeId, AWA._id);
  expect(ticket).toMatchObject({ table: "", net: 10_000, paiements: [{}, {}] });
  // Neither the receipt nor the message that carries it is for the insurer.
  expect(ticket).not.toHaveProperty("client");
  expect((await bilan()).clotures).toEqual([commandeId]);

  const autre = await ouvrirAddition("autre");
  // Recording doesn't read this du: payer takes the balance from the store, and valideParId comes
  // from the approval passed in.
  const ardoise = demander(autre, { moyen: ARDOISE, compte: { ...compte!, du: 7_000 } });
  const obtenu = { approbation: { parId: "utilisateur:paul" as const, motif: "Client habitué" } };
  expect((await encaisser(ardoise, obtenu)).paiement).toMatchObject({
    valideParId: "utilisateur:paul" as const,
  });
  expect((await journal()).at(-1)).toBe("ardoise | 10 000 F · Mme Ngo — Plafond dépassé : Client habitué");
});

test("a bill without lines or payments is closed without a ticket", async () => {
  const { _id } = await ouvrirCommande("comptoir", AWA._id, 1, tirerId("commande"));
  await charger();
  expect(await cloturerAvecTicket(donneesLocales.getState(), _id, AWA._id)).toBeUndefined();
  expect(await bilan()).toMatchObject({ clotures: [_id], tickets: [] });
});

describe("what is checked before anything is written", () => {
  // A positive du is owed and a negative one is credit. The limit applies to du plus montant:
  // 11,000 + 9,000 = 20,000 passes, and 11,001 is one too many.
  const compteDe = (du: number, plafond: number, assureur?: { taux: number }) =>
    ({ client: { _id: "client:1", nom: "Mme Ngo", plafond, assureur }, du }) as CompteClient;
  const suivie = { ...SESSION, momoDepart: { mtn: 0 } };
  const gerante = documentEssai<Utilisateur>({ ...AWA, _id: "utilisateur:grace" as const, role: "gerant" });
  const orange = { id: "m-1", mode: "momo", operateur: "orange", actif: true } as const;
  test.each<[string, Partial<Encaissement>, object]>([
    ["no amount", { montant: 0 }, { refus: "Saisissez un montant." }],
    ["no article", { montant: 0, facon: "articles" }, { refus: "Choisissez les articles réglés." }],
    ["too much", { montant: 9_001 }, { refus: "Le montant dépasse le reste à payer (9 000 F)." }],
    [
      "too little cash",
      { insuffisant: true },
      { refus: "La somme reçue est inférieure au montant encaissé." },
    ],
    ["no client", { moyen: ARDOISE }, { refus: "Choisissez le client qui prend la vente sur son ardoise." }],
    ["a tab up to its limit", { moyen: ARDOISE, compte: compteDe(11_000, 20_000) }, {}],
    ["a tab over its limit", { moyen: ARDOISE, compte: compteDe(11_001, 20_000) }, { plafond: true }],
    [
      "the same, by a manager",
      { moyen: ARDOISE, compte: compteDe(0, 0), caissier: gerante },
      { approbation: { parId: gerante._id, motif: "Autorisé par un responsable" } },
    ],
    ["an insurer has no limit", { moyen: ARDOISE, compte: compteDe(90_000, 0, { taux: 80 }) }, {}],
    [
      "more than the part of an insurer",
      {
        moyen: ARDOISE,
        compte: compteDe(0, 0, { taux: 80 }),
        assureur: { assureurId: "client:1", assure: "Ngo Bassa", taux: 80, base: 9_000 },
      },
      { refus: "L’assureur prend en charge 7 200 F au plus." },
    ],
    ["credit that covers", { moyen: ARDOISE, compte: compteDe(-9_000, 0) }, {}],
    ["a blank reference", { moyen: CHEQUE, reference: " " }, { refus: "Saisissez le numéro du chèque." }],
    ["a transfer, balances not followed", { moyen: MOMO, reference: "TX" }, {}],
    [
      "a transfer to an unknown phone",
      { moyen: MOMO, reference: "TX", session: suivie },
      { refus: expect.stringContaining("Choisissez l’opérateur qui a reçu le paiement") },
    ],
    ["a transfer to a known phone", { moyen: orange, reference: "TX", session: suivie }, {}],
  ])("%s", (_, choix, verdict) => {
    // No order is opened for these rows, so reste and montant are set by hand. choix comes last to
    // let a row override them, as 9,001 does against a reste of 9,000. For the insurer, 80% of
    // 9,000 gives the maximum of 7,200.
    const encaissement = { ...demander("commande:1"), reste: 9_000, montant: 9_000, ...choix };
    expect(validerEncaissement(encaissement)).toEqual(verdict);
  });
});
