import type { EnvoiCaisse } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { signalerEchec } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { commandePrincipale } from "@/domain/orders/commandes";
import { retirerEnvoiCaisse } from "@/writers/service/envoisCaisse";
import { refusIgnores } from "../refusMemorises";
import { etatCommande } from "./etatCommande";

/**
 * Takes the articles of a send back into the list; the next send stands in its place. `retirer`: it still waits at the
 * till and has to be withdrawn first.
 */
export async function reprendreEnvoiRefuse(envoi: EnvoiCaisse, retirer = false): Promise<void> {
  const donnees = donneesLocales.getState();
  try {
    if (retirer) await retirerEnvoiCaisse(donnees, envoi, utilisateurCourant()._id);
  } catch (echec) {
    return void signalerEchec(echec, traduire("Commande déjà traitée par la caisse"));
  }
  // A second tap finds it already taken back.
  if (refusIgnores.magasin.getState().ids.includes(envoi._id)) return;
  refusIgnores.ajouter(envoi._id);
  const { _id: envoiId, articles = [] } = envoi;
  etatCommande.setState(({ panier, enRoute, pour, repris }) => ({
    panier: [...panier, ...articles],
    pour: panier.length || enRoute ? pour : commandePrincipale(donnees, envoi.commandeId),
    repris: { envoiId, demandeId: envoi.demandeId ?? repris?.demandeId },
  }));
  await relireDonnees();
}
