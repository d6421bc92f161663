import { usePasseComplet } from "@/core/data/passeConnu";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, premierJourGarde } from "@/core/settings/dates";
import { dateAMidi } from "@/core/settings/jours";
import { joursHistorique } from "@/core/settings/reglagesEtablissement";
import { Encart } from "./Encart";

/** Over figures that begin before the first day that this device keeps, or already holds. */
export function AvisHistorique() {
  const complet = usePasseComplet();
  const premier = premierJourGarde();
  return (
    <Encart>
      {complet || !premier
        ? traduire(
            "Cet appareil garde {n} jours d’historique : les jours plus anciens peuvent être incomplets. Les rapports de l’espace en ligne couvrent tout.",
            { n: joursHistorique() ?? 0 },
          )
        : traduire(
            "L’historique arrive encore sur cet appareil : les chiffres ne comptent que depuis le {date}.",
            { date: formaterDate(dateAMidi(premier), { day: "numeric", month: "long" }) },
          )}
    </Encart>
  );
}

/** In place of the figures of a day that this device no longer has, or not yet. */
export const AvisJourneePartie = () => (
  <Encart>
    {usePasseComplet()
      ? traduire(
          "Ce poste garde les {n} derniers jours : cette journée se consulte dans l'espace en ligne.",
          {
            n: joursHistorique() ?? 0,
          },
        )
      : traduire(
          "Cette journée arrive encore sur cet appareil : ses chiffres s’affichent dès qu’elle est là.",
        )}
  </Encart>
);
