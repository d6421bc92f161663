/*
 * Puts a sale on a client's account, in three pieces: choosing the client, offering credit that
 * they paid beforehand, and asking for approval when the account goes past its limit. The first
 * two only change the shared payment form through `changer`. The approval window reads the pending
 * payment instead and hands the outcome to `approuver` or `renoncer`. Nothing here records money.
 */
import { NotebookPen, Wallet } from "lucide-react";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { FenetreMotif } from "@/dialogs/approval/FenetreMotif";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChoixClientArdoise } from "./ChoixClientArdoise";
import { idDeMode } from "./formulairePaiement";
import type { EtatEncaissement } from "./useEncaissement";
import type { VueEncaissement } from "./vueEncaissement";

/**
 * The loyalty client follows the account's client only while none is set, so one chosen earlier
 * keeps the points. The insurer is cleared in the same change, so that the form never holds the
 * new account choice together with an insurer picked before.
 */
export const SectionArdoise = ({ vue, paiement: { formulaire, changer } }: EtatEncaissement) => (
  <div data-entree-reservee>
    <ChoixClientArdoise
      valeur={formulaire.clientArdoise}
      montant={vue.calcul.montant}
      onChange={(id) =>
        changer({ clientArdoise: id, clientFidele: formulaire.clientFidele ?? id, assureur: undefined })
      }
    />
  </div>
);

/** Money that the client had paid beforehand, offered for this bill. */
export function OffreCredit({ vue, paiement, gereClients }: EtatEncaissement) {
  const { credit, avecCredit, etat } = vue;
  // No offer once `avecCredit` is set, or the button would propose again what the payment already
  // uses.
  if (!credit || !gereClients || avecCredit) return null;
  const { _id, nom } = credit.compte.client;
  // The whole credit is shown, but the button takes no more than what is left to pay. With a
  // credit of 5 000 and 3 000 left, it enters 3 000; with 8 000 left, it enters 5 000 and the bill
  // stays partly unpaid.
  const disponible = creditPrepaye(credit.compte);
  const montant = montantDansPhrase(disponible);
  // One press sets the means, the client, the way of paying and the amount together, and clears
  // the insurer, so that no earlier choice in those fields stays mixed with the credit.
  return (
    <div className="flex flex-col gap-2.5 rounded-xl border border-succes/30 bg-succes/5 p-3.5">
      <p className="flex items-start gap-2.5 text-petit leading-5">
        <Wallet className="mt-0.5 size-4 text-succes" />
        <span className="min-w-0">
          <b className="chiffres block font-semibold">
            {credit.acompte
              ? traduire("Acompte de la réservation : {montant}", { montant })
              : traduire("Crédit du client : {montant}", { montant })}
          </b>
          <span className="block truncate text-encre-2">{nom}</span>
        </span>
      </p>
      <Bouton
        taille="sm"
        onClick={() =>
          paiement.changer({
            moyenId: idDeMode(paiement.moyens, "ardoise"),
            clientArdoise: _id,
            assureur: undefined,
            facon: "montant",
            montant: Math.min(disponible, etat.reste),
          })
        }
      >
        {credit.acompte ? traduire("Déduire l’acompte") : traduire("Payer avec son crédit")}
      </Bouton>
    </div>
  );
}

/**
 * `plafond` is false when there is nothing to approve. Excluding that case means that the caller
 * must test it first, then pass its fields, `approuver` and `renoncer` among them, as props.
 */
interface ProprietesApprobation extends Exclude<EtatEncaissement["plafond"], false> {
  vue: VueEncaissement;
}

/** A tab over its limit takes a responsible's approval. */
export function FenetreApprobationArdoise({ vue, approuver, renoncer }: ProprietesApprobation) {
  const { compte, montant } = vue.encaissement;
  if (!compte) return null;
  const { nom, plafond } = compte.client;
  // A client with credit has a negative debt, which the sentence shows as zero.
  const du = montantDansPhrase(Math.max(0, compte.du));
  // A limit of zero or less means that no credit is granted, so the text names no limit and
  // mentions the debt only when there is one.
  const situation =
    plafond > 0
      ? traduire("{nom} doit déjà {du} pour un plafond de {plafond}.", {
          nom,
          du,
          plafond: montantDansPhrase(plafond),
        })
      : compte.du > 0
        ? traduire("Aucun crédit n'est accordé à {nom}, qui doit déjà {du}.", { nom, du })
        : traduire("Aucun crédit n'est accordé à {nom}.", { nom });
  // The new total uses the debt as it stands, not the one raised to zero: a client at -2 000 who
  // takes 15 000 will owe 13 000.
  return (
    <FenetreMotif
      titre={traduire("Ardoise au-delà du plafond")}
      icone={NotebookPen}
      accord="toujours"
      montant={montant}
      motifs={[
        enFrancais("Client habitué"),
        enFrancais("Règlement promis cette semaine"),
        enFrancais("Accord du patron"),
      ]}
      onValide={approuver}
      onFermer={renoncer}
    >
      <p className="text-sm leading-5.5 text-encre-2">
        {situation} {traduire("Avec cette vente, son ardoise passera à")}{" "}
        <b className="chiffres text-encre">{montantDansPhrase(compte.du + montant)}</b>.
      </p>
    </FenetreMotif>
  );
}
