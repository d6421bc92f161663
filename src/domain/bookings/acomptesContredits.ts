/*
 * Finds deposits given back by one act while another act consumed the same money, and lists them
 * per device or per till session. Orders start from their returns and are kept while the order is
 * still short of money; bookings start from their cash movement and need a payment that used the
 * deposit. Both paths feed one memoised list, which the two exported filters narrow. For a device,
 * the recent act may be the other device's, since the two conditions are tested separately.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes, sommeMontants, trierParDate } from "@/core/data/listes";
import { idAcompteRendu } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { idsReglementAcompte, type VueReservation, vueReservations } from "./reservationsTables";

interface Acte {
  creeLe: string;
  appareil?: string;
  parId?: string;
  sessionId?: string;
}

/** A deposit that one device gave back while another one, out of touch, sold what it paid for, or gave it back too. */
export interface AcompteContredit {
  /**
   * Id of the order or of the booking, depending on which path produced the entry.
   */
  cle: string;
  /** Number of what was set aside, or name of the client. */
  reference: string;
  montant: number;
  rendu: Acte;
  /**
   * Each entry carries either this or `renduAussi`, never both.
   */
  vendu?: Acte;
  renduAussi?: Acte;
}

/**
 * The return is recognised by the id of its line, which is derived from the order, so ordinary
 * returned articles don't count.
 */
const rendAcompte = ({ commandeId, lignes }: Retour): boolean =>
  lignes.some(({ ligneId }) => ligneId === idAcompteRendu(commandeId));

/** Orders that were given up with their deposit given back. */
const commandesAcompteRendu = ({ retours }: Collections): string[] => [
  ...new Set(retours.filter(rendAcompte).map(({ commandeId }) => commandeId)),
];

/** Until the client has paid again what they got. */
function deCommande(donnees: Collections, commandeId: string): AcompteContredit[] {
  const { ticket } = ticketDeCommande(donnees.tickets, commandeId);
  const siens = indexer(donnees.retours, "commandeId").get(commandeId) ?? [];
  const rendus = trierParDate(siens.filter(rendAcompte));
  const [rendu] = rendus;
  // Without a ticket the net counts as 0, so something is missing only when `paye` is below zero,
  // as after 5,000 taken and given back twice.
  const manque = (ticket?.net ?? 0) - totauxCommande(donnees, commandeId).paye;
  if (!rendu || manque <= 0) return [];
  const commun = { cle: commandeId, reference: rendu.ticketNumero, rendu };
  if (!ticket?.net) {
    // Two returns from the same device are not reported.
    const renduAussi = rendus.find(({ appareil }) => appareil !== rendu.appareil);
    return renduAussi ? [{ ...commun, montant: manque, renduAussi }] : [];
  }
  // The ticket supplies the device and cashier, but the till session comes from the last payment;
  // without one, `contreditsSession` can't match the sale.
  const paiement = trierParDate(indexer(donnees.paiements, "commandeId").get(commandeId) ?? []).at(-1);
  const { creeLe, appareil, caissierId: parId } = ticket;
  return [
    {
      ...commun,
      montant: Math.min(manque, sommeMontants(rendus)),
      vendu: { creeLe, appareil, parId, sessionId: paiement?.sessionId },
    },
  ];
}

function deReservation(donnees: Collections, reservation: VueReservation): AcompteContredit[] {
  const { _id, client, etapes, rendu: montant } = reservation;
  const ids = idsReglementAcompte(_id);
  const rendu = montant ? indexerParId(donnees.mouvementsCaisse).get(ids.rendu) : undefined;
  if (!rendu) return [];
  // Without an arrival, only the payment with the `conserve` id can prove that the deposit was
  // used.
  const arrivee = etapes.arrivee?.creeLe;
  const deduit = ({ prepaye, creeLe }: { prepaye?: boolean; creeLe: string }) =>
    prepaye && arrivee && creeLe >= arrivee;
  const paiement =
    indexerParId(donnees.paiements).get(ids.conserve) ??
    (client.clientId && indexer(donnees.paiements, "clientId").get(client.clientId)?.find(deduit));
  if (!paiement) return [];
  const { creeLe, appareil, sessionId, caissierId: parId } = paiement;
  return [{ cle: _id, reference: client.nom, montant, rendu, vendu: { creeLe, appareil, sessionId, parId } }];
}

const acomptesContredits = memoriserListes((donnees): readonly AcompteContredit[] => [
  ...commandesAcompteRendu(donnees).flatMap((id) => deCommande(donnees, id)),
  ...vueReservations(donnees).flatMap((reservation) => deReservation(donnees, reservation)),
]);

/**
 * Absent acts are dropped here so that both filters can read fields without checking.
 */
const actes = ({ rendu, vendu, renduAussi }: AcompteContredit): Acte[] =>
  [rendu, vendu, renduAussi].filter((acte) => acte !== undefined);

/** Those in which a device has had its part since an instant. */
export const contreditsAppareil = memoriserListes(
  (donnees, appareil: string, depuis: string): readonly AcompteContredit[] =>
    acomptesContredits(donnees).filter(
      (contredit) =>
        actes(contredit).some((acte) => acte.appareil === appareil) &&
        actes(contredit).some(({ creeLe }) => creeLe >= depuis),
    ),
);

/** Those that a till has given back or sold. */
export const contreditsSession = (donnees: Collections, sessionId: string): AcompteContredit[] =>
  acomptesContredits(donnees).filter((contredit) =>
    actes(contredit).some((acte) => acte.sessionId === sessionId),
  );
