/*
 * Plays two devices, caisse and terrasse, which act on the same money before they have heard from
 * each other, then checks what both of them report. Each test opens a till on both, copies a
 * shared starting point across, and lets the two diverge. There is one current device at a time,
 * the last one opened, and writes go to it, so the order of the calls to sur decides who does
 * what. Some tests stop at the reported contradictions, while others also let the devices settle
 * and check the accounts.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import {
  type AppareilEssai,
  ouvrirAppareil,
  repliquerAppareils,
  viderAppareils,
} from "@/core/data/appareilEssai";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { contreditsAppareil, contreditsSession } from "@/domain/bookings/acomptesContredits";
import { comptesEvenement, evenementsSuivis } from "@/domain/bookings/evenements";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { commandesClientsSuivies } from "@/domain/orders/commandesClients";
import { avancesClients } from "@/domain/orders/compteAddition";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { alignerVentes } from "@/writers/bookings/dossiers";
import {
  confirmerEvenement,
  creerEvenement,
  etapeEvenement,
  modifierEvenement,
  terminerEvenement,
} from "@/writers/bookings/evenements";
import {
  creerReservation,
  enregistrerEtapeReservation,
  rendreAcompteReservation,
} from "@/writers/bookings/reservationsTables";
import { enregistrerReglement } from "@/writers/customers/clients";
import { classerEvinces } from "@/writers/evinces";
import { cloturerAvecTicket, tirerNumero } from "@/writers/orders/cloturerAvecTicket";
import { creerCommandeClient, ouvrirCommande, suivreEmporter } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { ouvrirSession } from "@/writers/till/caisse";
import { annulerAvecAcompte, tirerIds } from "./annulerAvecAcompte";
import { enregistrerRetourTicket } from "./enregistrerRetourTicket";

const AWA = "utilisateur:awa";
/**
 * Keyed by device name, so that a helper can find the session that belongs to the device it is on.
 */
const SESSIONS = { caisse: "session:caisse", terrasse: "session:terrasse" } as const;
const CLIENT = { nom: "Mme Ngo", telephone: "", clientId: "client:ngo" };

const FICHE = { numero: "MC-007", mode: "retrait", client: { nom: "Mme Ngo" }, parId: AWA } as const;

/**
 * The common part of a cancellation. Each test adds the order, whether the deposit is handed back,
 * and what to do afterwards.
 */
const RENONCE = {
  reference: "MC-007",
  libelleAcompte: "Acompte",
  mode: "especes",
  motif: "Renonce",
  motifLigne: (motif: string) => motif,
  parId: "utilisateur:caisse",
  valideParId: AWA,
} as const;
/**
 * The dates lie far ahead so that the event is still to come when the tests run. They ask for
 * events from 1 June 2099, before this one starts.
 */
const FETE = {
  numero: "EV-001",
  titre: "Fête",
  nature: "autre",
  client: { nom: "Mme Ngo" },
  salleId: "ressource:salle",
  debut: "2099-06-20T14:00:00.000Z",
  fin: "2099-06-20T22:00:00.000Z",
  montage: 0,
  demontage: 0,
  echeancier: [],
};

// The devices outlive a test, and fixed ids such as evenement:1 are used again by the next one.
afterEach(viderAppareils);

/**
 * Makes a device the current one, loads its data and returns the state as it then stands.
 */
async function sur(appareil: AppareilEssai) {
  ouvrirAppareil(appareil);
  await charger();
  return donneesLocales.getState();
}

/**
 * Leaves terrasse as the current device, which is why each test goes back to caisse right after
 * it.
 */
async function ouvrirCaisses() {
  for (const appareil of ["caisse", "terrasse"] as const) {
    await sur(appareil);
    await ouvrirSession(`utilisateur:${appareil}`, 50_000, {}, SESSIONS[appareil]);
  }
}

/** As each device does when it has received something. */
async function accorder() {
  // caisse takes a second turn because its first comes before terrasse has written anything in its
  // own.
  for (const appareil of ["caisse", "terrasse", "caisse"] as const) {
    await repliquerAppareils();
    await sur(appareil);
    await classerEvinces();
    // The state is read again here so that it includes what classerEvinces may have written.
    await alignerVentes(await sur(appareil));
  }
  // Passes on what the last turn wrote on caisse.
  await repliquerAppareils();
}

/** What each till, and each device, hears of it once they have met. */
async function dits() {
  // Replicates first, so a test can call it straight after the devices have diverged. Nothing is
  // settled here, just read.
  await repliquerAppareils();
  const lus = [];
  for (const appareil of ["caisse", "terrasse"] as const) {
    const donnees = await sur(appareil);
    // Each contradiction becomes a short text: "MC-007 4000 caisse terrasse" means 4 000 given
    // back on caisse for something sold on terrasse. Without a sale, the last part names the other
    // device that gave it back too, followed by "aussi".
    for (const contredits of [
      contreditsSession(donnees, SESSIONS[appareil]),
      contreditsAppareil(donnees, appareil, "2000"),
    ])
      lus.push(
        contredits.map(({ reference, montant, rendu, vendu, renduAussi }) =>
          [reference, montant, rendu.appareil, vendu?.appareil ?? `${renduAussi?.appareil} aussi`].join(" "),
        ),
      );
  }
  // Four lists: the session and the device for caisse, then the same for terrasse. Hence the
  // Array(4) in the expectations.
  return lus;
}

// The item costs 10 000, paid as 4 000 on caisse and 6 000 on terrasse. Handing back the 4 000
// leaves 6 000 paid, so 4 000 is owed. Keeping it leaves nothing owed and nothing to report.
test.each([
  { rendu: true, reste: 4_000, dit: ["MC-007 4000 caisse terrasse"] },
  { rendu: false, reste: 0, dit: [] },
])(
  "a layaway sold on one device while another gave it up is sold, and what went back of its deposit is owed (%o)",
  async ({ rendu, reste, dit }) => {
    await ouvrirCaisses();
    await sur("caisse");
    const { _id: commandeId } = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
    const composition = [{ articleId: "article:pagne", quantite: 1 }];
    const pagne = {
      produitId: "produit:pagne",
      nom: "Pagne",
      prix: 10_000,
      qte: 1,
      station: "",
      composition,
    };
    await envoyerLignes({ _id: commandeId, tableId: "comptoir" }, [pagne], {
      parId: AWA,
      prefixe: tirerId("ligne"),
    });
    await creerCommandeClient({ ...FICHE, commandeId });
    // Writes on the current device, whichever session it is given, so the caller must have opened
    // the matching one.
    const verser = (montant: number, sessionId: string) =>
      enregistrerPaiement(
        { commandeId, montant, mode: "especes", caissierId: AWA, sessionId },
        { nom: "" },
        tirerId("paiement"),
      );
    await verser(4_000, SESSIONS.caisse);
    await repliquerAppareils();

    // terrasse knows the order and its deposit from the replication just above, and can therefore
    // take the rest and close the sale.
    await sur("terrasse");
    await verser(6_000, SESSIONS.terrasse);
    await cloturerAvecTicket(await sur("terrasse"), commandeId, AWA);
    // The numbers of the tills differ.
    await tirerNumero(await sur("caisse"), "");
    const apres = () => suivreEmporter(`commande_client:${commandeId}`, "annule", AWA);
    // Nothing has been replicated since the sale, so caisse gives up an order that it does not
    // know to be sold.
    await annulerAvecAcompte({ ...RENONCE, commandeId, rendu, apres }, tirerIds());
    expect(await dits()).toEqual(Array(4).fill(dit));
    await accorder();
    const donnees = await sur("caisse");
    expect(commandesClientsSuivies(donnees)).toMatchObject([{ statut: "remise", net: 10_000, reste }]);
    expect(totauxCommande(donnees, commandeId).enTrop).toBe(0);
    // The cloth has to count as used exactly once, although one device sold it and the other
    // cancelled it.
    expect(lignesActives(donnees, commandeId).flatMap(({ conso = [] }) => conso)).toEqual(composition);
    // accorder and the read above leave caisse current, which matches this session. Once the
    // missing 4 000 is paid, the contradiction is no longer reported.
    if (reste) await verser(reste, SESSIONS.caisse);
    expect(await dits()).toEqual(Array(4).fill([]));
  },
);

test.each([
  {
    cas: "kept on one device pays once for what took place on another",
    rendu: false,
    comptes: { total: 10_500, paye: 10_500 },
    vendu: 10_500,
  },
  {
    cas: "given back after its sale leaves nothing to pay for what another device had added",
    rendu: true,
    comptes: { total: 0, paye: 0 },
    vendu: 10_500,
  },
])("the money of an event $cas", async ({ rendu, comptes, vendu }) => {
  await ouvrirCaisses();
  await sur("caisse");
  // When the money is kept, 10 500 is paid for a line of 5 000. The 5 500 above the price must end
  // up in the total, not as an overpayment. When it is given back, price and payment are both 10
  // 500.
  const lignes = [{ nom: "Sono", prix: rendu ? 10_500 : 5_000, qte: 1 }];
  await creerEvenement({ ...FETE, lignes }, AWA, "evenement:1");
  // Reads the current device without switching to it, so the result depends on the last call to
  // sur.
  const suivi = async () => evenementsSuivis(donneesLocales.getState(), "2099-06-01")[0]!;
  await sur("caisse");
  const commandeId = await confirmerEvenement(await suivi(), AWA, AWA);
  const argent = { commandeId, montant: 10_500, mode: "especes", caissierId: AWA } as const;
  await enregistrerPaiement({ ...argent, sessionId: SESSIONS.caisse }, { nom: "" }, tirerId("paiement"));
  await repliquerAppareils();

  const donnees = await sur("terrasse");
  const avant = await suivi();
  // The devices part here: terrasse either doubles the lines, from 10 500 to 21 000, or ends the
  // event, and caisse hears of neither before it cancels.
  if (rendu)
    await modifierEvenement(avant._id, { avant, apres: { ...avant, lignes: [...lignes, ...lignes] } }, AWA);
  else await terminerEvenement(donnees, avant, AWA);
  await tirerNumero(await sur("caisse"), "");
  // The power went before the event was told to be over.
  if (rendu) await cloturerAvecTicket(await sur("caisse"), commandeId, AWA);
  // Read while caisse is current, so it lacks what terrasse has just changed.
  const evenement = await suivi();
  await annulerAvecAcompte(
    {
      ...RENONCE,
      commandeId,
      rendu,
      apres: () => etapeEvenement(evenement, { etape: "annule", parId: AWA }),
    },
    tirerIds(),
  );
  await accorder();
  for (const appareil of ["caisse", "terrasse"] as const) {
    const lues = await sur(appareil);
    expect(comptesEvenement(lues, await suivi())).toMatchObject({ ...comptes, reste: 0, tropPercu: 0 });
    // A ticket marked as the double of another counts as 0, so the sale is added up once even if
    // both devices made a ticket for it.
    expect(sommeDe(lues.tickets, ({ doublonDe, net }) => (doublonDe ? 0 : net))).toBe(vendu);
    expect(avancesClients(lues)).toBe(0);
  }
});

test("what two tills have both given back of an event is asked of the client, and has its ticket once it is paid", async () => {
  await ouvrirCaisses();
  await sur("caisse");
  const lignes = [10_000, 5_000].map((prix) => ({ nom: `Salle à ${prix}`, prix, qte: 1 }));
  await creerEvenement({ ...FETE, lignes }, AWA, "evenement:1");
  // Unlike the helper of the same name in the test above, this one also makes the given device
  // current.
  const suivi = async (appareil: AppareilEssai) => evenementsSuivis(await sur(appareil), "2099-06-01")[0]!;
  const commandeId = await confirmerEvenement(await suivi("caisse"), AWA, AWA);
  const payer = (montant: number) =>
    enregistrerPaiement(
      { commandeId, montant, mode: "especes", caissierId: AWA, sessionId: SESSIONS.caisse },
      { nom: "" },
      tirerId("paiement"),
    );
  await payer(15_000);
  await terminerEvenement(await sur("caisse"), await suivi("caisse"), AWA);
  await repliquerAppareils();
  // No replication happens between the two turns, so terrasse still finds the 5 000 line active
  // and gives it back a second time.
  for (const appareil of ["caisse", "terrasse"] as const) {
    const donnees = await sur(appareil);
    const [ticket] = donnees.tickets;
    const rendue = lignesActives(donnees, commandeId).find(({ prix }) => prix === 5_000)!;
    const saisie = { quantites: { [rendue._id]: 1 }, series: {}, clientId: "", remettreEnStock: false };
    // A new id on each device keeps the two returns as separate documents when they meet.
    const acte = { id: tirerId("retour"), motif: "", parId: AWA, valideParId: AWA } as const;
    await enregistrerRetourTicket(donnees, ticket!, { ...saisie, mode: "especes" }, acte);
  }
  await accorder();
  // Of the 15 000 paid, 5 000 went back twice, which leaves 5 000 against the 10 000 still sold.
  // caisse comes last so that the payment below is written on the device that owns its session.
  for (const appareil of ["terrasse", "caisse"] as const)
    expect(comptesEvenement(await sur(appareil), await suivi(appareil))).toMatchObject({ reste: 5_000 });

  await payer(5_000);
  await cloturerAvecTicket(await sur("caisse"), commandeId, AWA);
  const donnees = await sur("caisse");
  expect(comptesEvenement(donnees, await suivi("caisse"))).toMatchObject({ reste: 0, tropPercu: 0 });
  // The first ticket keeps its 15 000, and the late payment gets one of its own for 5 000.
  expect([donnees.tickets.map(({ net }) => net), avancesClients(donnees)]).toEqual([[15_000, 5_000], 0]);
});

// No sale takes place here, so each contradiction names the second device that gave the money
// back.
test("a deposit that two devices gave back is told on both", async () => {
  await ouvrirCaisses();
  await sur("caisse");
  const { _id: commandeId } = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  const argent = { commandeId, montant: 4_000, mode: "especes", caissierId: AWA } as const;
  await enregistrerPaiement({ ...argent, sessionId: SESSIONS.caisse }, { nom: "" }, tirerId("paiement"));
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    await sur(appareil);
    // The person differs from one device to the other, while the order and the amount stay the
    // same.
    const annulation = { ...RENONCE, commandeId, rendu: true, parId: `utilisateur:${appareil}` } as const;
    await annulerAvecAcompte({ ...annulation, apres: () => {} }, tirerIds());
  }
  expect(await dits()).toEqual(Array(4).fill(["MC-007 4000 caisse terrasse aussi"]));
});

test("so is the deposit of a table given back by one till and taken off the bill by another", async () => {
  await ouvrirCaisses();
  await sur("caisse");
  // Chosen beforehand because the deposit is recorded before the reservation that it points to.
  const id = "reservation:0a1b2c3d-0000-4000-8000-000000000001";
  const { clientId } = CLIENT;
  const argent = { clientId, montant: 5_000, caissierId: AWA } as const;
  const acompte = { ...argent, mode: "especes", nature: "acompte", reservationId: id } as const;
  await enregistrerReglement({ ...acompte, sessionId: SESSIONS.caisse }, CLIENT.nom, tirerId("reglement"));
  const debut = "2027-06-14T19:00:00.000Z";
  await creerReservation({ client: CLIENT, debut, couverts: 2, tables: [], acompte: 5_000 }, AWA, id);
  await repliquerAppareils();

  const ici = async (appareil: AppareilEssai) => vueReservations(await sur(appareil))[0]!;
  // terrasse seats the guests and takes the 5 000 off their bill as a prepaid amount.
  await enregistrerEtapeReservation(await ici("terrasse"), "arrivee", AWA, { tableId: "table:1" });
  const deduit = { ...argent, commandeId: tirerId("commande"), mode: "ardoise", prepaye: true } as const;
  await enregistrerPaiement({ ...deduit, sessionId: SESSIONS.terrasse }, CLIENT, tirerId("paiement"));
  const fin = { etape: "annulee", motif: "Malade", montant: 5_000, parId: AWA } as const;
  // caisse still holds the reservation as it was before the arrival, so it can cancel it and hand
  // back the same 5 000.
  const reservation = await ici("caisse");
  await rendreAcompteReservation({ ...fin, reservation, sessionId: SESSIONS.caisse }, AWA);
  // The reference is the client's name here, where the orders above gave their number.
  expect(await dits()).toEqual(Array(4).fill(["Mme Ngo 5000 caisse terrasse"]));
});
