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
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { AvisJourneePartie } from "@/ui/blocks/AvisHistorique";
import { EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
import { EntetePage } from "@/ui/blocks/Entetes";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChoixJournee } from "./ChoixJournee";
import { CHARGEURS, type JourneeChoisie, ongletsRapports } from "./onglets";

/** Each link to the screen opens it anew, on the tab that it names. */
export function EcranRapports() {
  const { key, search } = useLocation();
  return <Rapports key={key + search} demande={new URLSearchParams(search).get("onglet")} />;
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
  const journee: JourneeChoisie = {
    jour,
    debut: debutJourneeCommerciale(jour).toISOString(),
    fin: finJourneeCommerciale(jour).toISOString(),
    enCours: jour === aujourdhui,
    perdue: !!premier && jour < premier,
    gardeDepuis: premier && debutJourneeCommerciale(premier).toISOString(),
  };
  const onglets = ongletsRapports({ donnees, journee, reglages });
  const onglet = onglets.find(({ id }) => id === choisi) ?? onglets[0];
  if (!onglet) return null;
  const perdue = journee.perdue && !onglet.horsJournee;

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
        options={onglets.map(({ id, libelle, compte }) => ({ id, libelle, compte }))}
      />
      {perdue && <AvisJourneePartie />}
      {(!perdue || onglet.joursPerdus) && (
        <EcranDiffere charger={onglet.charger} avec={{ ...journee, aller: setChoisi }} />
      )}
    </div>
  );
}

interface ProprietesSousTitre {
  onglet: { horsJournee?: string };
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
