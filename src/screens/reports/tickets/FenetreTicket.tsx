/*
 * Shows one receipt in a side panel, with the actions that apply to it. The preview is built by
 * ticketCaisse from the ticket, the current settings and the cashier's name, and that same name
 * goes into the reprint and the WhatsApp text. Reprinting and sending are handled here, while the
 * invoice, the delivery note, the return and closing are left to the parent through callbacks. The
 * return button exists only when its callback is given.
 */
import { FileText, Printer, ReceiptText, Truck, Undo2 } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Ticket } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { imprimerTicketVente, ticketVenteTexte } from "@/devices/output/imprimerTicketVente";
import { ticketCaisse } from "@/devices/tickets/ticketVente";
import { ApercuTicket } from "@/dialogs/documents/ApercuTicket";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";

interface Proprietes {
  ticket: Ticket;
  /**
   * This callback and the next do not close the panel by themselves: the parent has to replace it
   * with the document asked for.
   */
  onFacture: () => void;
  onLivrer: () => void;
  /** For those who may take articles back. */
  onRetour?: () => void;
  onFermer: () => void;
}

/** A receipt as it was printed, and what can be done with it. */
export function FenetreTicket({ ticket, onFacture, onLivrer, onRetour, onFermer }: Proprietes) {
  const { numero, creeLe, caissierId } = ticket;
  const { utilisateurs } = useListes();
  const reglages = useReglagesCourants();
  // The ticket holds only the cashier's id, so the name is looked up in the current user list.
  const caissier = nomUtilisateur({ utilisateurs }, caissierId);
  // Rebuilt when the ticket, the settings or the name changes, so an open preview follows a change
  // of settings. The name is a string and compares by value: a new user list that gives the same
  // name does not by itself cause a rebuild.
  const blocs = useMemo(() => ticketCaisse(ticket, reglages, { caissier }), [ticket, reglages, caissier]);
  return (
    <Fenetre
      forme="panneau"
      icone={ReceiptText}
      titre={traduire("Ticket {numero}", { numero })}
      description={joindre(dateHeureCourte(creeLe), caissier)}
      onFermer={onFermer}
      classeCorps="bg-fond px-5 py-4"
      pied={
        <div className="grid w-full grid-cols-2 gap-2">
          <Bouton
            variante="principal"
            icone={Printer}
            aria-label={traduire("Duplicata du ticket {numero}", { numero })}
            onClick={() => imprimerTicketVente(ticket, caissier, true)}
          >
            {traduire("Duplicata")}
          </Bouton>
          <BoutonWhatsApp taille="md" href={lienWhatsAppLibre(undefined, ticketVenteTexte(ticket, caissier))}>
            {traduire("Envoyer")}
          </BoutonWhatsApp>
          <Bouton
            icone={FileText}
            aria-label={traduire("Facture A4 du ticket {numero}", { numero })}
            onClick={onFacture}
          >
            {traduire("Facture A4")}
          </Bouton>
          <Bouton
            icone={Truck}
            aria-label={traduire("Bon de livraison du ticket {numero}", { numero })}
            onClick={onLivrer}
          >
            {traduire("Bon de livraison")}
          </Bouton>
          {onRetour && (
            <Bouton variante="danger" icone={Undo2} onClick={onRetour} className="col-span-2">
              {traduire("Retour d’articles")}
            </Bouton>
          )}
        </div>
      }
    >
      <ApercuTicket blocs={blocs} className="mx-auto" />
    </Fenetre>
  );
}
