/*
 * Shows the reports of one business day under tabs. The day comes from the address when the screen
 * opens, then from the date picker, and is turned into a journee that holds its bounds and its
 * state. The tabs are built from that object, and the open one decides whether the day matters at
 * all and whether a day no longer kept can still be shown.
 */
import { useState } from "react";
import { useSearchParams } from "react-router";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import {
  debutJourneeCommerciale,
  finJourneeCommerciale,
  heureLocale,
  jourCommercial,
  premierJourGarde,
} from "@/core/settings/dates";
import { dateLongueCloture } from "@/core/settings/fuseaux";
import { jourAdresse } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { AvisJourneePartie } from "@/ui/blocks/AvisHistorique";
import { EcranOnglets, useOnglet } from "@/ui/blocks/EcranOnglets";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { ongletsRapports } from "./onglets";
import type { JourneeChoisie } from "./proprietesOnglet";

export function EcranRapports() {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourCommercial(maintenant);
  const premier = premierJourGarde(maintenant);
  const [adresse] = useSearchParams();
  // Today is stored as undefined, not as a date. A screen left open on the 12th then moves to the
  // 13th with the clock, while a chosen 10th stays.
  const passe = (un: Jour | undefined) => (un === aujourdhui ? undefined : un);
  // The address is read on the first render only; later changes to it do not replace the choice.
  const [choisi, setChoisi] = useState(() => passe(jourAdresse(adresse, aujourdhui)));
  const jour = choisi ?? aujourdhui;
  const journee: JourneeChoisie = {
    jour,
    debut: debutJourneeCommerciale(jour).toISOString(),
    fin: finJourneeCommerciale(jour).toISOString(),
    enCours: jour === aujourdhui,
    perdue: !!premier && jour < premier,
    gardeDepuis: premier && debutJourneeCommerciale(premier).toISOString(),
  };
  const onglets = ongletsRapports({ donnees, journee, reglages });
  const [onglet] = useOnglet(onglets);
  if (!onglet) return null;
  // A tab with horsJournee does not depend on the day, so it gets neither the notice nor the date
  // picker.
  const perdue = journee.perdue && !onglet.horsJournee;

  return (
    <EcranOnglets
      titre={traduire("Rapports")}
      aide={
        onglet.horsJournee ??
        traduire("Journée de service du {date}, de {debut} h au lendemain {fin} h", {
          date: dateLongueCloture(jour),
          debut: heureLocale(journee.debut),
          fin: heureLocale(journee.fin),
        })
      }
      actions={
        !onglet.horsJournee && (
          <ChoixDate
            pas="jour"
            valeur={jour}
            actuelle={aujourdhui}
            min={premier}
            max={aujourdhui}
            onChange={(autre) => setChoisi(passe(autre))}
          />
        )
      }
      libelle={traduire("Rubriques des rapports")}
      onglets={onglets}
      avec={perdue && !onglet.joursPerdus ? undefined : journee}
    >
      {perdue && <AvisJourneePartie />}
    </EcranOnglets>
  );
}
