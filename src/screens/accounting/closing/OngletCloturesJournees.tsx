/*
 * Lists the recent business days with their state and shows the selected one beside them. The
 * selection lives in the address, so a link can open a given day, and without one the proposed day
 * is used. The clock, the lists and the settings feed both the list and the detail, and `premier`
 * tells each of them how far back the operations are still kept.
 */
import { useMemo, useState } from "react";
import { useSearchParams } from "react-router";
import { useDroit } from "@/core/access/session";
import { sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial, premierJourGarde } from "@/core/settings/dates";
import { montantSigne } from "@/core/settings/formats";
import { dateCourteCloture } from "@/core/settings/fuseaux";
import { jourAdresse } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  clotureDuJour,
  type JourneeRecente,
  journeeProposee,
  journeesRecentes,
} from "@/domain/till/journeesCloture";
import { Defileur } from "@/ui/blocks/Defileur";
import { Pastille } from "@/ui/blocks/Pastille";
import { aOperationsTardives } from "./journeeVue";
import { VueClotureJournee } from "./VueClotureJournee";

/** The business days of the last two weeks, and the one that is being looked at. */
export function OngletCloturesJournees() {
  const donnees = useListes();
  const peutCloturer = useDroit("comptabilite.cloture");
  // Refreshed every minute, so the current business day moves on by itself when the page stays
  // open past the change of day.
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourCommercial(maintenant);
  const premier = premierJourGarde(maintenant);
  const journees = journeesRecentes(donnees, aujourdhui, useReglagesCourants());
  const [adresse, changerAdresse] = useSearchParams();
  // Computed once, when the tab is mounted. If it followed the data, closing the proposed day
  // could make the page jump to another one before the result is seen. Today is used when no day
  // is proposed.
  const [proposee] = useState(() => journeeProposee(journees, premier) ?? aujourdhui);
  // An older one may come from its report.
  const jour = jourAdresse(adresse, aujourdhui) ?? proposee;
  // Pressing a day replaces the address instead of adding to it, so going back leaves the tab and
  // does not walk through the days. The `key` on the detail remounts it for each day, which gives
  // its form a fresh start with that day's draft.
  return (
    <div className="@container">
      <div className="flex flex-col gap-4 @4xl:flex-row @4xl:items-start">
        <nav aria-label={traduire("Journées")} className="min-w-0 @4xl:w-60 @4xl:shrink-0">
          <p className="px-2 pt-1.5 pb-2.5 text-xs text-encre-3 @max-4xl:hidden">
            <span className="block text-titre font-semibold text-encre">{traduire("Journées")}</span>
            {traduire("Les 14 derniers jours")}
          </p>
          <Defileur actif={jour} classeBande="gap-2 @4xl:flex-col @4xl:gap-1">
            {journees.map((journee) => (
              <button
                key={journee.jour}
                type="button"
                aria-pressed={journee.jour === jour}
                onClick={() => changerAdresse({ onglet: "journees", jour: journee.jour }, { replace: true })}
                className="choix flex min-h-11 aria-pressed:bg-surface shrink-0 gap-x-3 gap-y-1 px-3 py-2 text-left @max-4xl:flex-col @4xl:items-center @4xl:justify-between"
              >
                <span className="inline-block first-letter:uppercase">
                  {journee.jour === aujourdhui ? traduire("Aujourd’hui") : dateCourteCloture(journee.jour)}
                </span>
                <EtatJournee {...journee} gardee={!premier || journee.jour >= premier} />
              </button>
            ))}
          </Defileur>
        </nav>
        <VueClotureJournee
          key={jour}
          jour={jour}
          aujourdhui={aujourdhui}
          premier={premier}
          cloture={clotureDuJour(donnees.cloturesJournee, jour)}
          peutCloturer={peutCloturer}
        />
      </div>
    </div>
  );
}

/**
 * The order of the tests sets the priority: a state that still calls for action comes first, then
 * the absence of a closing, then late operations, and the gap last.
 */
function EtatJournee({ etat, cloture, gardee }: JourneeRecente & { gardee: boolean }) {
  const donnees = useListes();
  // Late operations are searched only for a closed day whose operations are still kept. In the
  // other cases the result is falsy and that badge is skipped.
  const tardives = useMemo(
    () => cloture && gardee && aOperationsTardives(donnees, cloture),
    [donnees, cloture, gardee],
  );
  if (etat === "enCours") return <Pastille ton="info">{traduire("En cours")}</Pastille>;
  if (etat === "aCloturer") return <Pastille ton="alerte">{traduire("À clôturer")}</Pastille>;
  if (!cloture) return <span className="text-xs font-normal text-encre-3">{traduire("Pas de caisse")}</span>;
  if (tardives) return <Pastille ton="alerte">{traduire("Opérations tardives")}</Pastille>;
  // A signed sum over the channels: +300 and -300 give 0 and the day shows as closed, while a
  // surplus takes the same alert tone as a shortage.
  const ecart = sommeChamp(cloture.canaux, "ecart");
  return ecart ? (
    <Pastille ton="alerte">{montantSigne(ecart)}</Pastille>
  ) : (
    <Pastille ton="succes">{traduire("Clôturée")}</Pastille>
  );
}
