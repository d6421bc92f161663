import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketReleveArdoise } from "@/devices/tickets/ticketsClient";
import { type CompteClient, montantEcriture, releveClient } from "@/domain/customers/comptesClients";
import { libelleEcritureClient } from "@/domain/customers/libelleEcritureClient";

/** The account of a client on ticket paper, for them to check. */
export function imprimerReleve(donnees: Collections, { client, du }: CompteClient): void {
  const { _id, nom, telephone } = client;
  const blocs = ticketReleveArdoise({
    etablissement: reglagesEtablissement().nom,
    client: nom,
    telephone: formaterTelephone(telephone),
    du,
    ecritures: releveClient(donnees, _id).map((ecriture) => ({
      date: ecriture.date,
      libelle: libelleEcritureClient(donnees, ecriture),
      montant: montantEcriture(ecriture),
      solde: ecriture.solde,
    })),
  });
  void imprimerTicket(traduire("Relevé {nom}", { nom }), blocs);
}
