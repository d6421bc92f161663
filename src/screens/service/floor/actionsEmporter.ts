import type { Emporter, ModeEmporter } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { commandeComptoir, peutAnnuler, peutRemettre } from "@/domain/orders/commandesComptoir";
import { libelleNumeroDuJour } from "@/domain/orders/emporter";
import { cloturerAvecTicket } from "@/writers/sales/cloturerAvecTicket";
import { cloturerCommande, suivreEmporter } from "@/writers/sales/commandes";
import { annulerLigne } from "@/writers/sales/lignes";

const REMISES: Readonly<Record<ModeEmporter, string>> = {
  livraison: traduire("Commande livrée"),
  comptoir: traduire("Commande servie"),
  emporter: traduire("Commande remise au client"),
};

/**
 * The customer has the order. Its bill is closed first: a failure leaves the card, whose button then completes what is
 * missing.
 */
export async function remettreCommande(emporter: Emporter, parId: string): Promise<void> {
  const donnees = donneesLocales.getState();
  const suivie = commandeComptoir(donnees, emporter);
  const { commande, cloturee } = suivie;
  if (!peutRemettre(suivie)) return;
  if (commande && !cloturee) await cloturerAvecTicket(donnees, commande._id, parId);
  await suivreEmporter(emporter._id, "remis", parId);
  notifier(REMISES[emporter.mode], { detail: libelleNumeroDuJour(emporter) });
  await relireDonnees();
}

export async function annulerCommandeEmporter(emporter: Emporter, parId: string): Promise<void> {
  const suivie = commandeComptoir(donneesLocales.getState(), emporter);
  const { commande, lignes } = suivie;
  // Articles may have been sent from another device a moment ago.
  if (!peutAnnuler(suivie)) return;
  for (const { statut, ...ligne } of lignes)
    if (statut !== "annulee") await annulerLigne(ligne, traduire("Commande annulée"), parId, parId);
  if (commande) await cloturerCommande(commande._id, parId);
  await suivreEmporter(emporter._id, "annule", parId);
  notifier(traduire("Commande annulée"), { detail: libelleNumeroDuJour(emporter) });
  await relireDonnees();
}
