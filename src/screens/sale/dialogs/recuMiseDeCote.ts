/*
 * Turns a customer order into the receipt for goods set aside, then prints it or gives it as text.
 * Both outputs go through the same builder and ticket layout, so they cannot drift apart. An order
 * without a deadline gets the local day of its creation; that default reads creeLe, which must
 * stay unpacked before echeance.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { CommandeClient, Paiement } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketEnTexte } from "@/devices/tickets/ticketEnTexte";
import { type RecuMiseDeCote, ticketMiseDeCote } from "@/devices/tickets/ticketsReservation";
import { versementsAddition } from "@/devices/tickets/versementsAddition";
import { lignesCommande, partCommande } from "@/domain/orders/partCommande";

/** `nouveaux`: payments just recorded, which the store may not show yet. */
export function recuMiseDeCote(
  donnees: Collections,
  { numero, client, creeLe, echeance = jourLocal(creeLe), commandeId }: CommandeClient,
  caissier: string,
  nouveaux: readonly Paiement[] = [],
): RecuMiseDeCote {
  // For this order alone: 2 000 gross and 1 800 net give a discount of 200 and a total of 1 800.
  const { brut, net } = partCommande(donnees, commandeId);
  return {
    numero,
    client: client.nom,
    telephone: client.telephone,
    date: creeLe,
    echeance,
    caissier,
    lignes: lignesCommande(donnees, commandeId),
    remise: brut - net,
    total: net,
    versements: versementsAddition(donnees, [commandeId], nouveaux),
  };
}

/**
 * recu[1] is the order, second argument of recuMiseDeCote: the title depends on that position.
 */
export const imprimerRecuMiseDeCote = (...recu: Parameters<typeof recuMiseDeCote>): Promise<void> =>
  imprimerTicket(
    traduire("Mise de côté {numero}", { numero: recu[1].numero }),
    ticketMiseDeCote(recuMiseDeCote(...recu)),
  );

/** The receipt to send in a message. */
export const texteRecuMiseDeCote = (...recu: Parameters<typeof recuMiseDeCote>): string =>
  ticketEnTexte(ticketMiseDeCote(recuMiseDeCote(...recu)));
