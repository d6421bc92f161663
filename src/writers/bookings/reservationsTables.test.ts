/*
 * Follows the deposit of a table reservation through the till, the client's account, the closing
 * report and the reservation, and checks that the four agree. `reserver` builds the common
 * starting point, and `chiffres` reduces the whole state to a few figures that are compared with
 * `AVANT`, `CONSERVE` or `RENDU`. Views are computed from the local store, so `charger` has to run
 * after a write before they are read. The last tests cover conflicts between tills, repeated steps
 * and the choice of the client's account.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { Client, Cloture, Ligne, Paiement, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { acompteARegler, type VueReservation, vueReservations } from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { commandesOuvertes } from "@/domain/orders/commandes";
import { bilanSession } from "@/domain/till/bilanSession";
import { calculerRapportZ } from "@/domain/till/rapportZ";
import { journal, lire } from "../baseEssai";
import { enregistrerReglement } from "../customers/clients";
import { ouvrirSession } from "../till/caisse";
import {
  clientPourAcompte,
  conserverAcompteReservation,
  creerReservation,
  enregistrerEtapeReservation,
  type FinAvecAcompte,
  modifierReservation,
  rendreAcompteReservation,
} from "./reservationsTables";

const AWA = "utilisateur:awa" as const;
const UUID = "0a1b2c3d-0000-4000-8000-000000000001";
const ID = `reservation:${UUID}`;
const SESSION = "session:0a1b2c3d-0000-4000-8000-000000000002";
const CLIENT = { nom: "Mme Ngo", telephone: "699 11 22 33" };

appareilNeuf();

/**
 * Reads the store as it was last loaded. The tests keep one reservation at a time, so the first is
 * the right one.
 */
const relue = (): VueReservation => vueReservations(donneesLocales.getState())[0] as VueReservation;

/** A table reserved with 10,000 paid in cash, by a client who had loaded 4,000 on her card before. */
async function reserver(): Promise<FinAvecAcompte> {
  await ouvrirSession(AWA, 20_000, {}, SESSION);
  // Nobody has an account yet, so one is created under the id given here.
  const clientId = await clientPourAcompte(donneesLocales.getState(), CLIENT, AWA, "client:ngo");
  const encaisse = { clientId, mode: "especes", caissierId: AWA, sessionId: SESSION } as const;
  await enregistrerReglement(
    { ...encaisse, montant: 4_000, nature: "prepaiement" },
    CLIENT.nom,
    tirerId("reglement"),
  );
  // The deposit is tied to the reservation by id before the reservation itself is written, which
  // works because that id is fixed in advance.
  const acompte = { montant: 10_000, nature: "acompte", reservationId: ID } as const;
  await enregistrerReglement({ ...encaisse, ...acompte }, CLIENT.nom, tirerId("reglement"));
  const champs = { client: { ...CLIENT, clientId }, couverts: 4, tables: [], acompte: 10_000 };
  await creerReservation({ ...champs, debut: "2025-06-14T19:00:00.000Z" }, AWA, ID);
  await charger();
  // Taken from the accounts rather than written as 10,000, so the tests settle the sum that the
  // domain code finds still open.
  const montant = acompteARegler(donneesLocales.getState(), relue());
  return { reservation: relue(), etape: "annulee", motif: "Malade", montant, parId: AWA, sessionId: SESSION };
}

/** What the till, the client's account, the closing report and the reservation say. */
async function chiffres() {
  await charger();
  const donnees = donneesLocales.getState();
  const [session] = donnees.sessions as [Session];
  const { attendues, encaisse, prepayes, sorties } = bilanSession(donnees, session);
  const z = calculerRapportZ(donnees, {
    maintenant: "2999",
    debutService: "",
    fiscalite: { tva: false, taux: 0 },
    ouvertes: { nombre: 0, montant: 0 },
  });
  const { statut, sortAcompte, rendu } = relue();
  // A client's `du` is what she owes, so a credit is a negative debt: -14,000 turns into 14,000
  // here.
  return {
    tiroir: attendues,
    encaisse,
    prepayes,
    sorties,
    credit: -(comptesClients(donnees).get(relue().client.clientId ?? "")?.du ?? 0),
    z: { ventes: z.ventes.ttc, prepaye: z.prepaye ?? 0, avances: z.avances, tickets: z.tickets.length },
    reservation: [statut, sortAcompte, rendu],
    aRegler: acompteARegler(donnees, relue()),
    enAttente: commandesOuvertes(donnees).length,
  };
}

/**
 * The drawer holds the 20,000 it opened with, plus 4,000 and 10,000 received: 34,000. Both
 * payments are advances, so the credit is 14,000 and there is no sale yet.
 */
const AVANT = {
  tiroir: 34_000,
  encaisse: 14_000,
  prepayes: 0,
  sorties: 0,
  credit: 14_000,
  aRegler: 10_000,
  z: { ventes: 0, prepaye: 0, avances: 14_000, tickets: 0 },
  reservation: ["prevue", undefined, 0],
  enAttente: 0,
};
/**
 * Keeping the deposit moves no cash. It makes a sale of 10,000 paid from the credit, which falls
 * from 14,000 to 4,000, while the advances received stay at 14,000.
 */
const CONSERVE = {
  ...AVANT,
  prepayes: 10_000,
  credit: 4_000,
  aRegler: 0,
  z: { ventes: 10_000, prepaye: 10_000, avances: 14_000, tickets: 1 },
  reservation: ["annulee", "conserve", 0],
};
/**
 * Giving it back takes 10,000 out of the drawer, from 34,000 to 24,000, and off the credit. What
 * was received stays 14,000, and the closing report shows neither sale nor ticket.
 */
const RENDU = {
  ...AVANT,
  tiroir: 24_000,
  sorties: 10_000,
  credit: 4_000,
  aRegler: 0,
  reservation: ["annulee", "rendu", 10_000],
};

const conserver = (fin: FinAvecAcompte) => conserverAcompteReservation(donneesLocales.getState(), fin);
const rendre = (fin: FinAvecAcompte) => rendreAcompteReservation(fin, AWA);

test.each([
  { sort: "kept", regler: conserver, attendu: CONSERVE },
  { sort: "given back", regler: rendre, attendu: RENDU },
])("a deposit is $sort once, whatever fails on the way", async ({ regler, attendu }) => {
  // The write fails in two ways: before anything is stored, or after everything is, when only the
  // answer is lost.
  for (const stockee of [false, true]) {
    // Both rounds use the same fixed ids, so the second needs empty databases.
    await detruireBases();
    ouvrirBases();
    const fin = await reserver();
    expect(await chiffres()).toEqual(AVANT);
    // The real method is bound before the spy replaces it; otherwise the mock would call itself.
    const ecrire = baseOperations.bulkDocs.bind(baseOperations) as (documents: unknown) => Promise<never>;
    vi.spyOn(baseOperations, "bulkDocs").mockImplementationOnce((async (documents: unknown) => {
      if (stockee) await ecrire(documents);
      throw new Error("disque plein");
    }) as never);
    await expect(regler(fin)).rejects.toThrow("disque plein");
    // Nothing or the whole result, never a part: this is what a single write for all the documents
    // gives.
    expect(await chiffres()).toEqual(stockee ? attendu : AVANT);
    // Two more tries: the first completes what is missing, if anything, and the second must change
    // nothing.
    await regler(fin);
    await regler(fin);
    expect(await chiffres()).toEqual(attendu);
  }
});

test("a deposit kept is a sale with its ticket, paid from the client's credit and never left among the parked ones", async () => {
  const fin = await reserver();
  const ticket = await conserver(fin);
  // The order, its line, the payment and the ticket all carry this key, made from the
  // reservation's id, so a repeat meets the same documents.
  const cle = `acompte-${UUID}`;
  const [ligne] = await lire<Ligne>("ligne");
  expect(ligne).toMatchObject({ _id: `ligne:${cle}:01`, produitId: "acompte:reservation", prix: 10_000 });
  expect(await lire<Paiement>("paiement")).toMatchObject([
    { _id: `paiement:${cle}`, commandeId: `commande:${cle}`, mode: "ardoise", prepaye: true },
  ]);
  expect(ticket).toMatchObject({
    _id: `ticket:commande:${cle}`,
    net: 10_000,
    client: { nom: "Mme Ngo" },
    lignes: [{ nom: "Acompte conservé · réservation de Mme Ngo" }],
    paiements: [{ libelle: "Acompte de réservation", montant: 10_000, prepaye: true }],
  });
  // The ticket handed to the caller bears the number that was stored.
  expect(await lire<Ticket>("ticket")).toMatchObject([{ numero: ticket?.numero }]);
  // The order is closed along with its sale, so it doesn't wait among the open ones.
  expect((await lire<Cloture>("cloture")).map(({ commandeId }) => commandeId)).toEqual([`commande:${cle}`]);
  // The last three entries only, since `reserver` has journaled its own before them.
  expect((await journal()).slice(-3)).toEqual([
    "paiement | 10 000 F (crédit du client) · Mme Ngo",
    "paiement | 10 000 F · Acompte conservé · réservation de Mme Ngo",
    "reservation.annulee | Mme Ngo",
  ]);
});

test("what another device did with a deposit holds: it is neither given back twice nor also kept", async () => {
  const fin = await reserver();
  // Another session is enough to play the other till: a repeat is accepted only from the session
  // that gave the money back.
  const ailleurs = { ...fin, sessionId: "session:autre" };
  await rendre(ailleurs);
  const deja = "L’acompte a déjà été rendu (autre appareil).";
  await expect(rendre(fin)).rejects.toThrow(deja);
  await expect(conserver({ ...fin, etape: "absente" })).rejects.toThrow(deja);
  expect(await lire<MouvementCaisse>("mouvement_caisse")).toMatchObject([
    { montant: 10_000, motif: "Malade", reservationId: ID, sessionId: "session:autre" },
  ]);
  // The client's own payments are stored as "reglement", so an empty list here means that the
  // deposit was not sold.
  expect(await lire("paiement")).toEqual([]);

  await detruireBases();
  ouvrirBases();
  const autre = await reserver();
  await conserver(autre);
  await expect(rendre(autre)).rejects.toThrow("L’acompte a déjà été conservé (autre appareil).");
  expect(await lire("mouvement_caisse")).toEqual([]);
});

test("a reservation is changed and followed; a step that two devices write is kept once", async () => {
  const { reservation } = await reserver();
  const { client, debut } = reservation;
  await modifierReservation(
    ID,
    { client, debut, couverts: 6, tables: ["table:1"], acompte: 0 },
    AWA,
    "reservation_modif:1",
  );
  await enregistrerEtapeReservation(reservation, "confirmee", AWA);
  await enregistrerEtapeReservation(reservation, "arrivee", AWA, { tableId: "table:1" });
  // Same reservation and same step, hence the same id: the table of the first arrival stays.
  await enregistrerEtapeReservation(reservation, "arrivee", AWA, { tableId: "table:2" });
  await charger();
  expect(relue()).toMatchObject({ couverts: 6, statut: "arrivee", tableId: "table:1" });
  // The slice stops before the arrivals, so nothing is said here about how the repeated one is
  // journaled.
  expect((await journal()).filter((entree) => entree.startsWith("reservation.")).slice(0, 3)).toEqual([
    "reservation.creation | Mme Ngo · 4 pers.",
    "reservation.modification | Mme Ngo · 6 pers.",
    "reservation.confirmee | Mme Ngo",
  ]);
});

test("a deposit goes to the account named, to the one with the same phone, or to one new account", async () => {
  const id = "client:0a1b2c3d-0000-4000-8000-000000000003";
  const pour = (client: Parameters<typeof clientPourAcompte>[1]) =>
    clientPourAcompte(donneesLocales.getState(), client, AWA, id);
  await charger();
  // Both calls offer the same id with no reload between them, and must agree on one account.
  expect([await pour(CLIENT), await pour(CLIENT)]).toEqual([id, id]);
  await charger();
  // This id matches no account, so the phone decides, once its prefix and spaces are cleaned away.
  expect(await pour({ nom: "Ngo", telephone: "+237 699112233", clientId: "client:parti" })).toBe(id);
  // An account that exists wins at once, even under another name and with no phone.
  expect(await pour({ nom: "Awa", clientId: id })).toBe(id);
  expect(await lire<Client>("client")).toMatchObject([{ telephone: "699112233", plafond: 0, note: "" }]);
});
