/*
 * Lays out what is left to do once a counter sale is paid. The settled sale comes in as one
 * object: its change is shown first, then the total, payments and loyalty points of its ticket,
 * then the ways to print or send a receipt. Package cards and the delivery note are offered when
 * the local data links them to the orders on the ticket. Printing and the WhatsApp text are
 * handled here, while the A4 invoice, the delivery note and the move to the next sale go back to
 * the caller through callbacks.
 */
import { ArrowRight, Check, FileText, Gift, IdCard, Printer, Truck } from "lucide-react";
import { useState } from "react";
import type { PaiementTicket } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { lienWhatsApp, lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { imprimerTicketVente, ticketVenteTexte } from "@/devices/output/imprimerTicketVente";
import { imprimerCarteForfait } from "@/dialogs/customers/LigneForfaitClient";
import type { VenteSoldee } from "@/dialogs/payments/enregistrerEncaissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import { devisDeCommande } from "@/domain/documents/devis";
import { forfaitsClients } from "@/domain/offers/forfaits";
import { libelleReglement } from "@/domain/payments/modesPaiement";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { GrandChiffre, Montant } from "@/ui/blocks/Montant";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";

/**
 * The screen changes nothing in the sale itself: it reads the settled sale and reports the
 * seller's choices through the two callbacks.
 */
interface Proprietes {
  vente: VenteSoldee;
  /**
   * Goes into both the printed ticket and the WhatsApp text, so the two forms of the receipt name
   * the same cashier.
   */
  caissier: string;
  /** Shows the A4 invoice, or what leaves now of the goods. */
  onPapier: (nom: "facture" | "livraison") => void;
  onSuivante: () => void;
}

/**
 * One label for each payment row. The client and the reference are handed over as they stand on
 * the payment, beside the label of the method.
 */
const libellePaiement = ({ libelle, mode, client, reference }: PaiementTicket): string =>
  joindre(libelleReglement({ libelle, mode }), client, reference);

/** The end of a counter sale: the change first, then every way to give a receipt, until the next article. */
export function EcranVenteSoldee({ vente, caissier, onPapier, onSuivante }: Proprietes) {
  // The change block depends on rendu alone: with recu 10000, montant 7500 and rendu 2500 it shows
  // 2500 in large figures and the two other amounts below; with rendu 0 it is left out. The Total
  // row reads ticket.net instead of montant.
  const { ticket, montant, recu, rendu } = vente;
  // Can be absent from a ticket. When present, its row still needs points earned or used in this
  // sale, so a client whose points did not move gets no row.
  const { fidelite } = ticket;
  const donnees = useListes();
  // forfaitsClients works on the whole of the data, at server time and in the time zone of the
  // establishment. The filter keeps the packages whose sale line belongs to an order of this
  // ticket; without it, packages bought in other sales would get a print button here too.
  const cartes = forfaitsClients(donnees, maintenantServeur(), fuseauEtablissement()).filter(
    ({ vente: ligne }) => ticket.commandes.includes(ligne.commandeId),
  );
  // A ticket can cover several orders. Those without a quote add nothing to the list, and the
  // first quote found wins; with none, devis is undefined. It decides whether the delivery note is
  // offered, and its client's phone number stands in when the sale carries none.
  const [devis] = ticket.commandes.flatMap((id) => devisDeCommande(donnees, id) ?? []);
  return (
    <div className="flex h-full flex-col">
      <div className="flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto p-5">
        <div className="flex items-center gap-3">
          <span className="grid size-11 place-items-center rounded-full bg-succes/12 text-succes">
            <Check className="size-6" />
          </span>
          <div>
            <h2 className="text-lg leading-6 font-semibold">{traduire("Vente encaissée")}</h2>
            <p className="chiffres text-xs text-encre-3">
              {traduire("Ticket {numero}", { numero: ticket.numero })} · {formaterHeure(ticket.creeLe)}
            </p>
          </div>
        </div>

        {rendu > 0 && (
          <div role="status" className="rounded-2xl bg-succes/10 px-4 py-4 text-center text-succes">
            <p className="text-sm font-medium">{traduire("Monnaie à rendre")}</p>
            <GrandChiffre valeur={formaterMontant(rendu)} taille="4xl" className="leading-12" />
            <p className="text-xs">
              {traduire("Reçu {recu} pour {total}", {
                recu: formaterMontant(recu),
                total: formaterMontant(montant),
              })}
            </p>
          </div>
        )}

        <dl className="flex flex-col gap-1.5 text-petit">
          <div className="flex justify-between gap-4 text-titre font-semibold">
            <dt>{traduire("Total")}</dt>
            <dd>
              <Montant valeur={ticket.net} />
            </dd>
          </div>
          {ticket.paiements.map((paiement, i) => (
            <div key={i} className="flex justify-between gap-4 text-encre-2">
              <dt className="min-w-0 truncate">{libellePaiement(paiement)}</dt>
              <dd className="shrink-0">
                <Montant valeur={paiement.montant} />
              </dd>
            </div>
          ))}
          {fidelite && (fidelite.gagnes > 0 || fidelite.utilises > 0) && (
            <div className="flex justify-between gap-4 text-encre-2">
              <dt className="flex min-w-0 items-center gap-1.5 truncate">
                <Gift className="size-3.5 text-laiton" />
                {fidelite.client}
              </dt>
              <dd className="chiffres shrink-0">
                {traduire("+{n} points · solde {solde}", { n: fidelite.gagnes, solde: fidelite.solde })}
              </dd>
            </div>
          )}
        </dl>

        <div className="flex flex-wrap gap-2 *:grow max-xl:[&_svg]:hidden">
          <Bouton icone={Printer} onClick={() => imprimerTicketVente(ticket, caissier)}>
            {traduire("Imprimer le ticket")}
          </Bouton>
          <Bouton icone={FileText} onClick={() => onPapier("facture")}>
            {traduire("Facture A4")}
          </Bouton>
          {devis && (
            <Bouton icone={Truck} className="w-full" onClick={() => onPapier("livraison")}>
              {traduire("Bon de livraison")}
            </Bouton>
          )}
          {cartes.map((carte) => (
            <Bouton
              key={carte.vente._id}
              icone={IdCard}
              className="w-full"
              onClick={() =>
                imprimerCarteForfait(carte, comptesClients(donnees).get(carte.f.clientId)?.client.nom ?? "")
              }
            >
              {traduire("Imprimer la carte {numero}", { numero: carte.f.numero })}
            </Bouton>
          ))}
        </div>
        <EnvoiWhatsApp
          ticket={ticket}
          telephoneConnu={vente.telephone ?? devis?.client.telephone}
          caissier={caissier}
        />
      </div>

      <div className="border-t border-trait p-5 pt-4 max-lg:sticky max-lg:-bottom-5 max-lg:bg-surface max-lg:py-3">
        <Bouton variante="principal" taille="lg" icone={ArrowRight} onClick={onSuivante} className="w-full">
          {traduire("Vente suivante")}
        </Bouton>
        <p className="mt-2 text-center text-xs text-encre-3 max-lg:hidden">
          {traduire("Ou scannez directement le premier article du client suivant.")}
        </p>
      </div>
    </div>
  );
}

/**
 * Borrows the types of caissier and ticket from where they are declared, so a change there is
 * checked here as well.
 */
interface ProprietesEnvoi extends Pick<Proprietes, "caissier">, Pick<VenteSoldee, "ticket"> {
  /**
   * The key must be given even when no number is known; undefined then becomes an empty field.
   */
  telephoneConnu: string | undefined;
}

/**
 * Sends the receipt through a plain link: the text is built here and the seller finishes the
 * sending in WhatsApp.
 */
function EnvoiWhatsApp({ ticket, telephoneConnu = "", caissier }: ProprietesEnvoi) {
  // The known number is just the starting value. React ignores a later change of telephoneConnu
  // while this component stays mounted, so what the seller has typed is not overwritten.
  const [telephone, setTelephone] = useState(telephoneConnu);
  // The same ticket and cashier as the printed receipt, in text form.
  const recu = ticketVenteTexte(ticket, caissier);
  // Worked out again at each render, so the link follows every change in the field. An emptied
  // field still gives a link, one without a recipient, instead of disabling the button.
  const href = telephone ? lienWhatsApp(telephone, recu) : lienWhatsAppLibre(undefined, recu);
  return (
    <div className="flex flex-wrap gap-2 *:grow *:px-3">
      <SaisieTelephone
        aria-label={traduire("Numéro WhatsApp du client")}
        placeholder={traduire("WhatsApp du client")}
        valeur={telephone}
        onChange={setTelephone}
        className="basis-39"
      />
      <BoutonWhatsApp href={href} taille="md">
        {traduire("Envoyer le reçu")}
      </BoutonWhatsApp>
    </div>
  );
}
