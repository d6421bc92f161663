import type { Collections } from "@/core/data/documents/collections";
import type { Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes, sommeMontants, trierParDate } from "@/core/data/listes";
import { idAcompteRendu } from "@/domain/orders/retours";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { idsReglementAcompte, type VueReservation, vueReservations } from "./reservationsTables";

interface Acte {
  creeLe: string;
  appareil?: string;
  parId?: string;
  sessionId?: string;
}

/** A deposit that one device gave back while another one, out of touch, completed the sale that it paid. */
export interface AcompteContredit {
  cle: string;
  /** Number of what was set aside, or name of the client. */
  reference: string;
  montant: number;
  rendu: Acte;
  vendu: Acte;
}

const rendAcompte = ({ commandeId, lignes }: Retour): boolean =>
  lignes.some(({ ligneId }) => ligneId === idAcompteRendu(commandeId));

/** Orders that were given up with their deposit given back. */
const commandesAcompteRendu = ({ retours }: Collections): string[] => [
  ...new Set(retours.filter(rendAcompte).map(({ commandeId }) => commandeId)),
];

function deCommande(donnees: Collections, commandeId: string): AcompteContredit[] {
  const { ticket } = ticketDeCommande(donnees.tickets, commandeId);
  const siens = indexer(donnees.retours, "commandeId").get(commandeId) ?? [];
  const rendus = trierParDate(siens.filter(rendAcompte));
  const [rendu] = rendus;
  if (!ticket?.net || !rendu) return [];
  const paiement = trierParDate(indexer(donnees.paiements, "commandeId").get(commandeId) ?? []).at(-1);
  const { creeLe, appareil, caissierId: parId } = ticket;
  return [
    {
      cle: commandeId,
      reference: rendu.ticketNumero,
      montant: sommeMontants(rendus),
      rendu,
      vendu: { creeLe, appareil, parId, sessionId: paiement?.sessionId },
    },
  ];
}

function deReservation(donnees: Collections, reservation: VueReservation): AcompteContredit[] {
  const { _id, client, etapes, rendu: montant } = reservation;
  const ids = idsReglementAcompte(_id);
  const rendu = montant ? indexerParId(donnees.mouvementsCaisse).get(ids.rendu) : undefined;
  if (!rendu) return [];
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

/** Those in which a device has had its part since an instant. */
export const contreditsAppareil = memoriserListes(
  (donnees, appareil: string, depuis: string): readonly AcompteContredit[] =>
    acomptesContredits(donnees).filter(
      ({ rendu, vendu }) =>
        [rendu, vendu].some((acte) => acte.appareil === appareil) &&
        (rendu.creeLe >= depuis || vendu.creeLe >= depuis),
    ),
);

/** Those that a till has given back or sold. */
export const contreditsSession = (donnees: Collections, sessionId: string): AcompteContredit[] =>
  acomptesContredits(donnees).filter(({ rendu, vendu }) =>
    [rendu, vendu].some((acte) => acte.sessionId === sessionId),
  );
