import { ClipboardPen, Maximize, Minimize, Play, Volume2, VolumeX } from "lucide-react";
import { type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from "react";
import { Navigate, useParams, useSearchParams } from "react-router";
import { useShallow } from "zustand/react/shallow";
import { aDroit } from "@/core/access/droits";
import { ecranAccueil } from "@/core/access/ecranAccueil";
import { postesCourants } from "@/core/access/postesPreparation";
import { nomUtilisateur } from "@/core/access/roles";
import type { Quart } from "@/core/data/documents/atelier";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { instantCourant, maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { minutesDepuis } from "@/core/settings/durees";
import { reglagesCourants } from "@/core/settings/reglagesEtablissement";
import { premierMot } from "@/core/settings/textes";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { FenetreCloturerService } from "@/dialogs/till/FenetreCloturerService";
import { debutHistorique } from "@/domain/orders/debutHistorique";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { type BonStation, bonsEnCours, lignesAFaire, resumeBons } from "@/domain/service/bonsEnCours";
import { type BilanQuart, bilanQuart, quartOuvert, quartsOuverts } from "@/domain/service/quarts";
import { stockStation } from "@/domain/service/stockStation";
import { stockCourant } from "@/domain/stock/niveaux";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { Onglets } from "@/ui/blocks/Onglets";
import { iconePoste } from "@/ui/theme/NomPoste";
import { bipStation } from "@/ui/theme/sons";
import { prendreService } from "@/writers/sales/services";
import { autresRubriques } from "../autresRubriques";
import { useNouveautes } from "../useNouveautes";
import { AccueilService, BandeauMonService } from "./AccueilService";
import { garderSonStation, imprimerBonStation, reimprimerBon, sonStationActive } from "./actionsBons";
import { BonsEnDirect, type FiltreBons, FiltresBons, TuilesBons } from "./BonsEnDirect";
import { texteArticles } from "./CarteBon";
import { HistoriqueStation } from "./HistoriqueStation";
import { RecapStation } from "./RecapStation";
import { StockStation } from "./StockStation";
import { useEcranDeService } from "./useEcranDeService";

/** What the bar, the kitchen or an added station has to make. */
export function EcranStation() {
  const { station = "bar" } = useParams();
  const utilisateur = sessionUtilisateur((session) => session.utilisateur);
  const { peutOuvrir } = postesCourants();
  const membre = donneesLocales(({ utilisateurs }) => indexerParId(utilisateurs).get(utilisateur?._id ?? ""));
  if (!utilisateur) return null;
  if (!peutOuvrir(utilisateur, station)) {
    const accueil = ecranAccueil(utilisateur.role, (membre ?? utilisateur).postes);
    return <Navigate replace to={accueil === `/station/${station}` ? "/aucun-acces" : accueil} />;
  }
  return <Station key={station} station={station} utilisateur={utilisateur} />;
}

interface Proprietes {
  station: string;
  utilisateur: Utilisateur;
}

const VUES = ["encours", "historique", "recap", "stock"] as const;
type Vue = (typeof VUES)[number];

function useVue(): [Vue, (vue: Vue) => void] {
  const [adresse, changerAdresse] = useSearchParams();
  const vue = VUES.find((une) => une === adresse.get("vue")) ?? "encours";
  return [
    vue,
    (suivante) => changerAdresse(suivante === "encours" ? {} : { vue: suivante }, { replace: true }),
  ];
}

function Station({ station, utilisateur }: Proprietes) {
  const { _id: moi, nom, role } = utilisateur;
  const maintenant = instantCourant(10_000);
  const debut = debutHistorique(reglagesCourants().historique, maintenant);
  const bons = donneesLocales((donnees) => bonsEnCours(donnees, station, debut));
  const resume = resumeBons(bons, maintenant);
  const quart = donneesLocales((donnees) => quartOuvert(donnees, moi, station));
  const collegues = donneesLocales(
    useShallow((donnees) => [
      ...new Set(
        quartsOuverts(donnees, station)
          .filter(({ parId }) => parId !== moi)
          .map(({ parId }) => nomUtilisateur(donnees, parId)),
      ),
    ]),
  );
  const [sonActif, setSonActif] = useState(sonStationActive);
  const [dernier, setDernier] = useState<BilanQuart>();
  useAnnonces(station, bons, resume.actifs, sonActif);
  // The session of somebody who runs the house doesn't stay open in a kitchen.
  useEcranDeService(quart !== undefined && role !== "proprietaire" && role !== "gerant");

  const prendre = async () => {
    setDernier(undefined);
    try {
      await prendreService(station, moi);
      await relireDonnees();
    } catch (echec) {
      notifier(traduire("Échec de l'enregistrement"), { ton: "erreur", detail: (echec as Error).message });
    }
  };
  const basculerSon = () => {
    setSonActif(!sonActif);
    garderSonStation(!sonActif);
    if (!sonActif) bipStation();
  };
  const preparateur = role === "barman" || role === "cuisinier";
  const entete = (
    <EnteteStation
      station={station}
      maintenant={maintenant}
      sonActif={sonActif}
      onSon={basculerSon}
      onPrendre={quart || preparateur ? undefined : prendre}
    >
      {quart && (
        <MonService
          quart={quart}
          utilisateur={utilisateur}
          collegues={collegues}
          maintenant={maintenant}
          aPreparer={resume.actifs.length}
          onCloture={setDernier}
        />
      )}
    </EnteteStation>
  );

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
  <div className="flex flex-col gap-2.5 p-3 sm:px-5 sm:pb-5">{children}</div>
);

/** Sooner, a slip that another tablet has begun may not have printed yet where the paper is. */
const MINUTES_BON_TARDIF = 10;
const HEURES_BON_PERIME = 12;

/** Sounds and prints the tickets that come, and says which ones were called off. */
function useAnnonces(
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

interface ProprietesMonService {
  quart: Quart;
  utilisateur: Utilisateur;
  collegues: readonly string[];
  maintenant: number;
  aPreparer: number;
  onCloture: (bilan: BilanQuart) => void;
}

function MonService({
  quart,
  utilisateur,
  collegues,
  maintenant,
  aPreparer,
  onCloture,
}: ProprietesMonService) {
  const { _id, nom, role } = utilisateur;
  const listes = donneesLocales(
    useShallow(({ lignes, etats, quarts, finsQuarts }) => ({ lignes, etats, quarts, finsQuarts })),
  );
  const [ouverte, setOuverte] = useState(false);
  const bilan = bilanQuart(listes, quart, new Date(maintenant).toISOString());
  return (
    <>
      <BandeauMonService
        bilan={bilan}
        nom={nom}
        role={role}
        collegues={collegues}
        onCloturer={() => setOuverte(true)}
      />
      {ouverte && (
        <FenetreCloturerService
          bilan={bilan}
          nom={nom}
          parId={_id}
          aPreparer={aPreparer}
          onFermer={() => setOuverte(false)}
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
  const [filtre, setFiltre] = useState<FiltreBons>("tous");
  const stock = donneesLocales(stockCourant);
  const catalogue = donneesLocales(
    useShallow(({ produits, categories, ruptures }) => ({ produits, categories, ruptures })),
  );
  const { alertes, ruptures } = stockStation({ ...catalogue, stock }, station);
  const aSurveiller = alertes + ruptures;
  const { actifs, prets } = resume;
  return (
    <>
      <TuilesBons
        resume={resume}
        onVoir={(choisi) => {
          if (choisi) setFiltre(choisi);
          changerVue("encours");
        }}
      />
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

const suivrePleinEcran = (prevenir: () => void) => {
  document.addEventListener("fullscreenchange", prevenir);
  return () => document.removeEventListener("fullscreenchange", prevenir);
};
const estPleinEcran = () => document.fullscreenElement !== null;

const basculerPleinEcran = () =>
  (estPleinEcran() ? document.exitFullscreen() : document.documentElement.requestFullscreen()).catch(
    () => {},
  );

interface ProprietesEntete {
  station: string;
  maintenant: number;
  sonActif: boolean;
  onSon: () => void;
  /** Missing for those who are on duty, or who take their shift on the page itself. */
  onPrendre?: () => Promise<void>;
  /** The shift under way. */
  children: ReactNode;
}

function EnteteStation({ station, maintenant, sonActif, onSon, onPrendre, children }: ProprietesEntete) {
  const { ajoutes, nom } = postesCourants();
  const role = sessionUtilisateur((session) => session.utilisateur?.role);
  const coupe = donneesLocales(({ sync }) => sync === "hors-ligne" || sync === "erreur");
  const pleinEcran = useSyncExternalStore(suivrePleinEcran, estPleinEcran);
  const [demande, setDemande] = useState(false);
  const [occupe, setOccupe] = useState(false);
  const { demande: FenetreDemande } = autresRubriques;
  const Symbole = iconePoste(station, ajoutes);
  return (
    <header className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <span className="grid size-11 shrink-0 place-items-center rounded-xl bg-laiton/10 text-laiton">
        <Symbole className="size-6" />
      </span>
      <div className="min-w-0 flex-1 max-sm:min-w-48">
        <h1 className="flex items-baseline gap-2.5 text-[22px] leading-7 font-bold tracking-tight">
          <span className="min-w-0 truncate">{nom(station)}</span>
          <span className="chiffres shrink-0">{formaterHeure(maintenant)}</span>
        </h1>
        <p className="flex items-center gap-2 text-[13px] leading-4.5 text-encre-3">
          {coupe ? (
            <>
              <span aria-hidden="true" className="size-2 shrink-0 rounded-full bg-alerte" />
              <b className="font-semibold text-alerte">{traduire("Hors ligne")}</b>
              <span className="max-md:hidden">
                {traduire("Les opérations sont enregistrées et seront envoyées au retour du réseau.")}
              </span>
            </>
          ) : (
            <>
              <PointPulse />
              {traduire("En direct")}
              <span className="max-xl:hidden">
                {"· "}
                {traduire("Bons de préparation, mis à jour en temps réel")}
              </span>
            </>
          )}
        </p>
      </div>
      {children}
      <div className="order-2 flex items-center gap-2">
        <BoutonIcone
          variante="secondaire"
          icone={sonActif ? Volume2 : VolumeX}
          libelle={sonActif ? traduire("Son activé") : traduire("Son coupé")}
          aria-pressed={sonActif}
          onClick={onSon}
          className="size-11"
        />
        <BoutonIcone
          variante="secondaire"
          icone={pleinEcran ? Minimize : Maximize}
          libelle={pleinEcran ? traduire("Quitter le plein écran") : traduire("Plein écran")}
          onClick={basculerPleinEcran}
          className="size-11 max-sm:hidden"
        />
        {FenetreDemande && aDroit(role, "achats.demander") && (
          <Bouton icone={ClipboardPen} onClick={() => setDemande(true)}>
            <span className="sm:hidden">{traduire("Demande")}</span>
            <span className="max-sm:hidden">{traduire("Demande d’achat")}</span>
          </Bouton>
        )}
        {onPrendre && (
          <Bouton
            icone={Play}
            chargement={occupe}
            onClick={async () => {
              setOccupe(true);
              await onPrendre();
              setOccupe(false);
            }}
          >
            {traduire("Prendre mon service")}
          </Bouton>
        )}
      </div>
      {demande && FenetreDemande && <FenetreDemande poste={station} onFermer={() => setDemande(false)} />}
    </header>
  );
}
