/*
 * Lists the staff who may clock, with what is known of each for one day, and lets the manager
 * clock them in or out when that day is today. `AppelDuJour` works out one situation per employee
 * and hands it to `Appel`, which turns it into badges, a menu and, for today, a `Pointer`. Windows
 * are opened through the `ouvrir` of the parent; only `Pointer` writes here, and it reads the data
 * again afterwards so that the line shows the new state.
 */
import { AlarmClock, CalendarOff, LogIn, LogOut, UsersRound } from "lucide-react";
import { type ReactNode, useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import type { Pointage } from "@/core/data/documents/personnel";
import { relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterJour } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { NATURES_ABSENCE } from "@/domain/staff/libellesPersonnel";
import { peutPointer } from "@/domain/staff/presences";
import { estJustifie } from "@/domain/staff/retards";
import { type SituationEmploye, situationDuJour } from "@/domain/staff/situations";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { useEcriture } from "@/ui/forms/useEcriture";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import { classes } from "@/ui/theme/classes";
import { useEcranEtroit } from "@/ui/theme/ecranLarge";
import { enregistrerPointage } from "@/writers/staff/personnel";
import { PhotoEmploye } from "../employee/PhotoEmploye";
import type { SuiteFenetre } from "../fenetres";
import { usePersonnel } from "../usePersonnel";
import { horairePrevu, posteEtHoraire } from "./posteEtHoraire";

type Ouvrir = Pick<SuiteFenetre, "ouvrir">;

/** Who came on a day, with the clock for those who have no code. */
export function AppelDuJour({ vues, ouvrir }: Ouvrir & { vues: ReactNode }) {
  const personnel = usePersonnel();
  const { donnees, tous, aujourdhui, maintenant } = personnel;
  // Undefined means "today, whatever it is": a screen left open passes to the new day by itself.
  // Choosing today in the date field sets it back to undefined, so that the day is not pinned.
  const [choisi, setChoisi] = useState<Jour>();
  const jour = choisi ?? aujourdhui;
  const enCours = jour === aujourdhui;
  // The right to clock is judged for today and now, not for `jour`: going back to an earlier day
  // keeps the same people and changes only their situations.
  const employes = tous.filter((employe) => peutPointer(donnees.pointages, employe, aujourdhui, maintenant));
  const situations = employes.map((employe) => situationDuJour(donnees, employe, jour, personnel));
  return (
    <CadreCarte>
      <EnteteCarte
        titre={
          <span className="inline-block first-letter:uppercase">
            {formaterJour(jour, { weekday: "long", day: "numeric", month: "long" })}
          </span>
        }
        aide={
          enCours
            ? traduirePluriel(
                situations.filter(({ present }) => present).length,
                "{n} présent sur {total} · chacun pointe avec son code depuis l’écran de connexion",
                "{n} présents sur {total} · chacun pointe avec son code depuis l’écran de connexion",
                { total: employes.length },
              )
            : traduire("Pointages de la journée")
        }
        actions={
          <>
            {vues}
            <ChoixDate
              pas="jour"
              valeur={jour}
              actuelle={aujourdhui}
              max={aujourdhui}
              onChange={(autre) => setChoisi(autre === aujourdhui ? undefined : autre)}
            />
          </>
        }
      />
      {employes.length ? (
        <ul className="divide-y divide-trait">
          {situations.map((situation) => (
            <Appel
              key={situation.employe.id}
              situation={situation}
              jour={jour}
              enCours={enCours}
              ouvrir={ouvrir}
            />
          ))}
        </ul>
      ) : (
        <EtatVide icone={UsersRound} titre={traduire("Aucun employé en poste")} />
      )}
    </CadreCarte>
  );
}

interface ProprietesAppel extends Ouvrir {
  situation: SituationEmploye;
  jour: Jour;
  /** The day that is shown is today. */
  enCours: boolean;
}

/**
 * One line of the list. The name opens the employee, the menu notes a lateness or an absence, and
 * the last button clocks.
 */
function Appel({ situation, jour, enCours, ouvrir }: ProprietesAppel) {
  const { employe, absence, prevu, arrivee, depart, retard, present } = situation;
  const { id: employeId, nom } = employe;
  const { minutes, note } = retard;
  const justifie = estJustifie(retard);
  // Only minutes that are not justified alert: 12 minutes late is "alerte", the same 12 justified
  // is "succes", and so is an arrival with 0.
  const tonRetard = minutes > 0 && !justifie ? "alerte" : "succes";
  // Takes the value of `present`, a time, and not just true. It covers somebody still in from a
  // clocking that is not of this day: in at 22:00, still there at 01:00, the new day has neither
  // arrival nor departure and yet the person is present.
  const depuisHier = enCours && !arrivee && !depart && present;
  // False at 0 minutes, which keeps "+0 min" from being shown.
  const plus = minutes > 0 && traduire("+{n} min", { n: minutes });
  const etroit = useEcranEtroit();
  const actions: ActionMenu[] = [
    {
      libelle: traduire("Noter un retard de {nom}", { nom }),
      icone: AlarmClock,
      // A note wins over the clock, even at 0, which `??` keeps. Without a note, 12 calculated
      // minutes are proposed as 12, but 0 becomes undefined through `||`, so the field opens empty
      // rather than claiming an arrival on time.
      agir: () =>
        ouvrir({
          genre: "retard",
          retard: {
            employeId,
            jour,
            minutes: note?.minutes ?? (minutes || undefined),
            justifie: note?.justifie,
            motif: note?.motif,
          },
        }),
    },
  ];
  // A day that already has an absence doesn't offer a second one.
  if (!absence)
    actions.push({
      libelle: traduire("Noter une absence de {nom}", { nom }),
      icone: CalendarOff,
      agir: () => ouvrir({ genre: "absence", employeId, jour }),
    });
  // The minutes sit in the badge of the arrival; a lateness noted without any clocking gets a
  // badge of its own. "Pas de pointage" needs all four to be missing: arrival, departure, absence
  // and a presence carried over from before.
  const marques = (
    <>
      {absence && <Pastille ton="info">{NATURES_ABSENCE[absence.nature].libelle}</Pastille>}
      {arrivee ? (
        <Pastille ton={tonRetard}>
          {joindre(traduire("Arrivée {heure}", { heure: formaterHeure(arrivee) }), plus)}
        </Pastille>
      ) : (
        plus && <Pastille ton={tonRetard}>{plus}</Pastille>
      )}
      {justifie && minutes > 0 && <Pastille ton="succes">{traduire("Justifié")}</Pastille>}
      {depart && <Pastille>{traduire("Départ {heure}", { heure: formaterHeure(depart) })}</Pastille>}
      {depuisHier && (
        <Pastille ton="succes">
          {traduire("Présent depuis {heure}", { heure: formaterHeure(depuisHier) })}
        </Pastille>
      )}
      {!arrivee && !depart && !absence && !depuisHier && (
        <span className={classes("text-xs font-normal text-encre-3", enCours && "max-sm:hidden")}>
          {traduire("Pas de pointage")}
        </span>
      )}
    </>
  );
  // Clocking is offered for today only, since `Pointer` sends no time with it. The direction is
  // the opposite of the present state, and the button stands out when a slot is planned with
  // neither arrival nor absence. On a narrow screen the planned hours take the place of the longer
  // detail, which comes back when there are none.
  return (
    <li className="flex items-center gap-2 px-4 py-1 max-sm:px-3">
      <button
        type="button"
        onClick={() => ouvrir({ genre: "employe", employeId })}
        className="min-h-11 min-w-0 flex-1 text-left text-sm font-medium"
      >
        <IdentiteLigne
          // On a phone the name needs the room.
          image={!etroit && <PhotoEmploye employeId={employeId} nom={nom} taille="sm" />}
          nom={nom}
          marques={marques}
          detail={(etroit && horairePrevu(situation)) || posteEtHoraire(situation)}
        />
      </button>
      <MenuActions actions={actions} />
      {enCours && (
        <Pointer
          employeId={employeId}
          nom={nom}
          sens={present ? "depart" : "arrivee"}
          attendu={!!prevu && !arrivee && !absence}
        />
      )}
    </li>
  );
}

interface ProprietesPointer {
  employeId: string;
  nom: string;
  /**
   * Decides what is written as well as the icon and the words of the button.
   */
  sens: Pointage["sens"];
  /** They should be here, or soon. */
  attendu: boolean;
}

/** The manager clocks somebody in or out. */
function Pointer({ employeId, nom, sens, attendu }: ProprietesPointer) {
  const { occupe, ecrire } = useEcriture();
  // Drawn before the click and replaced only after a write that succeeded: a second try after a
  // failure sends the same id instead of a second clocking. The function form draws it once per
  // mount, not at each render.
  const [id, setId] = useState(() => tirerId("pointage"));
  const arrive = sens === "arrivee";
  // The order matters. A write that fails throws before the new id and the message, so nothing is
  // announced that was not kept. `ecrire` is given the whole function, reading included, because
  // it is the fresh data that turns `sens` round.
  const pointer = async () => {
    await enregistrerPointage({ employeId, sens, parId: auteurCourant(), par: "responsable" }, id);
    setId(tirerId("pointage"));
    notifier(arrive ? traduire("Arrivée notée") : traduire("Départ noté"), {
      detail: joindre(nom, formaterHeure(maintenantServeur())),
    });
    // Until then the button would clock the same again.
    await relireDonnees();
  };
  return (
    <Bouton
      taille="sm"
      variante={attendu ? "principal" : "secondaire"}
      icone={arrive ? LogIn : LogOut}
      chargement={occupe}
      onClick={() => void ecrire(pointer)}
      className="min-w-26"
    >
      {arrive ? traduire("Arrivée¦pointage") : traduire("Départ¦pointage")}
    </Bouton>
  );
}
