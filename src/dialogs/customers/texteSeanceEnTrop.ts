import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { comptesClients } from "@/domain/customers/comptesClients";
import type { SeanceEnTrop } from "@/domain/offers/forfaits";

/** Who still has to pay for a session that two devices took from their package. */
export const texteSeanceEnTrop = (
  donnees: Collections,
  { f: { clientId, numero }, nom, impaye }: SeanceEnTrop,
): string =>
  traduire("{client} · {prestation} : {montant} à régler, hors du forfait {numero}.", {
    client: comptesClients(donnees).get(clientId)?.client.nom ?? "?",
    prestation: nom,
    montant: montantDansPhrase(impaye),
    numero,
  });
