/*
 * Opens the cash window for the tips due to one person and reports how it ended. The identifier
 * and the amount are fixed when the window opens, then go together to remettrePourboires with the
 * reason and the till.
 */
import { HandCoins } from "lucide-react";
import { useState } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { ARemettre, FenetreEspeces } from "@/dialogs/till/FenetreEspeces";
import { pourboiresDus } from "@/domain/reports/commissions";
import { remettrePourboires } from "@/writers/till/pourboires";

interface Proprietes {
  personne: Ressource;
  onFermer: () => void;
}

/** Hands a person, in cash, all the tips that are due to them. */
export function FenetreRemettrePourboires({ personne, onFermer }: Proprietes) {
  // Drawn once, so confirming again after a failed attempt sends the same identifier instead of a
  // second movement.
  const [id] = useState(() => tirerId("mouvement_caisse"));
  // Read once from the local data: the amount shown stays the amount recorded, even if movements
  // arrive meanwhile.
  const [montant] = useState(() => pourboiresDus(donneesLocales.getState().mouvementsCaisse, personne._id));
  const { nom } = personne;
  return (
    <FenetreEspeces
      titre={traduire("Remettre ses pourboires à {nom}", { nom })}
      icone={HandCoins}
      montant={montant}
      id={id}
      motifs={[enFrancais("Pourboires de la semaine"), enFrancais("Pourboires du jour")]}
      enregistrer={async (motif, tiroir) => {
        // A falsy result is not an error: nothing was written, and the person is told why.
        if (await remettrePourboires({ personne, montant, motif }, tiroir, id))
          notifier(traduire("Pourboires remis"), { detail: joindre(nom, formaterMontant(montant)) });
        else
          notifier(traduire("Rien n’a été enregistré"), {
            ton: "info",
            detail: traduire("Une autre caisse vient de remettre des pourboires à {nom}.", { nom }),
          });
        // Reached after both answers, but not when the call throws.
        onFermer();
      }}
      onFermer={onFermer}
    >
      <ARemettre montant={montant} />
    </FenetreEspeces>
  );
}
