import { traduire } from "@/core/i18n/traduire";
import { premierJourGarde } from "@/core/settings/journeeCommerciale";
import { joursHistorique } from "@/core/settings/reglagesEtablissement";
import { Encart } from "./EtatVide";

/** Above the figures of a period that begins on the day `du`, when this device no longer has all of it. */
export function AvisHistorique({ du }: { du: string }) {
  const premier = premierJourGarde();
  if (!premier || du >= premier) return null;
  return (
    <Encart>
      {traduire(
        "Cet appareil garde {n} jours d’historique : les jours plus anciens peuvent être incomplets. Les rapports de l’espace en ligne couvrent tout.",
        { n: joursHistorique() ?? 0 },
      )}
    </Encart>
  );
}
