/*
 * Lists the payments and cash movements of one till session, with reprint, invoice and return
 * actions on each line where they apply. The rows come from transactionsCaisse; the columns are
 * built apart and receive callbacks that store a ticket in the component's state. A stored ticket
 * opens the matching window, and clearing it closes that window. What a row can print depends on
 * the type of its document, which one function decides for all rows.
 */
import { ArrowDownToLine, ArrowUpFromLine, CircleCheck, Printer, ReceiptText, Undo2 } from "lucide-react";
import { useMemo, useState } from "react";
import { niveauDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import { imprimerRecuReglement } from "@/dialogs/customers/imprimerRecuReglement";
import { BoutonFacture, FactureTicket } from "@/dialogs/documents/FactureTicket";
import { imprimerRetour } from "@/dialogs/till/imprimerRetour";
import { libelleDossier } from "@/domain/bookings/commandesAutresModules";
import { comptesClients } from "@/domain/customers/comptesClients";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import type { BilanSession } from "@/domain/till/bilanSession";
import { type TransactionCaisse, transactionsCaisse } from "@/domain/till/transactionsCaisse";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { ICONES_MODES } from "@/ui/theme/icones";
import { imprimerBonCaisse } from "./bonCaisse";

/**
 * Loads the return window's module on demand, so its code is not needed until a return is started.
 * It sits outside the component to stay the same function from one render to the next.
 */
const fenetreRetour = () => import("@/dialogs/till/FenetreRetour").then((m) => m.FenetreRetour);

interface Reimpression {
  libelle: string;
  /**
   * Nothing is printed until this is called; building the row only prepares it.
   */
  imprimer: () => unknown;
  /** The sale that it paid. */
  ticket?: Ticket;
}

/**
 * Matches a row's document with its printout. Only a payment carries a ticket, and this is what
 * later limits the invoice and return buttons to payments.
 */
function reimpression(
  donnees: Collections,
  { document }: Pick<TransactionCaisse, "document">,
): Reimpression | undefined {
  const nom = (id: string | undefined) => nomUtilisateur(donnees, id);
  switch (document.type) {
    case "paiement": {
      // A payment refers to an order and not to a ticket, so the ticket is searched for by order
      // and time of payment. When there is none, the function returns undefined and the row has no
      // action.
      const { ticket } = ticketDeCommande(donnees.tickets, document.commandeId, document.creeLe);
      return (
        ticket && {
          libelle: traduire("Duplicata du ticket {numero}", { numero: ticket.numero }),
          imprimer: () => imprimerTicketVente(ticket, nom(ticket.caissierId), true),
          ticket,
        }
      );
    }
    case "reglement":
      return {
        libelle: traduire("Reçu du règlement"),
        // The establishment's name is read at the press, so a receipt printed after a change of
        // settings bears the new one.
        imprimer: () => imprimerRecuReglement(donnees, reglagesEtablissement().nom, document),
      };
    case "retour":
      return {
        libelle: traduire("Imprimer l’avoir"),
        imprimer: () => imprimerRetour(document, { caissier: nom(document.parId) }),
      };
    case "mouvement_caisse":
      return {
        libelle: traduire("Imprimer le bon de caisse"),
        imprimer: () => imprimerBonCaisse(document, nom),
      };
  }
}

/**
 * Builds the columns for the given data. Leaving onRetour undefined removes the return button from
 * every row.
 */
const colonnes = (
  donnees: Collections,
  onFacture: (ticket: Ticket) => void,
  onRetour: ((ticket: Ticket) => void) | undefined,
): readonly Colonne<TransactionCaisse>[] => [
  {
    cle: "heure",
    titre: traduire("Heure"),
    cellule: ({ creeLe }) => <span className="chiffres text-encre-3">{formaterHeure(creeLe)}</span>,
    largeur: 4.5,
    carte: "sousTitre",
  },
  {
    cle: "libelle",
    titre: traduire("Opération"),
    // A payment is named after its booking file when libelleDossier finds one; otherwise, and for
    // the other types, the transaction's own label is used.
    cellule: ({ libelle, document }) =>
      (document.type === "paiement" && libelleDossier(donnees, document.commandeId)) || libelle,
    carte: "titre",
  },
  {
    cle: "mode",
    titre: traduire("Mode"),
    cellule: (transaction) => <Moyen {...transaction} />,
    largeur: 9,
    carte: "sousTitre",
  },
  {
    cle: "reference",
    titre: traduire("Référence"),
    // The cell stays empty when there is neither a reference nor a confirmation; either one alone
    // is enough to fill it.
    cellule: ({ reference, confirme }) =>
      (reference || confirme) && (
        <span className="text-encre-2">
          {reference}
          {confirme && (
            <span className="flex items-center gap-1 text-xs text-succes">
              <CircleCheck className="size-3.5" />
              {traduire("Confirmé par l'opérateur")}
            </span>
          )}
        </span>
      ),
    carte: "sousTitre",
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    // The stored amount has no direction, so an outgoing 5,000 is shown as -5,000. Rows without a
    // sens, which are not cash movements in or out, carry no forced sign. Amounts put on "ardoise"
    // are set in a lighter style than the others.
    cellule: ({ sens, montant, mode }) => (
      <Montant
        valeur={sens === "sortie" ? -montant : montant}
        signe={!!sens}
        className={mode === "ardoise" ? "font-normal text-encre-3" : "font-semibold"}
      />
    ),
    // Sorts on the amount as stored and not on the signed figure shown: an outgoing 5,000 ranks
    // with an incoming 5,000.
    tri: ({ montant }) => montant,
    droite: true,
    largeur: 8,
    carte: "valeur",
  },
  {
    cle: "actions",
    titre: traduire("Actions"),
    cellule: (transaction) => {
      // The empty object lets the three names be read as undefined when there is nothing to
      // reprint, and each button then hides itself.
      const { libelle, imprimer, ticket } = reimpression(donnees, transaction) ?? {};
      return (
        <span className="flex justify-end">
          {ticket && onRetour && (
            <BoutonIcone
              icone={Undo2}
              libelle={traduire("Retour sur le ticket {numero}", { numero: ticket.numero })}
              onClick={() => onRetour(ticket)}
            />
          )}
          {ticket && <BoutonFacture ticket={ticket} onFacture={onFacture} />}
          {libelle && <BoutonIcone icone={Printer} libelle={libelle} onClick={() => imprimer?.()} />}
        </span>
      );
    },
    largeur: 9.25,
    carte: "actions",
  },
];

/**
 * Kept outside the component so that the table gets the same function on each render.
 */
const cle = (transaction: TransactionCaisse) => transaction.cle;

export function ListeTransactionsCaisse({ bilan }: { bilan: BilanSession }) {
  const donnees = useListes();
  // Two separate states, because the invoice and the return each open their own window on a
  // ticket.
  const [facture, setFacture] = useState<Ticket>();
  const [rendu, setRendu] = useState<Ticket>();
  // Whatever level the role holds for this right is reduced to yes or no: a non-empty level shows
  // the button.
  const retourPermis = !!niveauDroit(utilisateurCourant().role, "retour.effectuer");
  // A customer who can't be found, or a row without a customer id, is listed under the general
  // word for a customer.
  const transactions = transactionsCaisse(
    donnees,
    bilan,
    (id) => comptesClients(donnees).get(id ?? "")?.client.nom ?? traduire("Client"),
  );
  // The columns are rebuilt only when the data or the return right changes; the state setters are
  // stable in React and needn't be listed. The useMemo call may stand inside the markup because no
  // condition surrounds it, and it must stay unconditional.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={ReceiptText}
        titre={traduire("Transactions")}
        sousTitre={
          <span className="max-sm:hidden">
            {traduire("Paiements et mouvements d’espèces de cette session")}
          </span>
        }
      />
      <Tableau
        libelle={traduire("Transactions")}
        colonnes={useMemo(
          () => colonnes(donnees, setFacture, retourPermis ? setRendu : undefined),
          [donnees, retourPermis],
        )}
        lignes={transactions}
        cle={cle}
        vide={
          <EtatVide
            icone={ReceiptText}
            titre={traduire("Aucun paiement pour l'instant")}
            description={traduire("Les encaissements de cette session apparaîtront ici.")}
          />
        }
      />
      {facture && <FactureTicket ticket={facture} onFermer={() => setFacture(undefined)} />}
      {rendu && (
        <EcranDiffere charger={fenetreRetour} avec={{ ticket: rendu, onFermer: () => setRendu(undefined) }} />
      )}
    </CadreCarte>
  );
}

/**
 * Shows how the money moved. The direction takes precedence for the icon, so a cash movement gets
 * an arrow and a plain payment the icon of its mode.
 */
function Moyen({ mode, moyen, sens }: TransactionCaisse) {
  const Symbole =
    sens === "entree" ? ArrowDownToLine : sens === "sortie" ? ArrowUpFromLine : ICONES_MODES[mode];
  // The specific name of the means of payment is preferred; an empty or missing one falls back to
  // the label of the mode.
  return (
    <span className="flex items-center gap-1.5 text-encre-2">
      <Symbole className="size-4" />
      {moyen || LIBELLES_MODES[mode]}
    </span>
  );
}
