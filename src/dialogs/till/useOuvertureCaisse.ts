import { useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { texteSoldes } from "@/domain/till/comptageTiroir";
import { ouvrirSession } from "@/writers/sales/caisse";
import { useSoldesOuverture } from "./useSoldesOuverture";

/** What the opening of a till asks, and the opening itself. `apres` runs once the store shows the new till. */
export function useOuvertureCaisse(apres: () => void = () => {}) {
  const utilisateur = sessionUtilisateur((session) => session.utilisateur);
  const soldes = useSoldesOuverture();
  const [id] = useState(() => `session:${nouvelId()}`);
  const [fond, setFond] = useState("");
  const [occupe, setOccupe] = useState(false);

  const ouvrir = async () => {
    if (!utilisateur || occupe || !soldes.complet) return;
    setOccupe(true);
    try {
      // Another device may have opened this cashier's till meanwhile: a second one would stay out of sight.
      if (!sessionOuverte(donneesLocales.getState(), utilisateur._id)) {
        await ouvrirSession(utilisateur._id, Number(fond), soldes.soldes, id);
        const moyens = moyensPaiement(reglagesEtablissement().tresorerie);
        notifier(traduire("Caisse ouverte"), {
          detail: joindre(
            traduire("Fond initial : {montant}", { montant: formaterMontant(Number(fond)) }),
            texteSoldes(soldes.soldes, moyens),
          ),
        });
        await donneesLocales
          .getState()
          .charger()
          .catch(() => {});
      }
      soldes.reinitialiser();
      apres();
    } catch (echec) {
      signalerEchec(echec);
    } finally {
      setOccupe(false);
    }
  };
  return { utilisateur, fond, setFond, soldes, occupe, ouvrir };
}
