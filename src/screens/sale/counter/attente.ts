import type { Collections } from "@/core/data/documents/collections";
import type { Commande } from "@/core/data/documents/ventes";
import { commandesAutresModules } from "@/domain/bookings/commandesAutresModules";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import {
  commandeParId,
  estCloturee,
  estFusionnee,
  TABLE_COMPTOIR,
  tableDeCommande,
} from "@/domain/orders/commandes";
import { commandesClientsSuivies } from "@/domain/orders/commandesClients";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";

/**
 * Counter sales left open that no other feature follows, and settled ones that another device had added to. Neither the
 * one on the screen nor the one just settled, whose closing may not have reached the store yet, waits for anybody.
 */
export function paniersEnAttente(donnees: Collections, courante?: string, soldee?: string): Commande[] {
  const suivies = commandesAutresModules(donnees);
  // What others added to the bill of a client who gave their order up is still to be paid.
  const promises = new Set(
    commandesClientsSuivies(donnees).flatMap(({ c, statut }) => (statut === "annulee" ? [] : c.commandeId)),
  );
  const enAttente = ({ _id }: Commande) =>
    _id !== courante &&
    tableDeCommande(donnees, _id) === TABLE_COMPTOIR &&
    (estCloturee(donnees, _id) || (_id !== soldee && !suivies.has(_id) && !promises.has(_id))) &&
    lignesActives(donnees, _id).length > 0;
  // Charged to a room: part of another bill, and open until that one is paid.
  const jointes = donnees.fusions
    .flatMap(({ commandeId }) => commandeParId(donnees, commandeId) ?? [])
    .filter(({ _id }) => !estCloturee(donnees, _id));
  return [...new Set([...additionsEnCours(donnees), ...jointes])].filter(enAttente);
}

/** Paid and not finished: the power went between the payment and its ticket, say. A stay paid ahead isn't over. */
export function attendTicket(donnees: Collections, commandeId: string): boolean {
  const { paye, reste } = totauxCommande(donnees, commandeId);
  return paye > 0 && reste === 0 && !estCloturee(donnees, commandeId) && !estFusionnee(donnees, commandeId);
}
