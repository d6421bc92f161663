/*
 * Carries out three steps of a counter, takeaway or delivery order: leaving with a courier, being
 * handed over, and being cancelled. Each action works out the order's current state from the local
 * data with commandeComptoir, writes to lines and bill, and only then records the step with
 * suivreEmporter. The notification and the reload come last, so a write that fails announces
 * nothing.
 */
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Emporter, ModeEmporter } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import {
  type CommandeComptoir,
  commandeComptoir,
  peutAnnuler,
  peutRemettre,
} from "@/domain/orders/commandesComptoir";
import { libelleNumeroDuJour } from "@/domain/orders/emporter";
import { sePrepare } from "@/domain/orders/etatsLignes";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { cloturerCommande, suivreEmporter } from "@/writers/orders/commandes";
import { annulerLigne, changerEtatLigne } from "@/writers/orders/lignes";

/**
 * Keyed by every mode, so a new ModeEmporter needs its message here before the code compiles.
 */
const REMISES: Readonly<Record<ModeEmporter, string>> = {
  livraison: traduire("Commande livrée"),
  comptoir: traduire("Commande servie"),
  emporter: traduire("Commande remise au client"),
};

/** What has left is no longer ready to be fetched at the stations. */
async function marquerParties({ lignes }: CommandeComptoir, parId: IdPersonne): Promise<void> {
  // Lines already served or cancelled are skipped, so a second run after a failure only writes
  // those that remain.
  for (const ligne of lignes)
    if (sePrepare(ligne) && ligne.statut !== "annulee" && ligne.statut !== "servie")
      await changerEtatLigne(ligne._id, "servie", parId);
}

export async function partirEnLivraison(
  emporter: Emporter,
  livreur: string,
  parId: IdPersonne,
): Promise<void> {
  // The bill isn't touched here: a delivery may be paid at the door, and remettreCommande closes
  // it.
  await marquerParties(commandeComptoir(donneesLocales.getState(), emporter), parId);
  await suivreEmporter(emporter._id, "depart", parId, livreur);
  notifier(traduire("Commande en livraison"), {
    detail: `${libelleNumeroDuJour(emporter)} · ${livreur}`,
  });
  await relireDonnees();
}

/** The customer has the order. The step comes last: a failure leaves the card, whose button completes what is missing. */
export async function remettreCommande(emporter: Emporter, parId: IdPersonne): Promise<void> {
  const donnees = donneesLocales.getState();
  const suivie = commandeComptoir(donnees, emporter);
  const { commande, cloturee } = suivie;
  if (!peutRemettre(suivie)) return;
  // A bill that is already closed is left as it is, so pressing again after a later write failed
  // doesn't close it twice.
  if (commande && !cloturee) await cloturerAvecTicket(donnees, commande._id, parId);
  await marquerParties(suivie, parId);
  await suivreEmporter(emporter._id, "remis", parId);
  notifier(REMISES[emporter.mode], { detail: libelleNumeroDuJour(emporter) });
  await relireDonnees();
}

export async function annulerCommandeEmporter(emporter: Emporter, parId: IdPersonne): Promise<void> {
  const suivie = commandeComptoir(donneesLocales.getState(), emporter);
  const { commande, lignes } = suivie;
  // Articles may have been sent from another device a moment ago.
  if (!peutAnnuler(suivie)) return;
  // Lines cancelled earlier are skipped, so a repeated attempt carries on where the last one
  // stopped.
  for (const { statut, ...ligne } of lignes)
    if (statut !== "annulee")
      await annulerLigne(
        ligne,
        { motif: enFrancais("Commande annulée"), parId, valideParId: parId },
        tirerId("annulation"),
      );
  // Closed directly, not through cloturerAvecTicket as on handing over.
  if (commande) await cloturerCommande(commande._id, parId);
  // Recorded after lines and bill, so a failure before this point leaves the order without its
  // "annule" step.
  await suivreEmporter(emporter._id, "annule", parId);
  notifier(traduire("Commande annulée"), { detail: libelleNumeroDuJour(emporter) });
  await relireDonnees();
}
