/*
 * Runs the screen of one station, from the right to open it to the view in sight. EcranStation
 * checks the user and redirects or mounts Station, which reads tickets and shifts from the local
 * store and holds the state of the shift on screen. A preparer without an open shift gets the
 * welcome page; the others go to PageTravail, where the address chooses the view. Starting a shift
 * writes it and rereads the data, and the open shift found in the store then changes the page. One
 * reading of the clock feeds the ages, the summary and the shift's figures.
 */
import { type ReactNode, useState } from "react";
import { Navigate, useParams, useSearchParams } from "react-router";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { AUCUN_ACCES, ecranAccueil } from "@/core/access/ecrans";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Quart } from "@/core/data/documents/atelier";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { premierMot } from "@/core/settings/textes";
import { FenetreCloturerService } from "@/dialogs/till/FenetreCloturerService";
import { bonsEnCours, resumeBons } from "@/domain/service/bonsEnCours";
import { debutsService } from "@/domain/service/lignesEnCours";
import { type BilanQuart, bilanQuart, quartOuvert, quartsOuverts } from "@/domain/service/quarts";
import { stockStation } from "@/domain/service/stockStation";
import { Onglets } from "@/ui/blocks/Onglets";
import { useEcranEtroit } from "@/ui/theme/ecranLarge";
import { bipStation } from "@/ui/theme/sons";
import { prendreService } from "@/writers/service/quarts";
import { AccueilService, BandeauMonService } from "./AccueilService";
import { garderSonStation, imprimerBonStation, reimprimerBon, sonStationActive } from "./actionsBons";
import { BonsEnDirect, type FiltreBons, FiltresBons, TuilesBons } from "./BonsEnDirect";
import { EnteteStation } from "./EnteteStation";
import { HistoriqueStation } from "./HistoriqueStation";
import { RecapStation } from "./RecapStation";
import { StockStation } from "./StockStation";
import { useAnnonces } from "./useAnnonces";
import { useEcranDeService } from "./useEcranDeService";

/** What the bar, the kitchen or an added station has to make. */
export function EcranStation() {
  // An address without a station opens the bar.
  const { station = "bar" } = useParams();
  const utilisateur = useUtilisateur();
  const { peutOuvrir, siennes } = useStationsCourantes();
  if (!utilisateur) return null;
  if (!peutOuvrir(utilisateur, station)) {
    const accueil = ecranAccueil(utilisateur.role, siennes(utilisateur));
    // When the user's home is this same refused station, going there would redirect for ever, so
    // the no-access screen is used instead. `replace` keeps the refused address out of the
    // history.
    return <Navigate replace to={accueil === `/station/${station}` ? AUCUN_ACCES : accueil} />;
  }
  // The key remounts everything when the station changes. Without it, the last closed shift, the
  // drawn id and the filter of one station would carry over to the next.
  return <Station key={station} station={station} utilisateur={utilisateur} />;
}

interface Proprietes {
  station: string;
  utilisateur: Utilisateur;
}

/**
 * Serves both as the source of the type and as the list an address is checked against.
 */
const VUES = ["encours", "historique", "recap", "stock"] as const;
type Vue = (typeof VUES)[number];

function useVue(): [Vue, (vue: Vue) => void] {
  const [adresse, changerAdresse] = useSearchParams();
  // An absent or unknown `vue` in the address falls back to the live tickets.
  const vue = VUES.find((une) => une === adresse.get("vue")) ?? "encours";
  // The default view leaves the query empty, and replacing the entry means that Back leaves the
  // station instead of walking through the views.
  return [
    vue,
    (suivante) => changerAdresse(suivante === "encours" ? {} : { vue: suivante }, { replace: true }),
  ];
}

function Station({ station, utilisateur }: Proprietes) {
  const { _id: moi, nom, role } = utilisateur;
  const maintenant = useMaintenant(10_000);
  const debuts = debutsService(useReglagesCourants(), maintenant);
  const bons = useStore(donneesLocales, (donnees) => bonsEnCours(donnees, station, debuts));
  const resume = resumeBons(bons, maintenant);
  const quart = useStore(donneesLocales, (donnees) => quartOuvert(donnees, moi, station));
  // The selector builds a new array at each run, so `useShallow` compares the names one by one and
  // avoids needless renders. The Set lists a colleague with two open shifts once.
  const collegues = useStore(
    donneesLocales,
    useShallow((donnees) => [
      ...new Set(
        quartsOuverts(donnees, station)
          .filter(({ parId }) => parId !== moi)
          .map(({ parId }) => nomUtilisateur(donnees, parId)),
      ),
    ]),
  );
  const [sonActif, setSonActif] = useState(sonStationActive);
  // Held here because MonService, which reports it, disappears with the shift; the welcome card
  // then shows it. It lives in memory and is gone after a reload.
  const [dernier, setDernier] = useState<BilanQuart>();
  /** The shift whose end is asked for. */
  const [aCloturer, setACloturer] = useState<string>();
  useAnnonces(station, bons, resume.actifs, sonActif);
  // These two roles must take a shift before they see the tickets; other roles work without one.
  const preparateur = role === "barman" || role === "cuisinier";
  // The session of somebody who runs the house doesn't stay open in a kitchen.
  const libre = quart !== undefined && role !== "proprietaire" && role !== "gerant";
  // A barman off duty gives false and false, on duty true and true; a manager gives true and false
  // either way.
  useEcranDeService(!preparateur || quart !== undefined, libre);

  // Drawn before the write and kept between renders, so that trying again after a failure sends
  // the same id rather than a second shift.
  const [id, setId] = useState(() => tirerId("quart"));
  // The order matters: the message about the previous shift goes first, and a new id is drawn only
  // once the write has succeeded. Rereading comes last and is awaited, so the button's promise
  // lasts until the data are back.
  const prendre = async () => {
    setDernier(undefined);
    await prendreService(station, moi, id);
    setId(tirerId("quart"));
    await relireDonnees();
  };
  // `sonActif` keeps its old value throughout this function, hence the negation each time.
  // Switching on plays the sound as a sample; switching off stays silent.
  const basculerSon = () => {
    setSonActif(!sonActif);
    garderSonStation(!sonActif);
    if (!sonActif) bipStation();
  };
  // Shared by both pages. It offers to take a shift only to non-preparers without one, since
  // preparers have the button of the welcome card. The closing window opens when the stored id
  // matches the current shift, so an id left from an earlier shift can't open it for the next.
  const entete = (
    <EnteteStation
      station={station}
      maintenant={maintenant}
      sonActif={sonActif}
      onSon={basculerSon}
      onPrendre={quart || preparateur ? undefined : prendre}
      onCloturer={quart && (() => setACloturer(quart._id))}
    >
      {quart && (
        <MonService
          quart={quart}
          utilisateur={utilisateur}
          collegues={collegues}
          maintenant={maintenant}
          aPreparer={resume.actifs.length}
          ouverte={aCloturer === quart._id}
          onOuvrir={setACloturer}
          onCloture={setDernier}
        />
      )}
    </EnteteStation>
  );

  // Off duty, a preparer sees how many tickets wait, the stock and the day's summary, but not the
  // tickets themselves.
  if (preparateur && !quart)
    return (
      <Page>
        {entete}
        <AccueilService
          station={station}
          prenom={premierMot(nom)}
          enAttente={resume.actifs.length}
          collegues={collegues}
          dernier={dernier}
          onPrendre={prendre}
        />
        <h2 className="mt-3 text-lg font-semibold">{traduire("Stock du poste")}</h2>
        <StockStation station={station} />
        <h2 className="mt-3 text-lg font-semibold">{traduire("Récap du jour")}</h2>
        <RecapStation station={station} />
      </Page>
    );
  return (
    <Page>
      {entete}
      <PageTravail station={station} resume={resume} maintenant={maintenant} sonActif={sonActif} />
    </Page>
  );
}

const Page = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-col gap-2.5 p-3 max-sm:gap-1.5 max-sm:pt-2 sm:px-5 sm:pb-5">{children}</div>
);

interface ProprietesMonService {
  quart: Quart;
  utilisateur: Utilisateur;
  collegues: readonly string[];
  maintenant: number;
  aPreparer: number;
  /** The window that ends it. */
  ouverte: boolean;
  /**
   * With an id it opens the closing window; without one it closes it.
   */
  onOuvrir: (quartId?: string) => void;
  onCloture: (bilan: BilanQuart) => void;
}

function MonService({
  quart,
  utilisateur,
  collegues,
  maintenant,
  aPreparer,
  ouverte,
  onOuvrir,
  onCloture,
}: ProprietesMonService) {
  const { _id, nom, role } = utilisateur;
  const donnees = useListes();
  // Worked out up to the screen's clock, and shared by the band and the closing window so that
  // both show the same figures.
  const bilan = bilanQuart(donnees, quart, new Date(maintenant).toISOString());
  return (
    <>
      <BandeauMonService
        bilan={bilan}
        nom={nom}
        role={role}
        collegues={collegues}
        onCloturer={() => onOuvrir(quart._id)}
      />
      {ouverte && (
        <FenetreCloturerService
          bilan={bilan}
          nom={nom}
          parId={_id}
          aPreparer={aPreparer}
          onFermer={() => onOuvrir()}
          onCloture={onCloture}
        />
      )}
    </>
  );
}

interface ProprietesTravail {
  station: string;
  resume: ReturnType<typeof resumeBons>;
  maintenant: number;
  sonActif: boolean;
}

function PageTravail({ station, resume, maintenant, sonActif }: ProprietesTravail) {
  const [vue, changerVue] = useVue();
  const etroit = useEcranEtroit();
  // Kept above the views, so the filter is still there on return from the history or the stock.
  const [filtre, setFiltre] = useState<FiltreBons>("tous");
  const donnees = useListes();
  const { alertes, ruptures } = stockStation(donnees, { station, complet: usePasseComplet() });
  // Low and missing items together: 3 and 1 put 4 on the stock tab. At zero the count is left out,
  // so no badge is asked for.
  const aSurveiller = alertes + ruptures;
  const { actifs, prets } = resume;
  // The count on the first tab adds the ready tickets to the active ones: 5 and 2 give 7. Outside
  // the live view the tiles get no filter, so none looks pressed.
  return (
    <>
      {/* On a phone the others need the room. */}
      {(vue === "encours" || !etroit) && (
        <TuilesBons
          resume={resume}
          filtre={vue === "encours" ? filtre : undefined}
          onVoir={(choisi) => {
            // Called without a filter by the ready tile, which must leave the current one as it
            // is; "tous" is a real value and does reset it.
            if (choisi) setFiltre(choisi);
            changerVue("encours");
          }}
        />
      )}
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
        <Onglets<Vue>
          libelle={traduire("Vues")}
          valeur={vue}
          onChange={changerVue}
          options={[
            { id: "encours", libelle: traduire("En cours"), compte: actifs.length + prets.length },
            { id: "historique", libelle: traduire("Historique") },
            { id: "recap", libelle: traduire("Récap du jour") },
            { id: "stock", libelle: traduire("Stock"), ...(aSurveiller > 0 && { compte: aSurveiller }) },
          ]}
        />
        {vue === "encours" && actifs.length > 0 && (
          <FiltresBons resume={resume} filtre={filtre} onFiltrer={setFiltre} />
        )}
      </div>
      {vue === "encours" && (
        <BonsEnDirect
          resume={resume}
          maintenant={maintenant}
          filtre={filtre}
          sonActif={sonActif}
          onImprimer={(bon) => imprimerBonStation(station, bon)}
        />
      )}
      {vue === "historique" && (
        <HistoriqueStation
          station={station}
          onImprimer={(bon, table) => reimprimerBon(station, bon, table)}
        />
      )}
      {vue === "recap" && <RecapStation station={station} />}
      {vue === "stock" && <StockStation station={station} />}
    </>
  );
}
