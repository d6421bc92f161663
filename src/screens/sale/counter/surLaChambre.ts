import { aDroit } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { commandesAutresModules } from "@/domain/bookings/commandesAutresModules";
import { type SejourPresent, sejoursPresents } from "@/domain/bookings/sejoursPresents";
import { estFusionnee } from "@/domain/orders/commandes";
import { porterSurLaChambre } from "@/writers/bookings/sejours";
import { enregistrerPanier } from "./enregistrerPanier";
import { chiffresVente, etatVente, fermerDialogue, occuper, vendeur } from "./etatVente";

/** Guests on whose bill the sale may go: none when it is on one already, or is one, or follows another feature. */
export function chambresPossibles(donnees: Collections, commandeId: string | undefined) {
  const { modules } = reglagesEtablissement(donnees.parametres[0]);
  if (!modules.includes("hebergement") || !aDroit(vendeur()?.role, "commande.encaisser")) return [];
  const prise =
    commandeId && (commandesAutresModules(donnees).has(commandeId) || estFusionnee(donnees, commandeId));
  return prise ? [] : sejoursPresents(donnees);
}

/** The sale joins the bill that the guest pays when they leave. */
export async function mettreSurLaChambre(sejour: SejourPresent): Promise<void> {
  const { chambre, client } = sejour;
  await occuper(async () => {
    const montant = formaterMontant(chiffresVente().totaux.reste);
    const commandeId = await enregistrerPanier();
    if (!commandeId) return;
    await porterSurLaChambre(commandeId, sejour, vendeur()._id);
    etatVente.setState({ commandeId: undefined });
    notifier(traduire("Mis sur la chambre"), { detail: joindre(chambre, client.nom, montant) });
    await relireDonnees();
  });
  fermerDialogue();
}
