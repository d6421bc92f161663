/*
 * Takes money on the bill of a job, through the shared payment window. With acompte, half of the
 * job's total is proposed and a partial payment closes the window; without it, no set payment is
 * passed. Once the bill is settled, the job is also moved to "retire".
 */
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { signalerEchec } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { comptesTravail } from "@/domain/workshop/comptesTravail";
import { arrondi25 } from "@/domain/workshop/tarifsJeux";
import { travauxEtat } from "@/domain/workshop/travaux";
import { etapeTravail } from "@/writers/workshop/travaux";
import type { SuiteAtelier } from "./fenetres";

interface Proprietes extends SuiteAtelier {
  travailId: string;
  commandeId: string;
  /**
   * Proposes half the total, passed through arrondi25, so a quote of 400 starts from 200.
   */
  acompte?: boolean;
}

/** Takes a deposit, or all that is left: the object is then handed over. */
export function FenetreEncaisserTravail({ travailId, commandeId, acompte, onFermer }: Proprietes) {
  const donnees = useListes();
  const travail = indexerParId(travauxEtat(donnees)).get(travailId);
  if (!travail) return null;
  const { numero, client, statut } = travail;
  return (
    <FenetreEncaissement
      commandeId={commandeId}
      versement={
        acompte
          ? {
              titre: traduire("Acompte {numero} · {client}", { numero, client: client.nom }),
              montant: arrondi25(comptesTravail(donnees, travail).total / 2),
              ouverte: true,
              onPartiel: onFermer,
            }
          : undefined
      }
      onFermer={onFermer}
      onSolde={() => {
        // Closed first, without waiting for the step: a failure is then reported as a
        // notification.
        onFermer();
        // A job already collected can still be paid for, and its step mustn't be written twice.
        if (statut === "retire") return;
        // Paid: after a failure, only this step is left to press.
        etapeTravail(travail, "retire", auteurCourant()).then(relireDonnees, signalerEchec);
      }}
    />
  );
}
