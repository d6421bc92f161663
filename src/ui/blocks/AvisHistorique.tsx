import { traduire } from "@/core/i18n/traduire";
import { joursHistorique } from "@/core/settings/reglagesEtablissement";
import { Encart } from "./Encart";

/** Over figures that begin before the first day that this device keeps. */
export const AvisHistorique = () => (
  <Encart>
    {traduire(
      "Cet appareil garde {n} jours d’historique : les jours plus anciens peuvent être incomplets. Les rapports de l’espace en ligne couvrent tout.",
      { n: joursHistorique() ?? 0 },
    )}
  </Encart>
);

/** In place of the figures of a day that this device no longer has. */
export const AvisJourneePartie = () => (
  <Encart>
    {traduire("Ce poste garde les {n} derniers jours : cette journée se consulte dans l'espace en ligne.", {
      n: joursHistorique() ?? 0,
    })}
  </Encart>
);
