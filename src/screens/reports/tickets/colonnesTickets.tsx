/*
 * Defines the columns of the receipt table: what a cell shows, what it sorts by and how it fits in
 * the card layout. The caller chooses the wording through tables and the time format through
 * moment. Amounts are handed over as plain numbers, while the second column uses TableEtAvoirs to
 * put the credit notes of a receipt beside its place of sale.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { indexer } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { lieuTicket } from "@/domain/orders/libellesCommandes";
import { libelleReglement } from "@/domain/payments/modesPaiement";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";

/** `moment` writes when a ticket was issued; `tables`: the house has some. */
export const colonnesTickets = (
  donnees: Collections,
  moment: (instant: string) => string,
  tables: boolean,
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
    // Sorts on the stored instant and not on the text shown, which may be an hour alone and would
    // mix up receipts of different days.
    tri: ({ creeLe }) => creeLe,
    largeur: 12,
  },
  {
    cle: "table",
    titre: tables ? traduire("Table") : traduire("Vente"),
    cellule: (ticket) => <TableEtAvoirs ticket={ticket} retours={donnees.retours} />,
    tri: ({ table }) => table,
    carte: "sousTitre",
  },
  {
    cle: "paiement",
    titre: traduire("Paiement"),
    // Labels are joined into strings before they enter the Set, so equal ones merge: two cash
    // payments and one by card show two labels. Payments by different clients stay apart because
    // the client is part of the text.
    cellule: ({ paiements }) =>
      [
        ...new Set(
          paiements.map(({ libelle, mode, client }) => joindre(libelleReglement({ libelle, mode }), client)),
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
];

function TableEtAvoirs({ ticket, retours }: Pick<Collections, "retours"> & { ticket: Ticket }) {
  // A receipt without returns is absent from the index and gets an empty list; one with several
  // returns shows a badge for each. The badge keeps the last six characters of the credit note's
  // number, or the whole number if it is shorter.
  const avoirs = indexer(retours, "ticketId").get(ticket._id) ?? [];
  return (
    <span className="flex flex-wrap items-center gap-x-2 gap-y-1">
      {lieuTicket(ticket) || traduire("Comptoir")}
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
