/*
 * Writes table reservations, their changes and their steps, and settles the deposit of a party
 * that doesn't come. A deposit ends in one of two ways: kept, as a sale paid from the client's
 * credit, or given back in cash. Each way has a fixed id derived from the reservation, and each
 * function looks up both ids before it writes: the opposite one stops it with an error, its own
 * means that the work was done already. Those lookups read stored operations rather than the
 * `donnees` received, which may be older.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { type ADocument, type BlocClient, cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { EtapeReservation, Reservation } from "@/core/data/documents/reservations";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { ecrireDocuments, entree, horodatage, nomAppareil } from "@/core/data/ecrireDocument";
import type { TexteStocke } from "@/core/i18n/traduire";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { nettoyerTelephone } from "@/core/settings/telephones";
import { couper } from "@/core/settings/textes";
import { texteJournalReservation } from "@/domain/bookings/messagesReservation";
import {
  type ChampsReservation,
  idsReglementAcompte,
  PRODUIT_ACOMPTE_RESERVATION,
  type VueReservation,
} from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientMemeTelephone } from "@/domain/customers/ficheClient";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { contenuTicket } from "@/domain/orders/contenuTicket";
import { creerClient } from "../customers/clients";
import { ecrireUneFois, lireOperation, sansVides } from "../ecriture";
import { creerFiche, modifierFiche } from "../fiches";
import { tirerNumero } from "../orders/cloturerAvecTicket";
import { preparerCloture, preparerCommande } from "../orders/commandes";
import { preparerLignes } from "../orders/lignes";
import { entreePaiement, idTicket } from "../orders/paiements";
import { ecrireAvecEspeces, preparerEspeces } from "../till/caisse";

export const creerReservation = (
  champs: ChampsReservation,
  parId: IdPersonne,
  id: IdDe<"reservation">,
): Promise<Reservation> =>
  creerFiche(
    "reservation",
    champs,
    entree(parId, "reservation.creation", texteJournalReservation(champs)),
    id,
  );

/**
 * The first record isn't touched: the change is a document of its own, with the complete fields
 * and a link to the reservation.
 */
export async function modifierReservation(
  reservationId: string,
  champs: ChampsReservation,
  parId: IdPersonne,
  id: IdDe<"reservation_modif">,
) {
  const recit = entree(parId, "reservation.modification", texteJournalReservation(champs));
  await modifierFiche("reservation_modif", { ...champs, reservationId }, { parId, id }, recit);
}

type Etape = EtapeReservation["etape"];
type Suites = Pick<EtapeReservation, "tableId" | "acompte" | "motif">;
type Reservee = Pick<VueReservation, "_id" | "debut" | "client">;

/**
 * One id for each reservation and step, so a step reached twice, even on two devices, aims at the
 * same document. `motif` is taken out of `suites` so that only its shortened form, at most 200
 * characters, is stored.
 */
const documentEtape = (
  { _id, debut }: Reservee,
  etape: Etape,
  parId: IdPersonne,
  { motif, ...suites }: Suites,
): ADocument<EtapeReservation> =>
  sansVides({
    _id: `reservation_etape:${_id}:${etape}`,
    type: "reservation_etape",
    reservationId: _id,
    etape,
    debut,
    ...suites,
    motif: motif && couper(motif, 200),
    parId,
  });

const entreeEtape = ({ client }: Reservee, etape: Etape, parId: IdPersonne) =>
  entree(parId, `reservation.${etape}`, client.nom);

/**
 * For steps that leave the deposit alone or need no money moved; the two functions further down
 * build the same step but write it along with the sale or the cash.
 */
export async function enregistrerEtapeReservation(
  reservation: Reservee,
  etape: Etape,
  parId: IdPersonne,
  suites: Suites = {},
) {
  const fait = documentEtape(reservation, etape, parId, suites);
  await ecrireDocuments([fait, entreeEtape(reservation, etape, parId)]);
}

/** The account that will hold a deposit: the client's own, one with the same phone, or a new one under `id`. */
export async function clientPourAcompte(
  donnees: Collections,
  { nom, telephone = "", clientId }: BlocClient,
  parId: IdPersonne,
  id: IdDe<"client">,
): Promise<string> {
  const comptes = comptesClients(donnees);
  // An id that matches no account is not used: a deposit credited there would belong to nobody.
  if (clientId && comptes.has(clientId)) return clientId;
  // Cleaned once, for the comparison as well as for the new record, so that the next search by
  // phone finds it.
  const propre = nettoyerTelephone(telephone);
  const connu = clientMemeTelephone(comptes, propre);
  if (connu) return connu._id;
  // A ceiling of 0 and an empty note: the account is opened to hold a deposit, from a name and a
  // phone alone.
  const fiche = { nom: nom.trim(), telephone: propre, note: "", plafond: 0 };
  return (await creerClient(fiche, parId, id))._id;
}

/** How a reservation with a deposit ends without its party. */
export interface FinAvecAcompte {
  reservation: VueReservation;
  etape: "absente" | "annulee";
  /**
   * Stored with the step, and also as the reason of the cash movement when the money is given
   * back.
   */
  motif: TexteStocke;
  /** What is kept, or given back. */
  montant: number;
  /**
   * Signs the documents and the journal entries, and is the cashier of the sale when the deposit
   * is kept.
   */
  parId: IdPersonne;
  /** Till that sells the deposit, or whose drawer gives it back. */
  sessionId: string;
}

/**
 * Builds the error without throwing it, for the three places that find the deposit given back
 * elsewhere.
 */
const dejaRendu = () => new Error(traduire("L’acompte a déjà été rendu (autre appareil)."));

/** The deposit as a sale to the client, paid from the credit that it made. */
async function venteAcompte(
  donnees: Collections,
  { reservation, montant, parId, sessionId }: FinAvecAcompte,
) {
  const { clientId = "", nom } = reservation.client;
  const paiementId = idsReglementAcompte(reservation._id).conserve;
  // The payment's key names the rest of the sale too: `paiement:acompte-X` leads to
  // `commande:acompte-X`, `ligne:acompte-X:01` and `ticket:commande:acompte-X`. Random ids would
  // let a second try sell the deposit again.
  const cle = cleId(paiementId);
  const commande = preparerCommande(TABLE_COMPTOIR, parId, 1, `commande:${cle}`);
  // One article priced at the whole deposit, so the order's total equals the payment and nothing
  // is left to pay.
  const article = {
    produitId: PRODUIT_ACOMPTE_RESERVATION,
    nom: traduire("Acompte conservé · réservation de {client}", { client: nom }),
    prix: montant,
    qte: 1,
    station: "reservation",
  };
  const lignes = preparerLignes(commande, [article], { parId, prefixe: `ligne:${cle}` });
  // Paid on the account and marked as prepaid, so it uses up credit and adds no cash to the
  // drawer. With 14,000 of credit, a deposit of 10,000 leaves 4,000.
  const paiement: ADocument<Paiement> = {
    _id: paiementId,
    type: "paiement",
    commandeId: commande._id,
    montant,
    mode: "ardoise",
    prepaye: true,
    clientId,
    libelle: enFrancais("Acompte de réservation"),
    caissierId: parId,
    sessionId,
  };
  // Prepared before anything is written, since the ticket must go in the same write as its sale.
  // The payment doesn't carry its time yet, so the ticket's copy is given one here.
  const ticket: ADocument<Ticket> = {
    ...contenuTicket({
      numero: await tirerNumero(donnees, idTicket(commande._id)),
      commandes: [commande._id],
      table: "",
      service: "comptoir",
      serveur: nomUtilisateur(donnees, parId),
      caissierId: parId,
      lignes,
      remise: 0,
      paiements: [{ ...paiement, creeLe: horodatage() }],
      clients: new Map([[clientId, nom]]),
      fiscalite: reglagesEtablissement(donnees.parametres[0]).fiscalite,
    }),
    _id: idTicket(commande._id),
    type: "ticket",
    client: { id: clientId, nom },
  };
  return { commande, article, lignes, paiement, ticket };
}

/**
 * Sells the deposit and ends the reservation: one write, so that neither is ever recorded without the other.
 * Nothing when another device had already sold it.
 */
export async function conserverAcompteReservation(
  donnees: Collections,
  demande: FinAvecAcompte,
): Promise<Ticket | undefined> {
  const { reservation, etape, motif, montant, parId } = demande;
  const ids = idsReglementAcompte(reservation._id);
  // Checked first: money that has left a drawer can't be sold as well.
  if (await lireOperation(ids.rendu)) throw dejaRendu();
  const fin = documentEtape(reservation, etape, parId, { acompte: "conserve", motif });
  // The sale exists already, from another device or from a first try whose answer was lost. Only
  // the end of the reservation is made sure of, and no second ticket number is drawn.
  if (await lireOperation(ids.conserve)) {
    await ecrireUneFois(fin);
    return;
  }
  const { commande, article, lignes, paiement, ticket } = await venteAcompte(donnees, demande);
  // The order is born closed; without this it would stay among the open orders although it is
  // paid.
  const cloture = preparerCloture(commande._id, parId);
  const documents = [commande, ...lignes, paiement, ticket, cloture, fin];
  // Three entries: the payment from the client's credit, the sale of the deposit under its label,
  // and the step of the reservation.
  const ecrits = await ecrireDocuments(
    documents,
    entreePaiement(paiement, { nom: reservation.client.nom }),
    entree(parId, "paiement", `${formaterMontant(montant)} · ${article.nom}`),
    entreeEtape(reservation, etape, parId),
  );
  // Looked up among the documents that the write reports, not taken from the one prepared above,
  // so the caller gets a ticket only if it was recorded.
  return ecrits.find((ecrit) => ecrit.type === "ticket");
}

/** Gives the deposit back from the drawer and ends the reservation, in one write. */
export async function rendreAcompteReservation(
  { reservation, etape, motif, montant, parId, sessionId }: FinAvecAcompte,
  valideParId: IdPersonne,
) {
  const { _id: reservationId, client } = reservation;
  const ids = idsReglementAcompte(reservationId);
  // The mirror of the check made when a deposit is kept: once sold, it can't be handed back.
  if (await lireOperation(ids.conserve))
    throw new Error(traduire("L’acompte a déjà été conservé (autre appareil)."));
  const fin = documentEtape(reservation, etape, parId, { acompte: "rendu", motif });
  const deja = await lireOperation<MouvementCaisse>(ids.rendu);
  if (deja) {
    // A first try that looked failed, from this very drawer: the money leaves it once.
    if (deja.sessionId !== sessionId || deja.appareil !== nomAppareil()) throw dejaRendu();
    // The cash is already out, so only the step is written, in case it is missing.
    await ecrireUneFois(fin);
    return;
  }
  // The movement takes the fixed id of this deposit's return, so there can be one at most,
  // whatever the drawer.
  const rendu = preparerEspeces(
    {
      sessionId,
      parId,
      valideParId,
      sens: "sortie",
      nature: "remboursement",
      montant,
      motif,
      clientId: client.clientId,
      reservationId,
    },
    ids.rendu,
  );
  const ecrits = await ecrireAvecEspeces(fin, rendu, entreeEtape(reservation, etape, parId));
  // A movement may have been stored under that id between the lookup and this write. Ours is then
  // absent from the result, and the error tells the cashier not to hand out the money.
  if (!ecrits.some(({ _id }) => _id === ids.rendu)) throw dejaRendu();
}
