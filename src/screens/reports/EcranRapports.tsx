import { useState } from "react";
import { useLocation } from "react-router";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { dateLongueCloture } from "@/core/settings/fuseaux";
import {
  debutJourneeCommerciale,
  finJourneeCommerciale,
  jourCommercial,
  premierJourGarde,
} from "@/core/settings/journeeCommerciale";
import { joursHistorique, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
import { EntetePage } from "@/ui/blocks/Entetes";
import { Encart } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChoixJournee } from "./ChoixJournee";
import { type JourneeVue, ONGLETS_RAPPORTS, type OngletRapport } from "./onglets";

const CHARGEURS = ONGLETS_RAPPORTS.map(({ charger }) => charger);

/** Each link to the screen opens it anew, on the tab that it names. */
export function EcranRapports() {
  const { key, search } = useLocation();
  return <Rapports key={key} demande={new URLSearchParams(search).get("onglet")} />;
}

function Rapports({ demande }: { demande: string | null }) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const maintenant = useMaintenant(60_000);
  usePrechargement(CHARGEURS);
  const aujourdhui = jourCommercial(maintenant);
  const premier = premierJourGarde(maintenant);
  const [jour, setJour] = useState(aujourdhui);
  const [choisi, setChoisi] = useState(demande);
  const [defaut] = ONGLETS_RAPPORTS;
  const onglet = ONGLETS_RAPPORTS.find(({ id }) => id === choisi) ?? defaut;
  if (!onglet) return null;

  const journee: JourneeVue = {
    jour,
    debut: debutJourneeCommerciale(jour).toISOString(),
    fin: finJourneeCommerciale(jour).toISOString(),
    enCours: jour === aujourdhui,
    gardeDepuis: premier && debutJourneeCommerciale(premier).toISOString(),
  };
  return (
    <div className="mx-auto flex max-w-7xl flex-col gap-4 p-4 sm:p-5">
      <EntetePage
        titre={traduire("Rapports")}
        sousTitre={<SousTitre onglet={onglet} jour={jour} heure={reglages.finJournee} />}
        actions={
          !onglet.horsJournee && (
            <ChoixJournee jour={jour} premier={premier} aujourdhui={aujourdhui} onChange={setJour} />
          )
        }
      />
      <Onglets
        libelle={traduire("Rubriques des rapports")}
        valeur={onglet.id}
        onChange={setChoisi}
        options={ONGLETS_RAPPORTS.filter(({ si }) => si?.(donnees, reglages) ?? true).map(
          ({ id, libelle, compte }) => ({ id, libelle, compte: compte?.(donnees, journee) || undefined }),
        )}
      />
      {!onglet.horsJournee && premier && jour < premier && (
        <Encart>
          {traduire(
            "Ce poste garde les {n} derniers jours : cette journée se consulte dans l'espace en ligne.",
            { n: joursHistorique() ?? 0 },
          )}
        </Encart>
      )}
      <EcranDiffere charger={onglet.charger} avec={{ ...journee, aller: setChoisi }} />
    </div>
  );
}

interface ProprietesSousTitre {
  onglet: Pick<OngletRapport, "horsJournee">;
  jour: string;
  /** At which a business day begins. */
  heure: number;
}

function SousTitre({ onglet, jour, heure }: ProprietesSousTitre) {
  const date = dateLongueCloture(jour);
  return (
    <>
      <span className="max-sm:hidden">
        {onglet.horsJournee ??
          traduire("Journée de service du {date}, de {heure} h au lendemain {heure} h", { date, heure })}
      </span>
      {!onglet.horsJournee && <span className="inline-block first-letter:uppercase sm:hidden">{date}</span>}
    </>
  );
}
