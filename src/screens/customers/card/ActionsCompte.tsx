/*
 * Shows the buttons that fit the state of a client's account and opens the matching window. What
 * the client owes chooses between collecting a payment and charging the card, while the prepaid
 * credit decides on giving money back. One state value names the open window, so two can never be
 * open together.
 */
import { CreditCard, HandCoins, Undo2 } from "lucide-react";
import { type ReactNode, useState } from "react";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { EncaisserCompteClient } from "@/dialogs/customers/EncaisserCompteClient";
import { FenetreRendreCredit } from "@/dialogs/customers/FenetreRendreCredit";
import { type CompteClient, messageRappelArdoise } from "@/domain/customers/comptesClients";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import type { Icone } from "@/ui/theme/classes";

/**
 * Builds a WhatsApp link with the reminder already written. The shop's name is read from the
 * settings at call time and not through a hook, since this is a plain function. An absent start
 * date is passed on as it is, unformatted.
 */
const lienRappel = ({ client, du, depuis }: CompteClient): string =>
  lienWhatsAppLibre(
    client.telephone,
    messageRappelArdoise({
      nom: client.nom,
      etablissement: reglagesEtablissement().nom,
      du: formaterMontant(du),
      depuis: depuis && formaterDate(depuis, { day: "numeric", month: "long" }),
    }),
  );

interface Proprietes {
  compte: CompteClient;
  /** The person may take and give money for clients. */
  gere: boolean;
}

/** What is done on a client's account, always in sight under their card. */
export function ActionsCompte({ compte, gere }: Proprietes) {
  // Undefined means that no window is open.
  const [fenetre, setFenetre] = useState<"regler" | "charger" | "rendre">();
  const fermer = () => setFenetre(undefined);
  const { client, du } = compte;
  // Computed apart from the amount due. It decides whether money can be given back and is also the
  // maximum that the refund window receives.
  const credit = creditPrepaye(compte);
  // Returns an element and is called as a function, not used as a component. Its first argument is
  // the window that a click opens.
  const bouton = (genre: typeof fenetre, icone: Icone, texte: ReactNode, principal = false) => (
    <Bouton icone={icone} variante={principal ? "principal" : "secondaire"} onClick={() => setFenetre(genre)}>
      {texte}
    </Bouton>
  );
  // With 5,000 due, the reminder and the payment button show; with 0 or less, the payment gives
  // way to charging the card. These two share one window, told apart by its prepayment flag. The
  // reminder moves no money, so it does not ask for the right to handle it.
  return (
    <>
      {du > 0 && (
        <BoutonWhatsApp taille="md" href={lienRappel(compte)}>
          {traduire("Relancer par WhatsApp")}
        </BoutonWhatsApp>
      )}
      {gere && credit > 0 && bouton("rendre", Undo2, traduire("Rendre au client"))}
      {gere && du <= 0 && bouton("charger", CreditCard, traduire("Charger la carte"), true)}
      {gere && du > 0 && bouton("regler", HandCoins, traduire("Encaisser un règlement"), true)}
      {(fenetre === "regler" || fenetre === "charger") && (
        <EncaisserCompteClient compte={compte} prepaiement={fenetre === "charger"} onFermer={fermer} />
      )}
      {fenetre === "rendre" && (
        <FenetreRendreCredit
          clientId={client._id}
          nom={client.nom}
          maximum={credit}
          titre={traduire("Rendre son argent à {nom}", { nom: client.nom })}
          motifs={[enFrancais("Le client reprend le solde de sa carte"), enFrancais("Carte rendue")]}
          onFermer={fermer}
        />
      )}
    </>
  );
}
