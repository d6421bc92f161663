import { useEffect, useRef } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { minutesDepuis } from "@/core/settings/fuseaux";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { type BonStation, lignesAFaire } from "@/domain/service/bonsEnCours";
import { bipStation } from "@/ui/theme/sons";
import { useNouveautes } from "../useNouveautes";
import { imprimerBonStation } from "./actionsBons";
import { texteArticles } from "./CarteBon";

/** Sooner, a slip that another tablet has begun may not have printed yet where the paper is. */
const MINUTES_BON_TARDIF = 10;
const HEURES_BON_PERIME = 12;

/** Sounds and prints the tickets that come, and says which ones were called off. */
export function useAnnonces(
  station: string,
  bons: readonly BonStation[],
  actifs: readonly BonStation[],
  sonActif: boolean,
): void {
  useNouveautes(
    actifs,
    ({ cle }) => cle,
    (nouveaux) => {
      if (sonActif) bipStation();
      if (!reglagesMateriel.getState().bonsAuto) return;
      for (const bon of nouveaux) {
        // After an hour without network, what others have been making meanwhile must not be made again.
        const age = minutesDepuis(bon.creeLe, maintenantServeur());
        const depasse = bon.commenceLe ? age >= MINUTES_BON_TARDIF : age >= HEURES_BON_PERIME * 60;
        if (!depasse) void imprimerBonStation(station, bon, true);
      }
    },
    true,
  );

  const precedents = useRef(actifs);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the tickets is what is waited for
  useEffect(() => {
    const restants = new Set(bons.map(({ cle }) => cle));
    const donnees = donneesLocales.getState();
    const annules = precedents.current.filter(
      ({ cle, lignes }) =>
        !restants.has(cle) && lignes.every(({ _id }) => etatLigne(donnees, _id) === "annulee"),
    );
    precedents.current = actifs;
    if (annules.length && sonActif) bipStation();
    for (const bon of annules)
      notifier(traduire("Annulé, ne pas préparer"), {
        ton: "erreur",
        detail: `${bon.table} · ${texteArticles(lignesAFaire(bon))}`,
      });
  }, [bons]);
}
