/*
 * Prints the account statement of one client from a fresh snapshot of the local data: the balance
 * and the entries are both taken from it, turned into ticket blocks, then sent to the ticket
 * printer.
 */
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketReleveArdoise } from "@/devices/tickets/ticketsClient";
import { comptesClients, montantEcriture, releveClient } from "@/domain/customers/comptesClients";
import { libelleEcritureClient } from "@/domain/customers/libelleEcritureClient";

/** The account of a client on ticket paper, for them to check: what they just paid is on it. */
export async function imprimerReleve(clientId: string): Promise<void> {
  // The store has to be read again before the snapshot is taken; otherwise a payment recorded a
  // moment ago could be missing from the paper.
  await relireDonnees();
  const donnees = donneesLocales.getState();
  const compte = comptesClients(donnees).get(clientId);
  // An unknown client ends the call quietly, with nothing printed and no error raised.
  if (!compte) return;
  const { nom, telephone } = compte.client;
  const blocs = ticketReleveArdoise({
    etablissement: reglagesEtablissement().nom,
    client: nom,
    telephone: formaterTelephone(telephone),
    du: compte.du,
    ecritures: releveClient(donnees, clientId).map((ecriture) => ({
      date: ecriture.date,
      libelle: libelleEcritureClient(donnees, ecriture),
      montant: montantEcriture(ecriture),
      solde: ecriture.solde,
    })),
  });
  await imprimerTicket(traduire("Relevé {nom}", { nom }), blocs);
}
