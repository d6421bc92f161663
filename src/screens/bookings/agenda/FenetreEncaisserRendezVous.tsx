/*
 * Opens the payment dialog on the order of an appointment, in one of two modes chosen by acompte:
 * a deposit that may leave a balance, or the ordinary payment. Full settlement closes the window
 * in both modes; a partial deposit also announces what remains due.
 */
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import type { SuiteAgenda } from "./fenetres";
import { useRendezVous } from "./useAgenda";

interface Proprietes extends SuiteAgenda {
  rdvId: string;
  /**
   * Left out, the visit is being paid. Any number, 0 included, means a deposit: 50 proposes 50,
   * while 0 becomes undefined below and proposes no amount.
   */
  acompte?: number;
}

/** Takes the deposit of an appointment, whose order stays open until the visit, or the payment of the visit. */
export function FenetreEncaisserRendezVous({ rdvId, acompte, onFermer }: Proprietes) {
  const { rdv } = useRendezVous(rdvId);
  const { client, commandeId } = rdv;
  // Payment is made on an order, so an appointment without one shows nothing.
  if (!commandeId) return null;
  return (
    <FenetreEncaissement
      commandeId={commandeId}
      versement={
        acompte === undefined
          ? undefined
          : {
              titre: traduire("Acompte du rendez-vous de {client}", { client: client.nom }),
              montant: acompte || undefined,
              ouverte: true,
              onPartiel: ({ montant, reste }) => {
                onFermer();
                notifier(traduire("Acompte reçu"), {
                  detail: traduire("{client} · {montant} · reste {reste} à l’arrivée", {
                    client: client.nom,
                    montant: formaterMontant(montant),
                    reste: formaterMontant(reste),
                  }),
                });
              },
            }
      }
      onSolde={onFermer}
      onFermer={onFermer}
    />
  );
}
