/*
 * Exercises the closing of a till against a local test database, from opening through sales,
 * refunds and cash movements to the printed report. The helpers write through the same functions
 * as the application and call `relire` whenever a later step depends on what was just stored.
 * Printing is replaced by a mock that records tickets in `imprimes`, which the tests count and
 * read. The cases cover the arithmetic of a full day, a failed write followed by a retry, and a
 * till left open from one day to the next.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Fermeture, Session } from "@/core/data/documents/caisse";
import type { ModePaiement } from "@/core/data/documents/commun";
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage, nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { POSTE_ESSAI } from "@/core/device/pageEssai";
import { type ConfigurationPoste, enregistrerPoste, oublierPoste } from "@/core/device/poste";
import { lireRapportEnAttente } from "@/devices/output/envoyerRapportCloture";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { ticketEnTexte } from "@/devices/tickets/ticketEnTexte";
import { enregistrerRetourTicket } from "@/dialogs/till/enregistrerRetourTicket";
import { stockCourant } from "@/domain/stock/niveaux";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { transactionsCaisse } from "@/domain/till/transactionsCaisse";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { mouvementConsigne } from "@/writers/stock/mouvements";
import { mouvementCaisse, ouvrirSession } from "@/writers/till/caisse";
import { autresSessionsOuvertes, cloturerCaisse } from "./cloturerCaisse";
import { comptesSession } from "./comptesSession";

/**
 * Created with `vi.hoisted` because Vitest lifts `vi.mock` above the imports; an ordinary constant
 * would not be initialised yet when the mock's factory runs.
 */
const imprimes = vi.hoisted(() => [] as { titre: string; blocs: readonly unknown[] }[]);
vi.mock("@/devices/output/imprimerTicket", () => ({
  imprimerTicket: async (titre: string, blocs: readonly unknown[]) => void imprimes.push({ titre, blocs }),
}));

const AWA = { _id: "utilisateur:awa" as const, nom: "Awa Mbarga" };
const LOT = { articleId: "article:casier", quantite: 2 };

appareilNeuf();
beforeEach(async () => {
  // Emptied in place, since the mock keeps pushing into this same array.
  imprimes.length = 0;
  const articles = [
    {
      _id: "article:riz",
      type: "article",
      nom: "Riz 5 kg",
      unite: "sac",
      actif: true,
      cout: 4_000,
    },
    {
      _id: "article:casier",
      type: "article",
      nom: "Casier",
      unite: "casier",
      actif: true,
      cout: 3_000,
      consigne: true,
    },
  ];
  for (const article of articles) await baseCatalogue.put({ ...article, creeLe: horodatage() });
});
// The last test fakes the clock and registers a device. Undoing both here keeps them from leaking
// into another test.
afterEach(() => {
  vi.useRealTimers();
  oublierPoste();
});

/**
 * Reloads the local data, then asks for the state again: a state object fetched before the load
 * would still hold the old lists.
 */
async function relire() {
  await donneesLocales.getState().charger();
  return donneesLocales.getState();
}

/**
 * Makes a complete counter sale: order, line, full payment, then closing with a ticket. Three bags
 * at 5 200 come to 15 600. The data are reread before the payment to find the open session, and
 * again before the closing so that it sees the payment.
 */
async function vendreRiz(qte: number, mode: ModePaiement, operateur?: string) {
  const commande = await ouvrirCommande("comptoir", AWA._id, 1, tirerId("commande"));
  const riz = {
    produitId: "produit:riz",
    nom: "Riz 5 kg",
    prix: 5_200,
    qte,
    station: "bar",
    composition: [{ articleId: "article:riz", quantite: 1 }],
  };
  await envoyerLignes(commande, [riz], { parId: AWA._id, prefixe: tirerId("ligne") });
  await enregistrerPaiement(
    {
      commandeId: commande._id,
      montant: 5_200 * qte,
      mode,
      operateur,
      caissierId: AWA._id,
      sessionId: sessionOuverte(await relire(), AWA._id)?._id ?? "",
    },
    undefined,
    tirerId("paiement"),
  );
  return (await cloturerAvecTicket(await relire(), commande._id, AWA._id)) as Ticket;
}

/**
 * Returns one unit whatever the ticket's quantity, so each call refunds 5 200 and puts one bag
 * back in stock. Quantities are keyed by line id, hence the search for the order's line.
 */
async function rendreRiz(ticket: Ticket, mode: "especes" | "momo") {
  const donnees = await relire();
  const ligne = donnees.lignes.find(({ commandeId }) => commandeId === ticket.commandeId);
  const saisie = { series: {}, mode, clientId: "", remettreEnStock: true, operateur: "mtn" as const };
  await enregistrerRetourTicket(
    donnees,
    ticket,
    { ...saisie, quantites: { [ligne?._id ?? ""]: 1 } },
    { id: tirerId("retour"), motif: "Défaut", parId: AWA._id, valideParId: AWA._id },
  );
}

const tiroir = (sessionId: string) => ({ sessionId, parId: AWA._id, valideParId: AWA._id });

const mouvoir = (sessionId: string, sens: "entree" | "sortie", montant: number) =>
  mouvementCaisse(
    { ...tiroir(sessionId), sens, nature: "autre", montant, motif: "Essai" },
    tirerId("mouvement_caisse"),
  );

/**
 * Rebuilds the text of the first till report printed. If none was, the block list is empty and the
 * assertions on its content fail.
 */
const rapportImprime = () => {
  const rapport = imprimes.find(({ titre }) => titre === "Rapport de caisse");
  return ticketEnTexte((rapport?.blocs ?? []) as BlocTicket[], 48);
};

test("a whole day: the drawer, the phone, the stock, the closing and its report agree to the franc", async () => {
  await ouvrirSession(AWA._id, 25_000, { mtn: 100_000 }, tirerId("session"));
  const session = sessionOuverte(await relire(), AWA._id) as Session;
  const comptant = await vendreRiz(3, "especes");
  const transfert = await vendreRiz(2, "momo", "mtn");
  await vendreRiz(1, "carte");
  await mouvoir(session._id, "entree", 10_000);
  await mouvoir(session._id, "sortie", 2_500);
  // Money comes in for the deposit while the two crates go out, so the drawer gains 6 000 and the
  // stock of crates drops to -2.
  await mouvementConsigne(
    {
      sens: "entree",
      lignes: [LOT],
      montant: 6_000,
    },
    tiroir(session._id),
    nouvelId(),
  );
  await rendreRiz(comptant, "especes");
  await rendreRiz(transfert, "momo");

  let donnees = await relire();
  const bilan = bilanSession(donnees, session);
  // Only what touches the drawer counts: float, cash sale, cash refund, the two movements and the
  // deposit, or 48 900. Mobile money and card payments are absent.
  const attendues = 25_000 + 15_600 - 5_200 + 10_000 - 2_500 + 6_000;
  // Six bags sold less two returned, over all modes: 31 200 - 10 400 = 20 800. The float,
  // movements and deposit are not takings.
  expect(bilan).toMatchObject({ attendues, encaisse: 6 * 5_200 - 2 * 5_200, nbRetours: 2 });
  // The mobile balance opens at 100 000, gains 10 400 from the sale and loses 5 200 to the refund.
  expect(comptesSession(donnees, session, {}).lignes).toMatchObject([
    { cle: "mtn", ouverture: 100_000, attendu: 105_200 },
  ]);
  // No stock was entered beforehand, so six bags sold and two returned leave -4.
  expect(stockCourant(donnees).get("article:riz")?.quantite).toBe(-6 + 2);
  expect(stockCourant(donnees).get("article:casier")?.quantite).toBe(-2);
  // Two of them may share a millisecond: their order is not told here.
  const montants = transactionsCaisse(donnees, bilan, () => "").map(({ montant }) => montant);
  // Amounts are listed without sign, so the card sale and both refunds each appear as 5 200. The
  // comparator is needed because the default sort compares numbers as text.
  expect(montants.sort((a, b) => a - b)).toEqual([2_500, 5_200, 5_200, 5_200, 6_000, 10_000, 10_400, 15_600]);

  const comptage = { comptees: attendues - 500, soldes: { mtn: 105_200 }, note: "Billet douteux" };
  // Closed twice with different counts. The first must stand: a single closing is stored, its gap
  // stays at -500 and only one report is printed.
  await cloturerCaisse(session, AWA._id, comptage);
  // Somebody who counted it as well.
  await cloturerCaisse(session, AWA._id, { ...comptage, comptees: attendues });
  const [fermeture, ...autres] = await lire<Fermeture>("fermeture");
  expect(autres).toEqual([]);
  expect(fermeture).toMatchObject({
    especesComptees: attendues - 500,
    momoSoldes: { mtn: 105_200 },
    momo: { mtn: 5_200 },
    note: "Billet douteux",
  });
  donnees = await relire();
  expect(sessionOuverte(donnees, AWA._id)).toBeUndefined();
  expect(bilanSession(donnees, session)).toMatchObject({ attendues, ecart: -500 });
  expect(imprimes).toHaveLength(1);
  // Runs of whitespace are reduced to one plain space, so neither column padding nor special
  // spaces in amounts affect the comparison.
  const rapport = rapportImprime().replace(/\s+/g, " ");
  for (const texte of ["Espèces attendues 48 900 F", "Espèces comptées 48 400 F", "Total encaissé 20 800 F"])
    expect(rapport).toContain(texte);
});

test("a closing that fails, written or not, prints nothing and can be tried again", async () => {
  await ouvrirSession(AWA._id, 1_000, {}, tirerId("session"));
  const session = sessionOuverte(await relire(), AWA._id) as Session;
  const comptage = { comptees: 1_000, soldes: {}, note: "" };
  // The two ways a write can fail: nothing stored, or the document stored and the error raised all
  // the same. Neither may print, and the stored count is 0 then 1.
  for (const ecrite of [false, true]) {
    panneEcriture("Disque plein", "fermeture", ecrite);
    await expect(cloturerCaisse(session, AWA._id, comptage)).rejects.toThrow("Disque plein");
    expect([imprimes.length, (await lire("fermeture")).length]).toEqual([0, Number(ecrite)]);
  }
  // This attempt meets the document left by the second failure. It must succeed, print once and
  // add no second closing.
  await cloturerCaisse(session, AWA._id, comptage);
  expect([imprimes.length, (await lire("fermeture")).length]).toEqual([1, 1]);
});

test("a till forgotten the day before holds up its own day only, and a manager closes it", async () => {
  enregistrerPoste({
    ...POSTE_ESSAI,
    etablissement: { ...POSTE_ESSAI.etablissement, parametres: { emailsRapport: ["awa@exemple.cm"] } },
  } as ConfigurationPoste);
  // Only `Date` is faked. Real timers keep running, so asynchronous work that relies on them does
  // not hang.
  vi.useFakeTimers({ now: Date.parse("2027-01-04T12:00:00Z"), toFake: ["Date"] });
  await ouvrirSession("utilisateur:joel", 0, {}, tirerId("session"));
  vi.setSystemTime(Date.parse("2027-01-05T12:00:00Z"));
  await ouvrirSession(AWA._id, 0, {}, tirerId("session"));
  const session = sessionOuverte(await relire(), AWA._id) as Session;
  // The till opened the day before is still open, yet it is not counted among those holding up
  // this session's day.
  expect(autresSessionsOuvertes(donneesLocales.getState(), session)).toEqual([]);
  await cloturerCaisse(session, AWA._id, { comptees: 0, soldes: {}, note: "" });
  expect(lireRapportEnAttente().map(({ jour }) => jour)).toEqual(["2027-01-05"]);
  const oubliee = sessionOuverte(await relire(), "utilisateur:joel") as Session;
  await cloturerCaisse(oubliee, AWA._id, { comptees: 0, soldes: {}, note: "" });
  // Closing the forgotten till queues the report of the day it was opened, not of the day it is
  // closed. The closing is made under another user's id than the till's cashier.
  expect(lireRapportEnAttente().map(({ jour }) => jour)).toEqual(["2027-01-04", "2027-01-05"]);
});
