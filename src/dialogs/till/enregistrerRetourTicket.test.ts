/*
 * Plays whole refunds and deposit cancellations against the local data: an order is opened, paid
 * and usually settled through the writers, then given back, and the outcome is judged on what is
 * read again. Stored returns, points, client accounts and the cash expected in the drawer must
 * tell the same story. Several tests make a write fail or hand over stale data on purpose, then
 * repeat the act. Such a repeat must carry the ids of the first try, while a new act draws new
 * ones. Amounts are whole francs, mostly built on three fans at 3,333, or 9,999.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { Collections } from "@/core/data/documents/collections";
import type { Fidelite, Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import { compteFidelite } from "@/domain/offers/fidelite";
import { idTropPercu } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { etatNumerosSerie } from "@/domain/stock/series";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { tropPercusSession } from "@/domain/till/transactionsCaisse";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { creerClient } from "@/writers/customers/clients";
import { cloturerAvecTicket, solderGroupe } from "@/writers/orders/cloturerAvecTicket";
import { fusionnerCommandes, ouvrirCommande } from "@/writers/orders/commandes";
import { annulerLigne, envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerFidelite } from "@/writers/orders/paiements";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { accorderRemise } from "@/writers/orders/remises";
import { ouvrirSession } from "@/writers/till/caisse";
import { acompteRecu, annulerAvecAcompte, tirerIds } from "./annulerAvecAcompte";
import {
  enregistrerRetourTicket,
  refusRetour,
  retourPossible,
  type SaisieRetour,
} from "./enregistrerRetourTicket";

/**
 * Cashier, author and approver at once, so that sessionOuverte finds the session these payments
 * are booked on when a refund looks for its drawer.
 */
const AWA = "utilisateur:awa" as const;

// The tests below take the first order, line or session they find and count stored documents, so
// they need to start from empty data.
appareilNeuf();

/**
 * The state is taken after the load, because the functions under test judge only the data handed
 * to them. Ask again after a write; a result kept from before stands for a till that hasn't heard
 * of it.
 */
async function relire() {
  await donneesLocales.getState().charger();
  return donneesLocales.getState();
}

/**
 * Mode and amount are required. Any other field given replaces the default set in commander, such
 * as the session, or adds to it, such as the client of a tab.
 */
type Reglement = Pick<Paiement, "mode" | "montant"> & Partial<Paiement>;

/** Opens an order of three fans at 3,333 and records what was paid on it. */
async function commander(...paiements: Reglement[]) {
  const commande = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  const ventilateur = {
    produitId: "produit:ventilateur",
    nom: "Ventilateur",
    prix: 3_333,
    qte: 3,
    station: "bar",
    composition: [{ articleId: "article:ventilateur", quantite: 1 }],
  };
  const [ligne] = await envoyerLignes(commande, [ventilateur], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  // Read once the order is written. Without an open session the payments go under "session:x",
  // which is how the refusal for want of an open till can still start from a paid ticket.
  const session = sessionOuverte(await relire(), AWA);
  for (const paiement of paiements)
    await enregistrerPaiement(
      {
        commandeId: commande._id,
        caissierId: AWA,
        sessionId: session?._id ?? "session:x",
        ...paiement,
      },
      undefined,
      tirerId("paiement"),
    );
  return { commandeId: commande._id, ligneId: ligne?._id ?? "" };
}

/**
 * The payments given must add up to 9,999, the price of the three fans: the result is cast to a
 * Ticket without a check.
 */
async function vendre(...paiements: Reglement[]) {
  const { commandeId, ligneId } = await commander(...paiements);
  const ticket = await cloturerAvecTicket(await relire(), commandeId, AWA);
  return { ticket: ticket as Ticket, ligneId };
}

/**
 * The line id may also be the one idTropPercu makes, to give back an overpayment. A quantites
 * passed in champs replaces the whole map rather than adding to it.
 */
const saisir = (ligneId: string, qte: number, champs: Partial<SaisieRetour> = {}): SaisieRetour => ({
  quantites: { [ligneId]: qte },
  series: {},
  mode: "especes",
  clientId: "",
  remettreEnStock: true,
  ...champs,
});

/**
 * Draws a new id at each call, so two calls are two separate returns. To repeat a return that
 * failed halfway, keep the object and pass it again.
 */
const acte = () => ({ id: tirerId("retour"), motif: "Échange", parId: AWA, valideParId: AWA });

/**
 * The points are set by the test, not worked out from the price, and the entry is stored under the
 * ticket's own id. With 9 points on three fans, each fan carries 3.
 */
const gagner = (ticket: Ticket, gagnes: number) =>
  enregistrerFidelite(
    {
      nature: "vente",
      clientId: "client:1",
      gagnes,
      utilises: 0,
      montant: ticket.net,
      ticketId: ticket._id,
      ticketNumero: ticket.numero,
      parId: AWA,
    },
    ticket._id,
  );

test("a refund whose points could not be written is completed by the second press, and pays once", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { ticket, ligneId } = await vendre({ mode: "especes", montant: 9_999 });
  await gagner(ticket, 10);
  const saisie = saisir(ligneId, 3);
  const un = acte();
  // Only the points entry fails. The return itself is written before it, so the first press leaves
  // the money given back and the points still with the client.
  panneEcriture("Disque plein", "fidelite");
  expect(refusRetour(await relire(), ticket, saisie, { parId: AWA, id: un.id })).toBeUndefined();
  await expect(enregistrerRetourTicket(await relire(), ticket, saisie, un)).rejects.toThrow("Disque plein");
  vi.restoreAllMocks();

  // The drawer is already empty of that money, and nothing is left to return: neither may refuse the second press.
  expect(refusRetour(await relire(), ticket, saisie, { parId: AWA, id: un.id })).toBeUndefined();
  const { retour, points } = await enregistrerRetourTicket(await relire(), ticket, saisie, un);
  expect([retour.montant, points.repris]).toEqual([9_999, 10]);
  expect(await lire<Retour>("retour")).toHaveLength(1);
  // One entry of -10 against the 10 earned: the second press added the missing entry and no second
  // return.
  expect((await lire<Fidelite>("fidelite")).map(({ gagnes }) => gagnes)).toEqual([10, -10]);
  const donnees = await relire();
  // Opened with 0, the drawer took 9,999 and gave 9,999 back. A refund paid twice would show as
  // -9,999.
  expect(bilanSession(donnees, donnees.sessions[0]!).attendues).toBe(0);
  // A new id makes this another return, so it is judged on what is left, which is nothing. The
  // same request under un.id was accepted above, because it is recognised as the one already
  // written.
  const refus = (qte: number) =>
    refusRetour(donnees, ticket, saisir(ligneId, qte), { parId: AWA, id: acte().id });
  expect(refus(0)).toBe("Choisissez les articles rendus.");
  expect(refus(1)).toBe("Ventilateur : déjà rendu à une autre caisse.");
});

test("what two tills took for the same bill shows until it is given back, and costs neither articles nor points", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { ticket, ligneId } = await vendre({ mode: "especes", montant: 9_999 });
  const { commandeId } = ticket;
  await gagner(ticket, 9);
  const sessionId = sessionOuverte(await relire(), AWA)?._id ?? "";
  const autre = { caissierId: "utilisateur:eric" as const, sessionId: "session:eric" };
  // The order is already settled when this second 9,999 arrives from another session: 19,998 has
  // been paid for goods worth 9,999.
  await enregistrerPaiement(
    { commandeId, montant: 9_999, mode: "especes", ...autre },
    undefined,
    tirerId("paiement"),
  );
  for (const session of [sessionId, autre.sessionId])
    expect(tropPercusSession(await relire(), session)).toMatchObject([{ commandeId, montant: 9_999 }]);
  // The bounds are wide enough that the day the test runs on doesn't matter.
  const duJour = async () =>
    rapportClotureJour(await relire(), "2000", "2100", reglagesEtablissement()).totaux.tropPercus;
  // Both sessions show the overpayment, since either may give it back, but the day's report counts
  // it once: 9,999 and not 19,998.
  expect(await duJour()).toBe(9_999);

  const rendre = async (id: string, qte: number) =>
    enregistrerRetourTicket(await relire(), ticket, saisir(id, qte), acte());
  // An overpayment is given back as one unit of a line of its own, priced at the whole amount. It
  // takes no fan and no points, so all three fans stay returnable and later bring back 9,999 and
  // the full 9 points.
  const { retour, points } = await rendre(idTropPercu(commandeId), 1);
  expect([retour.montant, points.repris]).toEqual([9_999, 0]);
  expect([tropPercusSession(await relire(), sessionId), await duJour()]).toEqual([[], 0]);
  expect(retourPossible(await relire(), ticket, "").retournables.map(({ possible }) => possible)).toEqual([
    3,
  ]);
  const articles = await rendre(ligneId, 3);
  expect([articles.retour.montant, articles.points.repris]).toEqual([9_999, 9]);
});

// The number is the part paid in cash. Points cover the rest in two discounts, 2,000 and 7,999
// less the cash: 6,999 + 2,000 + 1,000 or 0 + 2,000 + 7,999, both 9,999.
test.each([
  ["a part of the price", 6_999],
  ["all of it", 0],
])(
  "points that paid %s come back with the articles, in proportion, to whoever spent them",
  async (_, argent) => {
    await ouvrirSession(AWA, 0, {}, tirerId("session"));
    const { commandeId, ligneId } = await commander(
      ...(argent ? [{ mode: "especes", montant: argent } as const] : []),
    );
    for (const [clientId, montant] of [
      ["client:ngo", 2_000],
      ["client:paul", 7_999 - argent],
    ] as const) {
      // Both clients spend 100 points although their discounts differ, so that their points must
      // come back at the same pace whatever each discount was worth.
      const champs = { commandeId, montant, motif: "", fidelite: { clientId, points: 100 } };
      await accorderRemise({ ...champs, parId: AWA, valideParId: AWA }, tirerId("remise"));
    }
    const ticket = (await cloturerAvecTicket(await relire(), commandeId, AWA)) as Ticket;
    const refus = async (qte: number) =>
      refusRetour(await relire(), ticket, saisir(ligneId, qte), { parId: AWA, id: acte().id });
    const depenses = async () => {
      const donnees = await relire();
      return ["client:ngo", "client:paul"].map((id) => compteFidelite(donnees, id).utilises);
    };
    const suite = [await depenses()];
    // Gives back one fan at a time until a further one is refused. Three rounds are expected, and
    // the starting state makes the fourth entry of suite.
    while (!(await refus(1))) {
      const { retour } = await enregistrerRetourTicket(await relire(), ticket, saisir(ligneId, 1), acte());
      // Only cash comes back as money: 6,999 / 3 = 2,333 for each fan, or 0 when points paid for
      // everything. A return worth 0 must still go through, since it gives back the points.
      expect(retour.montant).toBe(argent / 3);
      suite.push(await depenses());
    }
    // What stays spent is rounded from the total and not fan by fan: two thirds of 100 is 67, one
    // third is 33, and the last fan leaves exactly 0.
    expect(suite).toEqual([100, 67, 33, 0].map((points) => [points, points]));
    expect(await refus(0)).toBe("Choisissez les articles rendus.");
  },
);

test("an article that two tills out of touch both took back gives its points back once, and its price is owed again", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { commandeId, ligneId } = await commander({ mode: "especes", montant: 9_999 });
  const [commande] = (await relire()).commandes;
  const tabouret = { produitId: "produit:tabouret", nom: "Tabouret", prix: 5_001, qte: 1, station: "bar" };
  const [autre] = await envoyerLignes(commande!, [tabouret], { parId: AWA, prefixe: tirerId("ligne") });
  const points = { montant: 5_001, motif: "", fidelite: { clientId: "client:ngo", points: 90 } };
  await accorderRemise({ commandeId, ...points, parId: AWA, valideParId: AWA }, tirerId("remise"));
  const ticket = (await cloturerAvecTicket(await relire(), commandeId, AWA)) as Ticket;

  // Kept from before any return and used for the first two, so the second till sees the stool as
  // still sold and takes it back again.
  const perime = await relire();
  const suite = [];
  // The two stale rounds return the stool. The undefined one reads the data anew and returns the
  // three fans.
  for (const donnees of [perime, perime, undefined]) {
    const saisie = saisir(donnees ? (autre?._id ?? "") : ligneId, donnees ? 1 : 3);
    await enregistrerRetourTicket(donnees ?? (await relire()), ticket, saisie, acte());
    const apres = await relire();
    suite.push([compteFidelite(apres, "client:ngo").utilises, totauxCommande(apres, commandeId).reste]);
  }
  // The stool is 5,001 of 15,000, so a third of the 90 points, 30, comes back, once. Its share of
  // the 9,999 in cash, 3,334, went out twice, and the second time is owed again. Returning the
  // fans frees the last 60 points and leaves that debt as it is.
  expect(suite).toEqual([
    [60, 0],
    [60, 3_334],
    [0, 3_334],
  ]);
});

test("each ticket of a bill that went on after it was settled takes back what it sold, and no more", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { ticket: premier, ligneId } = await vendre({ mode: "especes", montant: 9_999 });
  const { commandeId } = premier;
  const [commande] = (await relire()).commandes;
  const communs = { produitId: "produit:ventilateur", nom: "Ventilateur", station: "bar" };
  // Added after the first ticket was made: 2 × 3,333 + 1,000 = 7,666, the amount paid further
  // down.
  const ajouts = [
    { ...communs, prix: 3_333, qte: 2 },
    { ...communs, nom: "Tabouret", prix: 1_000, qte: 1 },
  ];
  const ajoutees = await envoyerLignes(commande!, ajouts, {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  const offertes = async (ticket: Ticket) =>
    retourPossible(await relire(), ticket, "").retournables.map(({ ligne, possible }) => [
      ligne._id,
      possible,
    ]);
  // Not paid yet: nothing of it can be given back.
  expect(await offertes(premier)).toEqual([[ligneId, 3]]);

  const sessionId = sessionOuverte(await relire(), AWA)?._id ?? "";
  const argent = { commandeId, montant: 7_666, mode: "especes", caissierId: AWA, sessionId } as const;
  await enregistrerPaiement(argent, undefined, tirerId("paiement"));
  // The second ticket bears only what was added since the first, 7,666, and the first keeps
  // offering its own three fans.
  const second = await solderGroupe(await relire(), commandeId, AWA);
  expect([premier.net, second.net]).toEqual([9_999, 7_666]);
  expect(await offertes(premier)).toEqual([[ligneId, 3]]);
  expect(await offertes(second)).toEqual(ajoutees.map(({ _id, qte }) => [_id, qte]));

  // The later ticket goes first, so the earlier one must still give back its full net after money
  // has already left the same bill.
  for (const ticket of [second, premier]) {
    const quantites = Object.fromEntries(await offertes(ticket));
    const saisie = saisir("", 0, { quantites });
    const un = acte();
    expect(refusRetour(await relire(), ticket, saisie, { parId: AWA, id: un.id })).toBeUndefined();
    expect((await enregistrerRetourTicket(await relire(), ticket, saisie, un)).retour.montant).toBe(
      ticket.net,
    );
  }
  const donnees = await relire();
  expect(bilanSession(donnees, donnees.sessions[0]!).attendues).toBe(0);
});

test("an article cancelled by a device that didn't know of its ticket takes its points with it, and can be sold anew", async () => {
  await ouvrirSession(AWA, 50_000, {}, tirerId("session"));
  const { ticket } = await vendre({ mode: "especes", montant: 9_999 });
  await gagner(ticket, 9);
  const [ligne] = (await relire()).lignes;
  // The line is already on a ticket when it is cancelled. Its 9,999 then pays for nothing and
  // becomes an overpayment.
  await annulerLigne(ligne!, { motif: "Erreur", parId: AWA, valideParId: AWA }, tirerId("annulation"));
  const saisie = saisir(idTropPercu(ticket.commandeId), 1);
  // Unlike money two tills took twice, this overpayment comes from goods that are gone, so giving
  // it back also takes the 9 points they earned.
  const { retour, points } = await enregistrerRetourTicket(await relire(), ticket, saisie, acte());
  expect([retour.montant, points.repris]).toEqual([9_999, 9]);

  const { commandeId } = ticket;
  const { produitId, nom, prix, qte, station } = ligne!;
  const encore = { parId: AWA, prefixe: tirerId("ligne") };
  await envoyerLignes(
    { _id: commandeId, tableId: "comptoir" },
    [{ produitId, nom, prix, qte, station }],
    encore,
  );
  const argent = {
    commandeId,
    montant: 9_999,
    mode: "especes",
    caissierId: AWA,
    sessionId: "session:x",
  } as const;
  await enregistrerPaiement(argent, undefined, tirerId("paiement"));
  // The new ticket must bear the three fans sent again and not the cancelled ones: 9,999 for 3,
  // not 19,998 for 6.
  const suite = await solderGroupe(await relire(), commandeId, AWA);
  expect(suite).toMatchObject({ net: 9_999, lignes: [{ nom, qte: 3 }] });
});

test("what was paid of a bill that joined a settled one goes back with the rest of its money", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { ticket } = await vendre({ mode: "especes", montant: 9_999 });
  const jointe = await commander({ mode: "especes", montant: 5_000 });
  await fusionnerCommandes(jointe.commandeId, ticket.commandeId, AWA, "");
  // Goes through the lines of both orders, so that nothing sold is left and the 9,999 and 5,000
  // are both owed back: 14,999, which the drawer holds.
  for (const une of (await relire()).lignes)
    await annulerLigne(une, { motif: "", parId: AWA, valideParId: AWA }, tirerId("annulation"));

  const saisie = saisir(idTropPercu(ticket.commandeId), 1);
  const { retour } = await enregistrerRetourTicket(await relire(), ticket, saisie, acte());
  expect(retour.montant).toBe(14_999);
});

test("a discounted bill that lost an article since gives back what was paid for it, and no franc more", async () => {
  await ouvrirSession(AWA, 50_000, {}, tirerId("session"));
  const { commandeId, ligneId } = await commander({ mode: "especes", montant: 9_900 });
  const [commande] = (await relire()).commandes;
  const tabouret = { produitId: "produit:tabouret", nom: "Tabouret", prix: 1_000, qte: 1, station: "bar" };
  const [annulee] = await envoyerLignes(commande!, [tabouret], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  // 9,999 + 1,000 - 1,099 = 9,900, exactly what was paid, so the ticket starts with no
  // overpayment.
  await accorderRemise(
    {
      commandeId,
      montant: 1_099,
      motif: "Geste commercial",
      parId: AWA,
      valideParId: AWA,
    },
    tirerId("remise"),
  );
  const ticket = (await cloturerAvecTicket(await relire(), commandeId, AWA)) as Ticket;
  await annulerLigne(annulee!, { motif: "Erreur", parId: AWA, valideParId: AWA }, tirerId("annulation"));

  // The fans and the money freed by the cancelled stool go back in one return. The two parts are
  // worked out apart, and must still add up to the 9,900 paid.
  const saisie = saisir(ligneId, 3, { quantites: { [ligneId]: 3, [idTropPercu(commandeId)]: 1 } });
  const un = acte();
  expect(refusRetour(await relire(), ticket, saisie, { parId: AWA, id: un.id })).toBeUndefined();
  const { retour } = await enregistrerRetourTicket(await relire(), ticket, saisie, un);
  expect(retour.montant).toBe(9_900);
});

test("what was put on a tab never comes back as money", async () => {
  await ouvrirSession(AWA, 50_000, {}, tirerId("session"));
  const { _id: ngo } = await creerClient(
    { nom: "Mme Ngo", telephone: "", note: "", plafond: 0 },
    AWA,
    tirerId("client"),
  );
  const { ticket, ligneId } = await vendre(
    { mode: "especes", montant: 3_999 },
    { mode: "ardoise", montant: 6_000, clientId: ngo },
  );
  const refus = async (saisie: SaisieRetour) =>
    refusRetour(await relire(), ticket, saisie, { parId: AWA, id: acte().id });
  // Two fans are worth 6,666, more than the 3,999 that came in as money. One, at 3,333, fits
  // within it.
  expect(await refus(saisir(ligneId, 2))).toBe(
    "Au plus 3 999 F en argent : le reste a été payé sur un compte client (Mme Ngo 6 000 F), rendez-le en avoir.",
  );
  expect(await refus(saisir(ligneId, 1))).toBeUndefined();
  expect(await refus(saisir(ligneId, 1, { mode: "avoir" }))).toBe("Choisissez le client qui reçoit l’avoir.");

  await enregistrerRetourTicket(
    await relire(),
    ticket,
    saisir(ligneId, 2, { mode: "avoir", clientId: ngo }),
    acte(),
  );
  const donnees = await relire();
  // The credit note exceeds the debt, so the account ends at -666: the shop now owes the client.
  expect(comptesClients(donnees).get(ngo)?.du).toBe(6_000 - 6_666);
  // 50,000 + 3,999, untouched by the credit note. Of that money 3,333 may still go out, just the
  // price of the last fan.
  expect(bilanSession(donnees, donnees.sessions[0]!).attendues).toBe(53_999);
  // 666 of the money went with the credit note.
  expect(await refus(saisir(ligneId, 1))).toBeUndefined();
});

test("an insured article gives back to the client and to the insurer what each has paid, however often it is confirmed", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { _id: cnps } = await creerClient(
    { nom: "CNPS", telephone: "", note: "", plafond: 0, assureur: { taux: 80 } },
    AWA,
    tirerId("client"),
  );
  const tiersPayant = { assure: "Mme Ngo", taux: 80, base: 9_999 };
  const { ticket, ligneId } = await vendre(
    { mode: "ardoise", montant: 7_999, clientId: cnps, tiersPayant },
    { mode: "especes", montant: 2_000 },
  );
  await gagner(ticket, 9);
  // Makes each return fail once between the money and the points, then completes it under the same
  // id. The refusal is asked again in between, because a return half done must not block itself.
  const rendre = async (qte: number) => {
    const un = acte();
    const saisie = saisir(ligneId, qte);
    expect(refusRetour(await relire(), ticket, saisie, { parId: AWA, id: un.id })).toBeUndefined();
    panneEcriture("Disque plein", "fidelite");
    await expect(enregistrerRetourTicket(await relire(), ticket, saisie, un)).rejects.toThrow("Disque plein");
    expect(refusRetour(await relire(), ticket, saisie, { parId: AWA, id: un.id })).toBeUndefined();
    return (await enregistrerRetourTicket(await relire(), ticket, saisie, un)).points.repris;
  };
  const reste = (donnees: Collections) => [
    comptesClients(donnees).get(cnps)?.du,
    bilanSession(donnees, donnees.sessions[0]!).attendues,
  ];
  expect(await rendre(1)).toBe(3);
  // One fan is 3,333: 80 % of it, 2,666, comes off the insurer's debt and the remaining 667 leaves
  // the drawer. The two other fans then take what is left, so rounding leaves nothing on either
  // side.
  expect(reste(await relire())).toEqual([7_999 - 2_666, 2_000 - 667]);
  expect(await rendre(2)).toBe(6);
  expect(reste(await relire())).toEqual([0, 0]);
  const retours = await lire<Retour>("retour");
  // Two returns, each split between the account and the cash, make four numbers. The repeats drew
  // no others.
  expect(new Set(retours.map(({ numero }) => numero)).size).toBe(4);
});

test.each([
  { cas: "more cash than the drawer holds", fond: 0, mode: "carte", rendre: {}, refus: /tiroir ne contient/ },
  { cas: "a phone that isn't named", fond: 0, mode: "momo", rendre: { mode: "momo" }, refus: /téléphone/ },
  { cas: "no open till", fond: undefined, mode: "especes", rendre: {}, refus: /Ouvrez votre caisse/ },
] as const)("a refund is refused for $cas", async ({ mode, rendre, refus, fond }) => {
  // Compared with undefined because 0 is a real opening fund: a plain truth test would leave the
  // first two cases without a session, and they would be refused for the wrong reason.
  if (fond !== undefined) await ouvrirSession(AWA, fond, { mtn: 1_000 }, tirerId("session"));
  const { ticket, ligneId } = await vendre({ mode, montant: 9_999 });
  expect(
    refusRetour(await relire(), ticket, saisir(ligneId, 1, rendre), { parId: AWA, id: "retour:1" }),
  ).toMatch(refus);
});

test("devices come back one by one, and are free to be sold again when they return to stock", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const [un = "", deux = ""] = ["490154203237518", "356938035643809"];
  const series = [un, deux].map((numero) => ({ articleId: "article:telephone", numero }));
  const composition = [{ articleId: "article:telephone", quantite: 1 }];
  const commande = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  const telephones = {
    produitId: "produit:telephone",
    nom: "Téléphone",
    prix: 85_000,
    qte: 2,
    station: "bar",
  };
  const [ligne] = await envoyerLignes(commande, [{ ...telephones, series, composition }], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  await enregistrerPaiement(
    {
      commandeId: commande._id,
      montant: 170_000,
      mode: "especes",
      caissierId: AWA,
      sessionId: sessionOuverte(await relire(), AWA)?._id ?? "",
    },
    undefined,
    tirerId("paiement"),
  );
  const ticket = (await cloturerAvecTicket(await relire(), commande._id, AWA)) as Ticket;
  const ligneId = ligne?._id ?? "";
  // The quantity stays 0: the serial numbers listed for the line say how many come back, here one
  // device at 85,000.
  const rendre = async (numero: string, remettreEnStock: boolean) =>
    enregistrerRetourTicket(
      await relire(),
      ticket,
      saisir(ligneId, 0, { series: { [ligneId]: [numero] }, remettreEnStock }),
      acte(),
    );
  expect((await rendre(un, true)).retour).toMatchObject({ montant: 85_000, series: [{ numero: un }] });
  const choix = async (numero: string) =>
    refusRetour(await relire(), ticket, saisir(ligneId, 0, { series: { [ligneId]: [numero] } }), {
      parId: AWA,
      id: acte().id,
    });
  expect([await choix(un), await choix(deux)]).toEqual([
    "Téléphone : déjà rendu à une autre caisse.",
    undefined,
  ]);
  await rendre(deux, false);
  const etats = etatNumerosSerie(await relire());
  // Both devices count as given back, but only the one returned to stock can be sold again; the
  // other stays out.
  expect([un, deux].map((numero) => etats.get(numero)?.statut)).toEqual(["stock", "sorti"]);
  expect(retourPossible(await relire(), ticket, "").rendus).toEqual(new Set([un, deux]));
});

const annulation = (commandeId: string, rendu: boolean) => ({
  commandeId,
  rendu,
  reference: "MC-001",
  libelleAcompte: "Acompte MC-001",
  mode: "especes" as const,
  motif: "Le client a renoncé",
  // The reason is stored on the cancelled lines as it stands.
  motifLigne: (motif: string) => motif,
  parId: AWA,
  valideParId: AWA,
  apres: () => {},
});

test("a returned deposit pays out only the money received, once, and credits the rest to its account", async () => {
  await ouvrirSession(AWA, 10_000, {}, tirerId("session"));
  const { _id: ngo } = await creerClient(
    { nom: "Mme Ngo", telephone: "", note: "", plafond: 0 },
    AWA,
    tirerId("client"),
  );
  // The cash and the phone payment are both money, 3,000 to give back in the mode chosen. The
  // prepaid 500 stands on the client's account and must return there.
  const { commandeId } = await commander(
    { mode: "especes", montant: 2_000 },
    { mode: "momo", montant: 1_000 },
    { mode: "ardoise", montant: 500, clientId: ngo, prepaye: true },
  );
  const ids = tirerIds();
  // Whoever never comes back to it has given back all of it.
  panneEcriture("Panne", "retour", true);
  await expect(annulerAvecAcompte(annulation(commandeId, true), ids)).rejects.toThrow("Panne");
  // Both returns are stored although the call failed: rendreAcompte hands them over in one write,
  // so the money can't go out without the credit to the account.
  expect(await lire("retour")).toHaveLength(2);
  // The same ids let acompteRecu leave out the two returns just written. It finds 3,000 and 500
  // again, and the same documents are built under the same ids. With new ids the deposit would
  // look already given back.
  await annulerAvecAcompte(annulation(commandeId, true), ids);

  const retours = await lire<Retour>("retour");
  expect(retours.map(({ mode, montant, clientId }) => [mode, montant, clientId])).toEqual([
    ["especes", 3_000, undefined],
    ["avoir", 500, ngo],
  ]);
  expect(await lire("annulation")).toHaveLength(1);
  expect(await lire("ticket")).toHaveLength(0);
  const donnees = await relire();
  // 10,000 + 2,000 - 3,000: the 1,000 received by phone also leaves as cash, since the
  // cancellation gives money back in a single mode.
  expect(bilanSession(donnees, donnees.sessions[0]!).attendues).toBe(9_000);
  expect(comptesClients(donnees).get(ngo)?.du).toBe(0);
  // Opened again after the application was killed in between, the dialog finds nothing left to pay out.
  expect(acompteRecu(donnees, commandeId).total).toBe(0);
});

test("a kept deposit becomes one sale of its amount, whatever was tried before", async () => {
  await ouvrirSession(AWA, 0, {}, tirerId("session"));
  const { commandeId } = await commander({ mode: "especes", montant: 4_000 });
  await accorderRemise(
    {
      commandeId,
      montant: 500,
      motif: "Fidélité",
      parId: AWA,
      valideParId: AWA,
      fidelite: { clientId: "client:ngo", points: 100 },
    },
    tirerId("remise"),
  );
  const ids = tirerIds();
  // Bound before the spy takes its place: calling put on the object from inside the mock would
  // call the mock again without end.
  const ecrire = baseOperations.put.bind(baseOperations);
  // Only the ticket fails, at the very end. By then the fans are cancelled and the line for the
  // kept deposit is sent, which is the state the second try has to recognise.
  vi.spyOn(baseOperations, "put").mockImplementation(((document: { _id: string }) =>
    document._id.startsWith("ticket:") ? Promise.reject(new Error("Panne")) : ecrire(document)) as never);
  await expect(annulerAvecAcompte(annulation(commandeId, false), ids)).rejects.toThrow("Panne");
  vi.restoreAllMocks();
  // The deposit line's id starts with the prefix drawn in the first try, so the loop that cancels
  // lines passes over it and sending it again adds no second one.
  await annulerAvecAcompte(annulation(commandeId, false), ids);

  const [ticket, ...autres] = await lire<Ticket>("ticket");
  expect(autres).toEqual([]);
  // Net equals gross: the 500 discount was granted on the fans and must not lower the sale of the
  // 4,000 kept.
  expect(ticket).toMatchObject({
    brut: 4_000,
    net: 4_000,
    lignes: [{ nom: "Acompte conservé · Acompte MC-001", qte: 1 }],
  });
  // Points that were given for articles go back with them.
  expect(compteFidelite(await relire(), "client:ngo")).toMatchObject({ utilises: 0, reserves: 0 });
  expect(await lire("cloture")).toHaveLength(1);
  expect(await lire("retour")).toEqual([]);
});
