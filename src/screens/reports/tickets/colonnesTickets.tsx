import { Printer, Undo2 } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { indexer } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { imprimerTicketVente, ticketVenteTexte } from "@/devices/output/imprimerTicketVente";
import { BoutonFacture } from "@/dialogs/documents/FactureTicket";
import { BoutonLivraison } from "@/dialogs/documents/LivraisonVente";
import { LIBELLES_MODES } from "@/domain/payments/libellesModes";
import { BoutonIcone, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";

interface Gestes {
  onFacture: (ticket: Ticket) => void;
  onLivrer: (ticket: Ticket) => void;
  /** For those who may take articles back. */
  onRetour: ((ticket: Ticket) => void) | undefined;
}

/** `moment` writes when a ticket was issued. */
export const colonnesTickets = (
  donnees: Collections,
  moment: (instant: string) => string,
  gestes: Gestes,
): readonly Colonne<Ticket>[] => [
  {
    cle: "ticket",
    titre: traduire("Ticket"),
    cellule: ({ numero, creeLe, caissierId }) => (
      <>
        <span className="chiffres block font-medium">{numero}</span>
        <span className="block text-xs font-normal text-encre-3">
          {joindre(moment(creeLe), nomUtilisateur(donnees, caissierId))}
        </span>
      </>
    ),
    tri: ({ creeLe }) => creeLe,
    largeur: 12,
  },
  {
    cle: "table",
    titre: traduire("Table"),
    cellule: (ticket) => <TableEtAvoirs ticket={ticket} retours={donnees.retours} />,
    tri: ({ table }) => table,
    carte: "sousTitre",
  },
  {
    cle: "paiement",
    titre: traduire("Paiement"),
    cellule: ({ paiements }) =>
      [
        ...new Set(
          paiements.map(({ libelle, mode, client }) => joindre(libelle || LIBELLES_MODES[mode], client)),
        ),
      ].join(", "),
    carte: "sousTitre",
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    montant: ({ net }) => net,
    largeur: 8,
    carte: "valeur",
  },
  { cle: "tva", titre: traduire("TVA"), montant: ({ tva }) => tva?.montant, largeur: 7, carte: "absente" },
  {
    cle: "actions",
    titre: traduire("Duplicata"),
    cellule: (ticket) => <ActionsTicket ticket={ticket} donnees={donnees} {...gestes} />,
    largeur: 15,
    carte: "actions",
  },
];

function TableEtAvoirs({ ticket, retours }: Pick<Collections, "retours"> & { ticket: Ticket }) {
  const avoirs = indexer(retours, "ticketId").get(ticket._id) ?? [];
  return (
    <span className="flex flex-wrap items-center gap-x-2 gap-y-1">
      {ticket.table || traduire("Comptoir")}
      {ticket.doublonDe && <Pastille>{traduire("Émis deux fois, compté une fois")}</Pastille>}
      {avoirs.map(({ _id, numero, montant }) => (
        <Pastille key={_id} ton="alerte">
          {traduire("Avoir {numero} · −{montant}", {
            numero: numero.slice(-6),
            montant: montantDansPhrase(montant),
          })}
        </Pastille>
      ))}
    </span>
  );
}

interface ProprietesActions extends Gestes {
  ticket: Ticket;
  donnees: Collections;
}

function ActionsTicket({ ticket, donnees, onFacture, onLivrer, onRetour }: ProprietesActions) {
  const { numero, caissierId } = ticket;
  const caissier = nomUtilisateur(donnees, caissierId);
  return (
    <span className="flex items-center justify-end gap-1">
      {onRetour && (
        <BoutonIcone
          icone={Undo2}
          libelle={traduire("Retour sur le ticket {numero}", { numero })}
          onClick={() => onRetour(ticket)}
        />
      )}
      <BoutonWhatsApp
        taille="md"
        href={lienWhatsAppLibre(undefined, ticketVenteTexte(ticket, caissier))}
        libelle={traduire("Envoyer le ticket {numero} sur WhatsApp", { numero })}
      />
      <BoutonFacture ticket={ticket} onFacture={onFacture} />
      <BoutonLivraison ticket={ticket} onLivrer={onLivrer} />
      <BoutonIcone
        icone={Printer}
        libelle={traduire("Duplicata du ticket {numero}", { numero })}
        onClick={() => imprimerTicketVente(ticket, caissier, true)}
      />
    </span>
  );
}
