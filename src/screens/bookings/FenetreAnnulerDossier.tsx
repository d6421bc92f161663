import type { ComponentProps } from "react";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { FenetreAnnulerAvecAcompte } from "@/dialogs/till/FenetreAnnulerAvecAcompte";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import type { Icone } from "@/ui/theme/classes";

interface Proprietes
  extends Omit<
    ComponentProps<typeof FenetreAnnulerAvecAcompte>,
    "commandeId" | "sansAcompte" | "notification" | "apres"
  > {
  icone: Icone;
  /** None as long as nothing was asked of the client. */
  commandeId: string | undefined;
  /** What a cancellation sets free. */
  liberation: string;
  /** The answer that cancels, when no money is in question. */
  confirmer: string;
  /** Said once it is done. */
  fait: string;
  annuler: () => Promise<void>;
}

/** A booking that won't take place. What was paid is kept or given back, as the house has it. */
export function FenetreAnnulerDossier({
  icone,
  commandeId,
  liberation,
  confirmer,
  fait,
  annuler,
  ...annulation
}: Proprietes) {
  const { titre, reference, onFermer } = annulation;
  if (!commandeId)
    return (
      <FenetreConfirmation
        icone={icone}
        danger
        titre={titre}
        description={liberation}
        confirmer={confirmer}
        renoncer={traduire("Non")}
        agir={async () => {
          await annuler();
          notifier(fait, { detail: reference });
          onFermer();
        }}
        onFermer={onFermer}
      />
    );
  return (
    <FenetreAnnulerAvecAcompte
      {...annulation}
      commandeId={commandeId}
      sansAcompte={traduire("Aucun versement reçu.")}
      apres={annuler}
      notification={(rendu, montant) => ({
        titre: fait,
        detail: joindre(
          reference,
          montant &&
            (rendu
              ? traduire("{montant} rendus", { montant })
              : traduire("{montant} conservés", { montant })),
        ),
      })}
    />
  );
}
