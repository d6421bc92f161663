import { ArrowDownToLine, ArrowUpFromLine, CircleCheck, Printer, ReceiptText } from "lucide-react";
import { useStore } from "zustand";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { espacesInsecables, formaterMontant, montantSigne } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import { imprimerRecuReglement } from "@/dialogs/customers/imprimerRecuReglement";
import { imprimerRetour } from "@/dialogs/till/imprimerRetour";
import { comptesClients } from "@/domain/customers/comptesClients";
import { LIBELLES_MODES } from "@/domain/payments/libellesModes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import type { BilanSession } from "@/domain/till/bilanSession";
import { type TransactionCaisse, transactionsCaisse } from "@/domain/till/transactionsCaisse";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { classes } from "@/ui/theme/classes";
import { ICONES_MODES } from "@/ui/theme/icones";
import { imprimerBonCaisse } from "./bonCaisse";

interface Reimpression {
  libelle: string;
  imprimer: () => unknown;
}

function reimpression(
  donnees: Collections,
  { document }: Pick<TransactionCaisse, "document">,
): Reimpression | undefined {
  const nom = (id: string | undefined) => nomUtilisateur(donnees, id);
  switch (document.type) {
    case "paiement": {
      const { ticket } = ticketDeCommande(donnees.tickets, document.commandeId, document.creeLe);
      return (
        ticket && {
          libelle: traduire("Duplicata du ticket {numero}", { numero: ticket.numero }),
          imprimer: () => imprimerTicketVente(ticket, nom(ticket.caissierId), true),
        }
      );
    }
    case "reglement":
      return {
        libelle: traduire("Reçu du règlement"),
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

export function ListeTransactionsCaisse({ bilan }: { bilan: BilanSession }) {
  const donnees = useStore(donneesLocales);
  const transactions = transactionsCaisse(
    donnees,
    bilan,
    (id) => comptesClients(donnees).get(id ?? "")?.client.nom ?? traduire("Client"),
  );
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={ReceiptText}
        titre={traduire("Transactions")}
        sousTitre={traduire("Paiements et mouvements d’espèces de cette session")}
      />
      {transactions.length ? (
        <table className="block w-full text-[13px] sm:table">
          <thead className="hidden text-left text-xs text-encre-3 sm:table-header-group">
            <tr className="border-b border-trait *:px-3 *:py-2.5 *:font-medium *:first:pl-4">
              <th scope="col">{traduire("Heure")}</th>
              <th scope="col">{traduire("Table")}</th>
              <th scope="col">{traduire("Mode")}</th>
              <th scope="col">{traduire("Référence")}</th>
              <th scope="col" className="text-right">
                {traduire("Montant")}
              </th>
              <th scope="col">
                <span className="sr-only">{traduire("Réimprimer")}</span>
              </th>
            </tr>
          </thead>
          <tbody className="block divide-y divide-trait sm:table-row-group">
            {transactions.map((transaction) => (
              <LigneTransaction
                key={transaction.cle}
                transaction={transaction}
                reimpression={reimpression(donnees, transaction)}
              />
            ))}
          </tbody>
        </table>
      ) : (
        <EtatVide
          icone={ReceiptText}
          titre={traduire("Aucun paiement pour l'instant")}
          description={traduire("Les encaissements de cette session apparaîtront ici.")}
        />
      )}
    </CadreCarte>
  );
}

interface ProprietesLigne {
  transaction: TransactionCaisse;
  reimpression: Reimpression | undefined;
}

/** A table row; on a phone, the same cells on two lines. */
function LigneTransaction({ transaction, reimpression: reprise }: ProprietesLigne) {
  const { creeLe, libelle, mode, moyen, sens, reference, montant, confirme } = transaction;
  const Symbole =
    sens === "entree" ? ArrowDownToLine : sens === "sortie" ? ArrowUpFromLine : ICONES_MODES[mode];
  const ardoise = mode === "ardoise";
  return (
    <tr className="grid grid-cols-[3rem_minmax(0,1fr)_auto_2.5rem] items-center gap-x-2 px-4 py-2 sm:table-row sm:*:px-3 sm:*:py-2 sm:*:first:pl-4">
      <td className="chiffres text-encre-3">{formaterHeure(creeLe)}</td>
      <td className="font-medium wrap-anywhere">{libelle}</td>
      <td className="max-sm:col-start-2 max-sm:row-start-2 max-sm:text-xs">
        <span className="inline-flex items-center gap-1.5 text-encre-2">
          <Symbole className="size-4" />
          {moyen || LIBELLES_MODES[mode]}
        </span>
      </td>
      <td className="text-encre-2 wrap-anywhere max-sm:col-span-2 max-sm:col-start-2 max-sm:row-start-3 max-sm:text-xs max-sm:empty:hidden">
        <span className={classes(!reference && "max-sm:hidden")}>{reference || "—"}</span>
        {confirme && (
          <span className="flex items-center gap-1 text-xs text-succes">
            <CircleCheck className="size-3.5" />
            {traduire("Confirmé par l'opérateur")}
          </span>
        )}
      </td>
      <td
        className={classes(
          "chiffres text-right whitespace-nowrap max-sm:col-start-3 max-sm:row-start-1",
          ardoise ? "text-encre-3" : "font-semibold",
        )}
      >
        {sens
          ? montantSigne(sens === "entree" ? montant : -montant)
          : espacesInsecables(formaterMontant(montant))}
      </td>
      <td className="max-sm:col-start-4 max-sm:row-span-2 max-sm:row-start-1 sm:w-10 sm:pr-3">
        {reprise && (
          <BoutonIcone icone={Printer} libelle={reprise.libelle} onClick={() => reprise.imprimer()} />
        )}
      </td>
    </tr>
  );
}
