/*
 * Prints the receipt of a customer's settlement, with the balance it left. That balance is read
 * from the customer's statement at the entry of this very settlement, not from today's account, so
 * the paper agrees with the statement even when it is printed again later.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Reglement } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketReglement } from "@/devices/tickets/ticketVente";
import { comptesClients, releveClient } from "@/domain/customers/comptesClients";

/** What the client owed right after the settlement; one just recorded may not be in the store yet. */
export function soldeApresReglement(donnees: Collections, reglement: Reglement): number {
  // Added only when its id is absent from the store: a settlement that is already there would
  // otherwise count twice in the statement.
  const connu = indexerParId(donnees.reglements).has(reglement._id);
  const reglements = connu ? donnees.reglements : [...donnees.reglements, reglement];
  const ecriture = releveClient({ ...donnees, reglements }, reglement.clientId).find(
    (une) => une.nature === "reglement" && une.reglement._id === reglement._id,
  );
  // A settlement that the statement does not list gives 0.
  return ecriture?.solde ?? 0;
}

/** `auto`: printed without anyone asking. */
export function imprimerRecuReglement(
  donnees: Collections,
  etablissement: string,
  reglement: Reglement,
  auto = false,
): Promise<void> {
  const { clientId, montant, mode, reference, caissierId, creeLe: date, nature } = reglement;
  // An empty name falls back to the generic word too, which `??` would let through.
  const client = comptesClients(donnees).get(clientId)?.client.nom || traduire("Client");
  const titre = nature ? traduire("Reçu de {client}", { client }) : traduire("Reçu d'ardoise");
  const blocs = ticketReglement({
    etablissement,
    client,
    montant,
    mode: LIBELLES_MODES[mode],
    reference,
    caissier: nomUtilisateur(donnees, caissierId),
    date,
    reste: soldeApresReglement(donnees, reglement),
    nature,
  });
  return imprimerTicket(titre, blocs, { auto });
}
