import { ClockAlert } from "lucide-react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { decalageConfirme, useDecalageHorloge, useMaintenant } from "@/core/device/horloge";
import { estRelieServeur } from "@/core/device/poste";
import { alerteHorloge } from "./alerteHorloge";

/** Everything that is done is in the journal. */
const dernierActe = () =>
  donneesLocales.getState().audits.findLast(({ appareil }) => appareil === nomAppareil())?.creeLe;

/** Shown while the device's clock is wrong by more than 2 minutes, or seems to be and no server can tell. */
export function BandeauHorloge() {
  const decalage = useDecalageHorloge();
  const maintenant = useMaintenant();
  if (!estRelieServeur()) return null;
  const alerte = alerteHorloge(decalage, maintenant, decalageConfirme() ? undefined : dernierActe());
  if (!alerte) return null;
  return (
    <div
      role="alert"
      className="flex shrink-0 items-start gap-2.5 border-b border-alerte/25 bg-alerte/10 px-4 py-2.5 text-petit leading-5 sm:px-5"
    >
      <ClockAlert aria-hidden="true" className="mt-0.5 size-4 text-alerte" />
      <p>
        <b className="font-semibold">{alerte.constat}</b> {alerte.conseil}
      </p>
    </div>
  );
}
