/*
 * Shows the day's board: expected arrivals, departures due and a card for each active room, all
 * narrowed by one search box. The search is applied before anything is counted, so the numbers in
 * the list headers are those of the matches. Both lists share one component, which is told through
 * functions which instant to show and when it is late. A press on a stay or card opens a window
 * through ouvrir, except the button marking a room as done, which writes, rereads the data and
 * then notifies.
 */
import { LogIn, LogOut, Wrench } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure, jourLocal } from "@/core/settings/dates";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { comparerNumerotes, comparerTextes, sansAccents } from "@/core/settings/textes";
import {
  arriveesAttendues,
  chambresActives,
  departsDus,
  ETATS_CHAMBRE,
  type EtatChambre,
  etatsChambres,
} from "@/domain/bookings/chambresDuJour";
import type { SejourSuivi } from "@/domain/bookings/sejours";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes, type Icone } from "@/ui/theme/classes";
import { iconeChambre } from "@/ui/theme/icones";
import { enregistrerMenage } from "@/writers/bookings/sejours";
import type { FenetreSejours } from "./fenetres";
import { PastilleSejour } from "./PastilleSejour";
import type { ProprietesOnglet } from "./proprietesOnglet";
import { useSejours } from "./useSejours";

/** Who comes and who goes today, and every room. */
export function OngletJour({ ouvrir }: ProprietesOnglet) {
  const { donnees, tous, aujourdhui, maintenant, fuseau, nomChambre } = useSejours();
  const [recherche, setRecherche] = useState("");
  // The search is cut at spaces, so "12 awa" becomes two words to find. An empty search gives one
  // empty word, which every text contains, so everything passes without a special case.
  const mots = sansAccents(recherche).split(/\s+/);
  // Every word must be found, in any order and in any of the texts: "awa 12" finds room 12 with
  // the guest Awa. Missing texts may be passed as they are, since join turns undefined into
  // nothing.
  const trouve = (...textes: (string | undefined)[]) => {
    // The space between the texts keeps a word from matching across two of them: room "1" and type
    // "2 lits" don't answer to "12". Accents are removed here as they are from the search, or the
    // two sides would not meet.
    const contenu = sansAccents(textes.join(" "));
    return mots.every((mot) => contenu.includes(mot));
  };
  // Arrivals and departures are searched by room name and guest only, while the cards below also
  // answer to the room type and the label of their state.
  const dansRecherche = ({ chambreId, client }: SejourSuivi) => trouve(nomChambre(chambreId), client.nom);
  // Breaks ties between stays of the same instant, by the name of the room and not by its id.
  const parChambre = (a: SejourSuivi, b: SejourSuivi) =>
    comparerNumerotes(nomChambre(a.chambreId), nomChambre(b.chambreId));
  // States are worked out from all stays first and filtered after, so a search never changes the
  // state of a room. The guest searched is the occupant, or the expected one when nobody is in,
  // which is also the name the card shows.
  const etats = etatsChambres(chambresActives(donnees.ressources), tous, donnees.menages, {
    aujourdhui,
    fuseau,
  }).filter(({ chambre: { nom, typeChambre }, etat, occupant, attendu }) =>
    trouve(nom, typeChambre, ETATS_CHAMBRE[etat].libelle, (occupant ?? attendu)?.client.nom),
  );
  // Earliest first; comparerTextes gives 0 for equal instants and the room then decides. The sort
  // works in place, but on the new array made by filter, so the shared list of stays keeps its
  // order.
  const arrivees = arriveesAttendues(tous, aujourdhui, fuseau)
    .filter(dansRecherche)
    .sort((a, b) => comparerTextes(a.arrivee, b.arrivee) || parChambre(a, b));
  const departs = departsDus(tous, aujourdhui, fuseau)
    .filter(dansRecherche)
    .sort((a, b) => comparerTextes(a.depart, b.depart) || parChambre(a, b));
  const ouvrirSejour = (sejourId: string) => ouvrir({ genre: "sejour", sejourId });
  // Counted after the search. With no arrival and one departure both lists stay, the first showing
  // its empty text; with none at all the column disappears and the rooms take the full width.
  const mouvements = arrivees.length + departs.length > 0;
  return (
    <>
      <FinDeLigne>
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Chambre ou client")}
          className="w-full lg:w-72"
        />
      </FinDeLigne>
      <div className={classes("grid items-start gap-4", mouvements && "xl:grid-cols-[minmax(0,1fr)_22rem]")}>
        {mouvements && (
          <div className="grid items-start gap-4 max-xl:lg:grid-cols-2 xl:order-last">
            <ListeSejoursDuJour
              titre={traduire("Arrivées attendues")}
              icone={LogIn}
              sejours={arrivees}
              vide={traduire("Aucune arrivée attendue.")}
              quand={({ arrivee }) => arrivee}
              enRetard={({ arrivee }) => jourDansFuseau(arrivee, fuseau) < aujourdhui}
              onOuvrir={ouvrirSejour}
            />
            <ListeSejoursDuJour
              titre={traduire("Départs du jour")}
              icone={LogOut}
              sejours={departs}
              vide={traduire("Aucun départ aujourd’hui.")}
              quand={({ depart }) => depart}
              enRetard={({ depart }) => depart < maintenant}
              onOuvrir={ouvrirSejour}
            />
          </div>
        )}
        <div className="grid grid-cols-2 gap-3 sm:grid-cols-[repeat(auto-fill,minmax(12rem,1fr))]">
          {etats.map((etat) => (
            <CarteChambre key={etat.chambre._id} etat={etat} maintenant={maintenant} ouvrir={ouvrir} />
          ))}
        </div>
      </div>
      {!etats.length && !mouvements && <TexteVide>{traduire("Aucun résultat")}</TexteVide>}
    </>
  );
}

/**
 * What makes the two lists differ. The component knows nothing of arrivals or departures, so a
 * rule proper to one of them belongs in the caller.
 */
interface ProprietesListe {
  titre: string;
  icone: Icone;
  sejours: readonly SejourSuivi[];
  /** Said when there is none. */
  vide: string;
  /**
   * Gives the instant the row shows, as text: the planned arrival in one list, the planned
   * departure in the other.
   */
  quand: (sejour: SejourSuivi) => string;
  /**
   * Turns the time red. Arrivals are late by the day and departures by the instant: an arrival
   * planned for 14:00 today is not late at 18:00, but a departure planned for 12:00 is late a
   * minute after.
   */
  enRetard: (sejour: SejourSuivi) => boolean;
  onOuvrir: (sejourId: string) => void;
}

/**
 * The hour alone is shown when the instant falls today, otherwise the day and month come with it,
 * so a stay left over from yesterday can't be read as one of today.
 */
function ListeSejoursDuJour({ titre, icone, sejours, vide, quand, enRetard, onOuvrir }: ProprietesListe) {
  const { nomChambre, aujourdhui } = useSejours();
  return (
    <CadreCarte>
      <EnteteCarte icone={icone} titre={titre} actions={<Pastille>{sejours.length}</Pastille>} />
      {!sejours.length && <TexteVide>{vide}</TexteVide>}
      <ul className="divide-y divide-trait">
        {sejours.map((sejour) => (
          <li key={sejour._id}>
            <button
              type="button"
              onClick={() => onOuvrir(sejour._id)}
              className="flex w-full items-center gap-3 px-4 py-2.5 text-left transition-colors hover:bg-surface-2 focus-visible:-outline-offset-2"
            >
              <b className="chiffres max-w-1/3 min-w-10 text-lg leading-6 wrap-anywhere">
                {nomChambre(sejour.chambreId)}
              </b>
              <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2">
                <span className="font-medium wrap-anywhere">{sejour.client.nom}</span>
                <PastilleSejour sejour={sejour} />
              </span>
              <span
                className={classes(
                  "chiffres shrink-0 text-right text-petit",
                  enRetard(sejour) ? "font-semibold text-danger" : "text-encre-2",
                )}
              >
                {jourLocal(quand(sejour)) === aujourdhui
                  ? formaterHeure(quand(sejour))
                  : formaterDate(quand(sejour), {
                      day: "numeric",
                      month: "short",
                      hour: "2-digit",
                      minute: "2-digit",
                    })}
              </span>
            </button>
          </li>
        ))}
      </ul>
    </CadreCarte>
  );
}

/**
 * Colours by room state. They are set as text colours because the dot is filled with bg-current
 * and so follows the label beside it. CarteChambre looks them up by etat, so each state of a room
 * needs its key here.
 */
const POINTS = {
  libre: "text-succes",
  occupee: "text-laiton",
  attendue: "text-info",
  aFaire: "text-alerte",
  horsService: "text-danger",
} as const;

interface ProprietesCarte extends Pick<ProprietesOnglet, "ouvrir"> {
  etat: EtatChambre;
  /**
   * Handed down by the tab, so the cards judge a passed departure by the same clock as the list of
   * departures.
   */
  maintenant: string;
}

/**
 * The whole card can be pressed without putting a button inside a button. An empty button is
 * stretched over the card, and the contents drawn above it let presses through with
 * pointer-events-none. The button marking the room as done comes later and is positioned too, so
 * it lies on top and takes its own presses; without relative it would end up beneath.
 */
function CarteChambre({ etat: chambreDuJour, maintenant, ouvrir }: ProprietesCarte) {
  // aFaire is a flag apart from etat, and the button for a room done reads the flag. It stays
  // hidden while there is an occupant.
  const { chambre, etat, occupant, attendu, aFaire } = chambreDuJour;
  const { _id: chambreId, nom, typeChambre, horsService } = chambre;
  const { occupe, ecrire } = useEcriture();
  // The guest in the room comes before the one expected, both for the name shown and for the
  // window opened.
  const sejour = occupant ?? attendu;
  // A press opens the stay if there is one; a free room without one opens the entry form for that
  // room, with immediat set. In the other cases, such as a room out of service with no stay, there
  // is nothing to open and the button is disabled.
  const suivante: FenetreSejours | undefined = sejour
    ? { genre: "sejour", sejourId: sejour._id }
    : etat === "libre"
      ? { genre: "saisie", chambreId, immediat: true }
      : undefined;
  // Goes through ecrire so that occupe can show the button as loading during the write.
  const faire = () =>
    ecrire(async () => {
      // The order matters: the write is awaited, then the data is read again so the card shows the
      // new state, and only then is success announced. If the write fails, the two lines after it
      // don't run. A new id is drawn at each press.
      await enregistrerMenage(chambreDuJour, auteurCourant(), tirerId("menage"));
      await relireDonnees();
      notifier(traduire("Chambre faite"), { detail: nom });
    });
  return (
    <div
      className={classes(
        "carte relative flex flex-col gap-2 p-3",
        etat === "horsService" && "bg-surface-2 shadow-none",
      )}
    >
      <button
        type="button"
        aria-label={traduire("Chambre {nom}", { nom })}
        disabled={!suivante}
        onClick={() => suivante && ouvrir(suivante)}
        className="absolute inset-0 rounded-2xl transition-colors enabled:hover:bg-surface-2"
      />
      <span className="pointer-events-none relative flex items-start gap-2.5">
        <TuileIcone
          icone={iconeChambre(typeChambre)}
          ton={ETATS_CHAMBRE[etat].ton}
          className={classes("size-9", etat === "horsService" && "opacity-50")}
        />
        <span className="min-w-0 flex-1">
          <b className="chiffres block text-lg leading-5 wrap-anywhere">{nom}</b>
          {typeChambre && <span className="block text-xs text-encre-3 wrap-anywhere">{typeChambre}</span>}
        </span>
      </span>
      <span className="pointer-events-none relative flex flex-1 flex-col gap-0.5 text-petit">
        <span className={classes("flex items-center gap-1.5 font-medium", POINTS[etat])}>
          <span aria-hidden="true" className="size-2 shrink-0 rounded-full bg-current" />
          {ETATS_CHAMBRE[etat].libelle}
        </span>
        {horsService && (
          <span className="flex gap-1.5 text-encre-3">
            <Wrench aria-hidden="true" className="mt-0.5 size-3.5 shrink-0" />
            <span className="min-w-0 wrap-anywhere">{horsService}</span>
          </span>
        )}
        {sejour && <span className="wrap-anywhere">{sejour.client.nom}</span>}
        {occupant && (
          <span
            className={classes(
              "text-xs",
              occupant.depart < maintenant ? "font-semibold text-danger" : "text-encre-3",
            )}
          >
            {occupant.formule === "passage"
              ? traduire("jusqu’à {heure}", { heure: formaterHeure(occupant.depart) })
              : traduire("départ {date}", {
                  date: formaterDate(occupant.depart, { weekday: "short", day: "numeric" }),
                })}
          </span>
        )}
      </span>
      {aFaire && !occupant && (
        <Bouton taille="sm" className="relative self-start" chargement={occupe} onClick={faire}>
          {traduire("Chambre faite")}
        </Bouton>
      )}
    </div>
  );
}
