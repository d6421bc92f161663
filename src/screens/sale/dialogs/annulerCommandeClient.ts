import type { IdPersonne } from "@/core/data/documents/formes";
import type { CommandeClient } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { enFrancais } from "@/core/i18n/traduire";
import { estPartagee, lignesCommande } from "@/domain/orders/partCommande";
import { cloturerCommande, suivreEmporter } from "@/writers/orders/commandes";
import { annulerLigne } from "@/writers/orders/lignes";

/**
 * A client who gave a customer order up before paying anything: its articles go back, and nothing was sold. Others may share
 * its bill, which stays open for them.
 */
export async function annulerCommandeClient(
  { _id, commandeId }: Pick<CommandeClient, "_id" | "commandeId">,
  parId: IdPersonne,
): Promise<void> {
  await donneesLocales.getState().charger();
  const donnees = donneesLocales.getState();
  for (const ligne of lignesCommande(donnees, commandeId))
    await annulerLigne(
      ligne,
      { motif: enFrancais("Commande annulée par le client"), parId, valideParId: parId },
      tirerId("annulation"),
    );
  await suivreEmporter(_id, "annule", parId);
  if (!estPartagee(donnees, commandeId)) await cloturerCommande(commandeId, parId);
}
