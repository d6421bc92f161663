import type { Collections } from "@/core/data/documents/collections";
import type { EnvoiCaisse } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { signalerEchec } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { groupeCommandes } from "@/domain/orders/commandes";
import { lignesGroupe } from "@/domain/orders/etatsLignes";
import {
  envoisEnAttenteCommandes,
  envoisRefusesARelancer,
  type IssueEnvoi,
} from "@/domain/service/envoisCaisse";
import { cloturerCommandes } from "@/writers/sales/commandes";
import { retirerEnvoiCaisse } from "@/writers/sales/envoisCaisse";
import { etatCommande, preneur } from "./etatCommande";
import { ignorerRefus, refusIgnores } from "./refusIgnores";

/** Orders of a bill that the till refused and that nobody has dealt with yet. */
export const refusAffiches = (
  donnees: Collections,
  commandeId: string,
  ignores: readonly string[],
  maintenant: number,
): IssueEnvoi[] =>
  envoisRefusesARelancer(donnees, groupeCommandes(donnees, commandeId), maintenant).filter(
    ({ envoi }) => !ignores.includes(envoi._id),
  );

/**
 * Takes the articles of a send back into the list; the next send stands in its place. `retirer`: it still waits at the
 * till and has to be withdrawn first.
 */
export async function reprendreEnvoiRefuse(envoi: EnvoiCaisse, retirer = false): Promise<void> {
  try {
    if (retirer) await retirerEnvoiCaisse(envoi, preneur()._id);
  } catch (echec) {
    return signalerEchec(echec, traduire("Commande déjà traitée par la caisse"));
  }
  // A second tap finds it already taken back.
  if (refusIgnores.getState().ids.includes(envoi._id)) return;
  ignorerRefus(envoi._id);
  const { _id: envoiId, articles = [] } = envoi;
  etatCommande.setState(({ brouillon, repris }) => ({
    brouillon: [...brouillon, ...articles],
    repris: { envoiId, demandeId: envoi.demandeId ?? repris?.demandeId },
  }));
  await relireDonnees();
}

/** Puts a refused order aside. A bill opened for it alone frees its table. */
export async function ignorerEnvoiRefuse({ _id, commandeId }: EnvoiCaisse): Promise<void> {
  ignorerRefus(_id);
  const donnees = donneesLocales.getState();
  const groupe = groupeCommandes(donnees, commandeId);
  const payee = groupe.some((id) => indexer(donnees.paiements, "commandeId").has(id));
  const attendus = envoisEnAttenteCommandes(donnees, groupe).some(({ nature }) => nature === "commande");
  const refuses = refusAffiches(donnees, commandeId, refusIgnores.getState().ids, maintenantServeur());
  const { brouillon, enEnvoi } = etatCommande.getState();
  const sert =
    lignesGroupe(donnees, commandeId).length || payee || attendus || refuses.length || brouillon.length;
  if (sert || enEnvoi.length) return;
  await cloturerCommandes(groupe, preneur()._id).catch(() => {});
  await relireDonnees();
}
