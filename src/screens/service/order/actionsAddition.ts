/*
 * Carries out what staff do with a bill: ask for it, discount it, join it to another, put it on a
 * room or close it. An action reads the local store, hands the write to a writer with the
 * signed-in person's id, then reloads the store before it notifies, so the screen is up to date
 * when the message appears. A writer that rejects stops the action there, without a message, and
 * the error reaches the caller. Amounts and waiting sends are looked up for the group of orders a
 * bill is made of, not just for the order on screen.
 */
import { valideEnvoisCaisse } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Commande, EnvoiCaisse, Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";
import { additionsTable } from "@/domain/orders/additionsEnCours";
import { groupeCommandes } from "@/domain/orders/commandes";
import type { FeuilleCommande } from "@/domain/orders/feuilleCommande";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import type { PartRemise } from "@/domain/orders/prixPayes";
import { routeSalle, routeTable } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { envoisEnAttenteCommandes } from "@/domain/service/envoisCaisse";
import { porterSurLaChambre } from "@/writers/bookings/sejours";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { reunirCommandes } from "@/writers/orders/commandes";
import { changerEtatsLignes } from "@/writers/orders/lignes";
import { accorderRemise } from "@/writers/orders/remises";
import { envoyerAdditionCaisse } from "@/writers/service/envoisCaisse";

/**
 * Changes the state of the lines in one call, then reloads the store; no message is shown.
 */
export async function marquerServies(lignes: readonly Ligne[]): Promise<void> {
  const ids = lignes.map(({ _id }) => _id);
  await changerEtatsLignes(ids, "servie", utilisateurCourant()._id);
  await relireDonnees();
}

/** What waits at the till for a bill. */
export const envoisAddition = (donnees: Collections, commandeId: string): EnvoiCaisse[] =>
  envoisEnAttenteCommandes(donnees, groupeCommandes(donnees, commandeId));

/** Whether the signed-in person has an order of this bill to accept or refuse before it ends. */
export const commandeAValider = (donnees: Collections, commandeId: string): boolean =>
  valideEnvoisCaisse(utilisateurCourant().role) &&
  envoisAddition(donnees, commandeId).some(({ nature }) => nature === "commande");

/**
 * Sends the net of the bill, not what is left: for 5,150 with 1,000 already paid, the till
 * receives 5,150. A new id is drawn on each call, so a repeated call is another request; the
 * button prevents this by staying disabled while one waits.
 */
export async function demanderAddition(commande: Commande, table: string): Promise<void> {
  const { net } = totauxCommande(donneesLocales.getState(), commande._id);
  await envoyerAdditionCaisse(commande, net, utilisateurCourant()._id, tirerId("envoi_caisse"));
  await relireDonnees();
  notifier(traduire("Addition demandée à la caisse"), {
    detail: traduire("{table} · la caisse l’imprime et vous la remet", { table }),
  });
}

/**
 * `valideParId` is the person who approved the discount. The one who enters it is not part of this
 * type: it is taken from the session.
 */
interface RemiseAddition extends PartRemise {
  commandeId: string;
  motif: string;
  valideParId: IdPersonne;
}

/** `id`: one for each discount that somebody sets about, so that a second try doubles nothing. */
export async function appliquerRemiseAddition(
  { montant, motif, ...remise }: RemiseAddition,
  id: IdDe<"remise">,
): Promise<void> {
  // Nothing is written or announced for a zero or negative amount, yet the promise resolves, so
  // the window that called closes as usual.
  if (montant <= 0) return;
  // The discount is granted on the whole group, so it also covers orders that were joined to this
  // bill.
  const commandes = groupeCommandes(donneesLocales.getState(), remise.commandeId);
  // `id` comes from the caller and not from here: drawing it in this function would turn a retry
  // into a second discount.
  await accorderRemise({ ...remise, commandes, montant, motif, parId: utilisateurCourant()._id }, id);
  await relireDonnees();
  notifier(traduire("Remise appliquée"), {
    detail: `${formaterMontant(montant)} · ${traduireStocke(motif)}`,
  });
}

/** Closes a bill with nothing left to pay. False when something was added to it meanwhile. */
export async function libererTable({ _id }: Commande, table: string): Promise<boolean> {
  // The check and the closing work on this same snapshot.
  const donnees = donneesLocales.getState();
  if (totauxCommande(donnees, _id).reste > 0) return false;
  // A bill can close without a ticket, as when its only line was cancelled. One that was fully
  // discounted still gets a ticket, so the message has two forms.
  const ticket = await cloturerAvecTicket(donnees, _id, utilisateurCourant()._id);
  await relireDonnees();
  notifier(traduire("Table libérée"), {
    detail: ticket
      ? traduire("{table} · ticket {numero}", { table, numero: ticket.numero })
      : traduire("{table} · aucun montant à payer", { table }),
  });
  return true;
}

/**
 * `choisie` is absorbed and `dans` remains; swapping them changes which bill survives.
 */
export async function reunirAdditions(choisie: Commande, dans: Commande, table: string): Promise<void> {
  const donnees = donneesLocales.getState();
  // Named before the merge, while the bill still stands on its own table. For a bill of T2 joining
  // T1, the detail reads "T2 → T1".
  const source = libelleTableCommande(donnees, choisie._id);
  const reunion = { commandeId: choisie._id, dans: dans._id, detail: `${source} → ${table}` };
  await reunirCommandes(donnees, reunion, utilisateurCourant()._id);
  await relireDonnees();
  notifier(traduire("Additions réunies"), {
    detail: traduire("L'addition de {source} rejoint {table}", { source, table }),
  });
}

/** The bill of the table is paid with that of a guest, when they leave. */
export async function mettreSurLaChambre(
  { _id }: Commande,
  table: string,
  sejour: SejourPresent,
): Promise<void> {
  const donnees = donneesLocales.getState();
  // Taken before the write, so the message tells the amount that went to the room.
  const reste = formaterMontant(totauxCommande(donnees, _id).reste);
  await porterSurLaChambre(donnees, _id, sejour, utilisateurCourant()._id);
  await relireDonnees();
  const { chambre, client } = sejour;
  notifier(traduire("Mis sur la chambre"), { detail: joindre(`${table} → ${chambre}`, client.nom, reste) });
}

/** Where a bill that is settled leaves its cashier: with the next bill of the table, when there is one. */
export function routeApresReglement(feuille: FeuilleCommande, commandeId: string): string {
  const { table, tableId } = feuille;
  // The settled bill is left out by id, since the store may still list it. Without a table there
  // is no next bill to look for, and the route leads back to the room.
  const autre =
    table && additionsTable(donneesLocales.getState(), tableId).some(({ _id }) => _id !== commandeId);
  return autre ? routeTable(tableId) : routeSalle(feuille);
}
