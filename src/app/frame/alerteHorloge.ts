/*
 * Words a warning from one of two signs: a measured gap with the server's time or, failing that, a
 * last operation dated ahead of the present.
 */
import { ECART_HORLOGE_ALERTE } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { dureeLisible } from "@/core/settings/fuseaux";

/** What is wrong with the device's clock. `dernierActe` is given while no server has told the time. */
export function alerteHorloge(
  decalage: number,
  maintenant: number,
  dernierActe: string | undefined,
): { constat: string; conseil: string } | undefined {
  // The sign gives the direction: three minutes in milliseconds, positive, means that the device
  // is late, and the same negative that it is early.
  if (Math.abs(decalage) > ECART_HORLOGE_ALERTE) {
    const duree = dureeLisible(decalage);
    return {
      constat:
        decalage > 0
          ? traduire("L’heure de cet appareil retarde de {duree}.", { duree })
          : traduire("L’heure de cet appareil avance de {duree}.", { duree }),
      conseil: traduire(
        "Réglez la date et l’heure en « automatique » dans les réglages de l’appareil. En attendant, les ventes sont datées à l’heure de la plateforme et le rapport Z attend.",
      ),
    };
  }
  // An operation dated ahead of now by less than the margin passes, as does any in the past. Only
  // one at least the margin ahead shows that the clock went back.
  if (!dernierActe || maintenant > Date.parse(dernierActe) - ECART_HORLOGE_ALERTE) return;
  return {
    constat: traduire("Il est {heure} sur cet appareil, mais sa dernière opération date du {acte}.", {
      heure: formaterDateHeure(maintenant),
      acte: formaterDateHeure(dernierActe),
    }),
    conseil: traduire(
      "Vérifiez la date et l’heure dans les réglages de l’appareil : les ventes les suivent jusqu’au retour du réseau.",
    ),
  };
}
