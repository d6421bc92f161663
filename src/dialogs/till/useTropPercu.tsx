import { useState } from "react";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { Ticket } from "@/core/data/documents/ventes";
import { relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { estCloturee } from "@/domain/orders/commandes";
import { idTropPercu } from "@/domain/orders/retours";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { useEcriture } from "@/ui/forms/useEcriture";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { FenetreRetour } from "./FenetreRetour";

/** Gives back what bills were paid beyond their total. `fenetre` is to be drawn whatever happens to the bill meanwhile. */
export function useTropPercu() {
  const donnees = useListes();
  const role = useRole();
  const [ticket, setTicket] = useState<Ticket>();
  const { occupe, ecrire } = useEcriture();
  const ticketDe = (commandeId: string) => ticketDeCommande(donnees.tickets, commandeId).ticket;
  /** What was paid too much may still pay what comes next. */
  const ouverte = (commandeId: string) => !ticketDe(commandeId) && !estCloturee(donnees, commandeId);
  return {
    occupe,
    ouverte,
    rendable: (commandeId: string) => aDroit(role, "retour.effectuer") && !ouverte(commandeId),
    rendre: (commandeId: string) =>
      ecrire(async () => {
        // Cancelled on one device and paid on another, a bill has no ticket yet for its money to come back on.
        const emis = ticketDe(commandeId) ?? (await cloturerAvecTicket(donnees, commandeId, auteurCourant()));
        await relireDonnees();
        setTicket(emis);
      }),
    fenetre: ticket && (
      <FenetreRetour
        ticket={ticket}
        quantites={{ [idTropPercu(ticket.commandeId)]: 1 }}
        onFermer={() => setTicket(undefined)}
      />
    ),
  };
}
