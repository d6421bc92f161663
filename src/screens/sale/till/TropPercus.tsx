import { useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import type { Ticket } from "@/core/data/documents/ventes";
import { relireDonnees } from "@/core/data/donneesLocales";
import { sommeMontants } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { auteurCourant, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreRetour } from "@/dialogs/till/FenetreRetour";
import { estCloturee } from "@/domain/orders/commandes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { idTropPercu } from "@/domain/orders/retours";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { tropPercusSession } from "@/domain/till/transactionsCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";

/** Bills for which this till, alone or with another one, took more than they came to. */
export function TropPercus({ sessionId }: { sessionId: string }) {
  const donnees = useListes();
  const role = useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur?.role);
  const [ticket, setTicket] = useState<Ticket>();
  const { occupe, ecrire } = useEcriture();
  const additions = tropPercusSession(donnees, sessionId);
  const ticketDe = (commandeId: string) => ticketDeCommande(donnees.tickets, commandeId).ticket;
  /** On an open bill, what was paid too much may still pay what comes next. */
  const rendable = (commandeId: string) =>
    aDroit(role, "retour.effectuer") && (!!ticketDe(commandeId) || estCloturee(donnees, commandeId));
  const rendre = (commandeId: string) =>
    ecrire(async () => {
      // Cancelled on one device and paid on another, a bill has no ticket yet for its money to come back on.
      const emis = ticketDe(commandeId) ?? (await cloturerAvecTicket(donnees, commandeId, auteurCourant()));
      await relireDonnees();
      setTicket(emis);
    });
  return (
    <>
      {additions.length > 0 && (
        <Encart ton="alerte">
          <p className="font-semibold">
            {traduirePluriel(
              additions.length,
              "{n} addition payée en trop · {montant} à rendre",
              "{n} additions payées en trop · {montant} à rendre",
              { montant: montantDansPhrase(sommeMontants(additions)) },
            )}
          </p>
          <ul className="mt-1.5 text-encre">
            {additions.map(({ commandeId, montant }) => (
              <li key={commandeId} className="flex min-h-10 items-center gap-3">
                <span className="min-w-0 flex-1">
                  {joindre(libelleTableCommande(donnees, commandeId), ticketDe(commandeId)?.numero)}
                </span>
                <Montant valeur={montant} className="shrink-0 font-medium" />
                {rendable(commandeId) && (
                  <Bouton taille="sm" disabled={occupe} onClick={() => rendre(commandeId)}>
                    {traduire("Rendre")}
                  </Bouton>
                )}
              </li>
            ))}
          </ul>
        </Encart>
      )}
      {ticket && (
        <FenetreRetour
          ticket={ticket}
          quantites={{ [idTropPercu(ticket.commandeId)]: 1 }}
          onFermer={() => setTicket(undefined)}
        />
      )}
    </>
  );
}
