import { ClockAlert } from "lucide-react";
import { decalageHorlogeCourant, ECART_HORLOGE_ALERTE } from "@/core/device/horloge";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { dureeLisible } from "@/core/settings/durees";

/** Shown while the device's clock is wrong by more than 2 minutes. */
export function BandeauHorloge() {
  const decalage = decalageHorlogeCourant();
  if (!estRelieServeur() || Math.abs(decalage) <= ECART_HORLOGE_ALERTE) return null;
  const duree = dureeLisible(decalage);
  return (
    <div
      role="alert"
      className="flex shrink-0 items-start gap-2.5 border-b border-alerte/25 bg-alerte/10 px-4 py-2.5 text-petit leading-5 sm:px-5"
    >
      <ClockAlert aria-hidden="true" className="mt-0.5 size-4 text-alerte" />
      <p>
        <b className="font-semibold">
          {decalage > 0
            ? traduire("L’heure de cet appareil retarde de {duree}.", { duree })
            : traduire("L’heure de cet appareil avance de {duree}.", { duree })}
        </b>{" "}
        {traduire(
          "Réglez la date et l’heure en « automatique » dans les réglages de l’appareil. En attendant, les ventes sont datées à l’heure de la plateforme et le rapport Z attend.",
        )}
      </p>
    </div>
  );
}
