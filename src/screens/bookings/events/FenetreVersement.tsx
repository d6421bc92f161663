/*
 * Takes a payment for an event through the general payment window, with the event's client and the
 * amount of the instalment handed to it. This code adds the event's title and the message that
 * follows a payment.
 */
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import type { SuiteEvenements } from "./fenetres";
import { useEvenement } from "./useEvenements";

interface Proprietes extends SuiteEvenements {
  evenementId: string;
  commandeId: string;
  montant: number;
}

/** An instalment, also the last one: the bill stays open until the event is over. */
export function FenetreVersement({ evenementId, commandeId, montant, onFermer }: Proprietes) {
  const { evenement } = useEvenement(evenementId);
  const { numero, titre, client } = evenement;
  return (
    <FenetreEncaissement
      commandeId={commandeId}
      clientSuggere={client.clientId}
      versement={{
        titre: joindre(numero, titre),
        montant,
        ouverte: true,
        // Closing is left to this callback, after the message. When nothing remains due, the
        // detail gives only the number and the amount paid.
        onPartiel: ({ montant: verse, reste }) => {
          notifier(traduire("Versement enregistré"), {
            detail: joindre(
              numero,
              formaterMontant(verse),
              reste > 0 && traduire("reste {reste}", { reste: formaterMontant(reste) }),
            ),
          });
          onFermer();
        },
      }}
      onFermer={onFermer}
      onSolde={onFermer}
    />
  );
}
