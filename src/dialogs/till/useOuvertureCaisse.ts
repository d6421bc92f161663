import { useId, useState } from "react";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { texteSoldes } from "@/domain/till/comptageTiroir";
import { useEcriture } from "@/ui/forms/useEcriture";
import { ouvrirSession } from "@/writers/till/caisse";
import { useSoldesOuverture } from "./useSoldesOuverture";

/** What the opening of a till asks, and the opening itself. `apres` runs once the store shows the new till. */
export function useOuvertureCaisse(apres: () => void = () => {}) {
  const utilisateur = useUtilisateur();
  const soldes = useSoldesOuverture();
  const [id] = useState(() => tirerId("session"));
  const [fond, setFond] = useState<number>();
  const { occupe, ecrire } = useEcriture();

  const ouvrir = async () => {
    if (!utilisateur || soldes.manque) return;
    // Another device may have opened this cashier's till meanwhile: a second one would stay out of sight.
    if (!sessionOuverte(donneesLocales.getState(), utilisateur._id)) {
      await ouvrirSession(utilisateur._id, fond ?? 0, soldes.soldes, id);
      const { tresorerie, monnaie } = reglagesEtablissement();
      notifier(traduire("Caisse ouverte"), {
        detail: joindre(
          traduire("Fond initial : {montant}", { montant: formaterMontant(fond ?? 0) }),
          texteSoldes(soldes.soldes, moyensPaiement(tresorerie), monnaie),
        ),
      });
      await relireDonnees();
    }
    soldes.reinitialiser();
    apres();
  };
  return {
    utilisateur,
    occupe,
    /** For its button, which stands outside of it. */
    manque: soldes.manque,
    formulaire: { id: useId(), onValider: () => void ecrire(ouvrir), fond, setFond, soldes },
  };
}
