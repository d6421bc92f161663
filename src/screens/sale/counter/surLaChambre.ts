/*
 * Puts the counter sale on the bill of a guest who is staying, and tells which guests may be
 * chosen for it. The cart is saved first, because the transfer works on the id of an order; the
 * counter then passes to the next sale before the data is read again. The writes run inside
 * `occuper`, which refuses a second run while one is under way and reports a failure.
 */
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { clientsPresents } from "@/dialogs/payments/clientsPresents";
import { commandesAutresModules } from "@/domain/bookings/commandesAutresModules";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";
import { estFusionnee } from "@/domain/orders/commandes";
import { porterSurLaChambre } from "@/writers/bookings/sejours";
import { enregistrerPanier, passerAuSuivant } from "./enregistrerPanier";
import { chiffresEnCours, fermerFenetre, occuper } from "./etatVente";

/** Guests on whose bill the sale may go: none when it is on one already, or is one, or follows another feature. */
export function chambresPossibles(donnees: Collections, commandeId: string | undefined) {
  const prise =
    commandeId && (commandesAutresModules(donnees).has(commandeId) || estFusionnee(donnees, commandeId));
  return prise ? [] : clientsPresents(donnees, utilisateurCourant()?.role);
}

/** The sale joins the bill that the guest pays when they leave. */
export async function mettreSurLaChambre(sejour: SejourPresent): Promise<void> {
  const { chambre, client } = sejour;
  await occuper(async () => {
    // Taken before the save and the passage to the next sale, after which the figures would no
    // longer be those of the sale that was charged.
    const montant = formaterMontant(chiffresEnCours().totaux.reste);
    const commandeId = await enregistrerPanier();
    // Neither a cart nor an open order: there is nothing to charge, and no notice is shown.
    if (!commandeId) return;
    await porterSurLaChambre(donneesLocales.getState(), commandeId, sejour, utilisateurCourant()._id);
    passerAuSuivant();
    notifier(traduire("Mis sur la chambre"), { detail: joindre(chambre, client.nom, montant) });
    await relireDonnees();
  });
  // Runs after a failure too, since `occuper` gives false instead of throwing.
  fermerFenetre();
}
