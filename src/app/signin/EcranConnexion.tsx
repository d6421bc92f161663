/*
 * Draws the sign-in screen, where a person picks a profile, types a code and then either goes on
 * to a session or has an arrival or departure recorded. The single `vue` value decides what fills
 * the centre of the frame, and each step replaces it whole, so two steps cannot show at once.
 * Choosing a profile opens the code pad; `identifier` verifies the code first, then picks between
 * clocking, a question about the direction, the choice of a longer code, and sign-in. Clocking
 * ends on a confirmation that leads back to the profiles.
 */
import { ArrowLeft, Clock, Lock, MonitorSmartphone, Store, Users } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { useStore } from "zustand";
import { libelleSynchro } from "@/app/frame/routesNavigation";
import { secteurParId, secteurResolu } from "@/core/access/tables/secteurs";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Pointage } from "@/core/data/documents/personnel";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage, nomAppareil, tirerId } from "@/core/data/ecrireDocument";
import { memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { LONGUEUR_PIN, PIN_DEMO } from "@/core/device/codePin";
import { useMaintenant } from "@/core/device/horloge";
import { definirModeDemo, lirePoste, secteurDemo } from "@/core/device/poste";
import { peutRedemarrer } from "@/core/device/redemarrage";
import { traduire } from "@/core/i18n/traduire";
import { dateDuJourLongue, formaterHeure } from "@/core/settings/dates";
import { fuseauEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { premierMot } from "@/core/settings/textes";
import { sensPointage } from "@/domain/staff/presences";
import { etatReplication } from "@/replication/etatReplication";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { classes } from "@/ui/theme/classes";
import { CadreEntree, TitreVue } from "./CadreEntree";
import {
  entrer,
  fichesPointables,
  noterPointage,
  type PointageNote,
  terminerConnexion,
  verifierCodeConnexion,
} from "./connexion";
import { reprendreConnexion } from "./connexionTransmise";
import { EcranNouveauCodeGerant } from "./EcranNouveauCodeGerant";
import { EtapeCodePin } from "./EtapeCodePin";
import { FenetreDemo } from "./FenetreDemo";
import { ListeProfils } from "./ListeProfils";
import { ConfirmationPointage, DoutePointage } from "./Pointage";

/**
 * The filter builds a new array at each run, and its result is a dependency of the effect that
 * calls `reprendreConnexion`. Without a stable array that effect would run after each render.
 */
const utilisateursActifs = memoriser((utilisateurs: readonly Utilisateur[]) =>
  utilisateurs.filter(({ actif }) => actif),
);

/**
 * A clocking put on hold while the person says which way it goes: who they are, in the shape
 * `pointer` takes, and in `depuis` the doubt returned by `sensPointage`.
 */
interface Doute {
  employeId: string;
  utilisateurId: IdPersonne;
  prenom: string;
  depuis: string;
}

/** What takes the place of the list of profiles. */
type Vue =
  | { nom: "profils" }
  | { nom: "code"; utilisateurId: IdPersonne }
  | { nom: "nouveauCode"; utilisateur: Utilisateur; ancien: string }
  | { nom: "doute"; doute: Doute }
  | { nom: "confirmation"; note: PointageNote };

/**
 * One shared object, so going back to the list while it is already shown gives React the same
 * reference and changes nothing.
 */
const PROFILS: Vue = { nom: "profils" };

/**
 * `pointage` is kept apart from `vue`, so that leaving the code pad returns to the list in the
 * mode it was in. It goes back to false when a clocking has been recorded, or through the button
 * under the list.
 */
export function EcranConnexion() {
  const donnees = useListes();
  const actifs = utilisateursActifs(donnees.utilisateurs);
  // Keyed by user id. It narrows the list in clocking mode and, once the code is verified, gives
  // the employee record to clock.
  const pointables = fichesPointables(donnees, horodatage());
  const [vue, setVue] = useState<Vue>(PROFILS);
  const [pointage, setPointage] = useState(false);
  // Drawn before the clocking and renewed after a recorded one. If `noterPointage` fails, the next
  // try carries the same id instead of a second one.
  const [idPointage, setIdPointage] = useState(() => tirerId("pointage"));
  const revenir = () => setVue(PROFILS);

  // Runs again with each new list of active users, so a member who was not in the list at the
  // first render can still be matched once the list arrives.
  useEffect(() => {
    const membre = reprendreConnexion(actifs);
    if (membre) entrer(membre);
  }, [actifs]);

  // The record comes first. If `noterPointage` rejects, the id, the mode and the view stay as they
  // were, and the failure goes to the caller; by way of `identifier` it reaches the code pad.
  const pointer = async (
    { employeId, utilisateurId, prenom }: Omit<Doute, "depuis">,
    sens: Pointage["sens"],
  ) => {
    const note = await noterPointage({ employeId, sens, utilisateurId, prenom }, idPointage);
    setIdPointage(tirerId("pointage"));
    setPointage(false);
    setVue({ nom: "confirmation", note });
  };

  // Nothing below the first `await` runs unless the code is accepted: a refusal rejects, which is
  // how `EtapeCodePin` expects to be told. On a device that has a post, a person accepted by
  // `estResponsable` whose code is shorter than `LONGUEUR_PIN` is sent to choose a longer one. The
  // others go straight to `terminerConnexion`.
  const identifier = async (utilisateur: Utilisateur, code: string) => {
    await verifierCodeConnexion(utilisateur, code);
    const { _id: utilisateurId, role } = utilisateur;
    // Stays undefined outside clocking mode, which is what sends the person on to the sign-in
    // branches.
    const fiche = pointage ? pointables.get(utilisateurId) : undefined;
    if (fiche) {
      const personne = { employeId: fiche.id, utilisateurId, prenom: premierMot(utilisateur.nom) };
      // Read from the store at this point, not from the render, so that clockings received while
      // the code was being verified count towards the direction.
      const { pointages } = donneesLocales.getState();
      const suivant = sensPointage(pointages, fiche.id, horodatage(), fuseauEtablissement());
      // No doubt means the direction is settled and is recorded at once. Otherwise nothing is
      // written until the person answers.
      if (suivant.doute === undefined) await pointer(personne, suivant.sens);
      else setVue({ nom: "doute", doute: { ...personne, depuis: suivant.doute } });
    } else if (lirePoste() && estResponsable(role) && code.length < LONGUEUR_PIN)
      setVue({ nom: "nouveauCode", utilisateur, ancien: code });
    else terminerConnexion(utilisateur, code);
  };

  // Used twice: as the default view, and in place of the code pad when the chosen user is no
  // longer active.
  const profils = (
    <ChoixProfil
      actifs={actifs}
      pointables={actifs.filter(({ _id }) => pointables.has(_id))}
      pointage={pointage}
      onPointage={setPointage}
      onChoisir={({ _id }) => setVue({ nom: "code", utilisateurId: _id })}
    />
  );
  const contenu = (): ReactNode => {
    switch (vue.nom) {
      case "code": {
        // As the server last sent it: the code may have changed since the profile was chosen.
        const utilisateur = actifs.find(({ _id }) => _id === vue.utilisateurId);
        // The profile can leave the active list while its pad is open. The list then takes its
        // place, although `vue` still says "code".
        if (!utilisateur) return profils;
        return (
          <EtapeCodePin
            personne={utilisateur}
            consigne={
              pointage ? traduire("Votre code pour pointer") : traduire("Saisissez votre code personnel")
            }
            onRetour={revenir}
            verifier={(code) => identifier(utilisateur, code)}
          >
            {!lirePoste() && (
              <p className="text-center text-petit text-encre-2">
                {traduire("Démonstration : le code de chaque profil est {code}.", { code: PIN_DEMO })}
              </p>
            )}
          </EtapeCodePin>
        );
      }
      // Two of the ways out sign the person in, with the new code or with the old one that has
      // just been verified. `onRetour` alone goes back to the list.
      case "nouveauCode":
        return (
          <EcranNouveauCodeGerant
            utilisateur={vue.utilisateur}
            ancien={vue.ancien}
            onFait={(nouveau) => terminerConnexion(vue.utilisateur, nouveau)}
            onPlusTard={() => terminerConnexion(vue.utilisateur, vue.ancien)}
            onRetour={revenir}
          />
        );
      // Cancelling records nothing and leaves clocking mode on, so the person finds the same list
      // again.
      case "doute":
        return (
          <DoutePointage {...vue.doute} onRepondre={(sens) => pointer(vue.doute, sens)} onAnnuler={revenir} />
        );
      case "confirmation":
        return <ConfirmationPointage {...vue.note} onFermer={revenir} />;
      default:
        return profils;
    }
  };
  return (
    <CadreEntree panneau={<PanneauHorloge />} pied={<PiedPoste />}>
      {contenu()}
    </CadreEntree>
  );
}

function PanneauHorloge() {
  const instant = useMaintenant(10_000);
  const { nom } = useReglagesCourants();
  return (
    <>
      {lirePoste() && (
        <p className="mb-5 line-clamp-3 text-petit font-semibold tracking-[0.16em] wrap-anywhere text-laiton uppercase">
          {nom}
        </p>
      )}
      <p className="chiffres text-[clamp(4rem,7.5vw,6.5rem)] leading-none font-bold tracking-tighter">
        {formaterHeure(instant)}
      </p>
      <p className="mt-5 text-lg text-encre-2">{dateDuJourLongue(instant)}</p>
    </>
  );
}

/**
 * Zustand compares the selected value by reference: `libelleSynchro` must return the same object
 * for an unchanged state, or the footer renders for nothing. A missing or empty post name gives
 * the demonstration label.
 */
function PiedPoste() {
  const { texte, point } = useStore(etatReplication, libelleSynchro);
  const poste = lirePoste()?.poste.nom;
  return (
    <>
      <span className="flex items-center gap-2">
        <span className={classes("size-2 rounded-full", point)} />
        {texte}
      </span>
      <span className="flex items-center gap-2">
        <MonitorSmartphone className="size-4" />
        {poste
          ? traduire("Poste « {nom} »", { nom: poste })
          : traduire("Démonstration · {appareil}", { appareil: nomAppareil() })}
      </span>
      <span className="flex items-center gap-2">
        <Lock className="size-4" />
        {traduire("Codes chiffrés sur l'appareil")}
      </span>
    </>
  );
}

interface ProprietesChoix {
  actifs: readonly Utilisateur[];
  /** Those of them who can use the time clock today. */
  pointables: readonly Utilisateur[];
  pointage: boolean;
  onPointage: (pointage: boolean) => void;
  onChoisir: (utilisateur: Utilisateur) => void;
}

/**
 * The empty state depends on `actifs`, not on `pointables`. The clock button shows if somebody can
 * clock or if the mode is already on: with five active users and none able to clock it is hidden
 * in sign-in mode, yet it stays in clocking mode as the way back.
 */
function ChoixProfil({ actifs, pointables, pointage, onPointage, onChoisir }: ProprietesChoix) {
  const { nom } = useReglagesCourants();
  return (
    <>
      <p className="mb-1 line-clamp-2 text-center text-petit font-semibold wrap-anywhere text-laiton lg:hidden">
        {nom}
      </p>
      <TitreVue
        key={String(pointage)}
        titre={pointage ? traduire("Pointage") : traduire("Qui prend le service ?")}
      >
        {pointage
          ? traduire(
              "Choisissez votre profil, puis votre code : votre arrivée ou votre départ est noté, sans ouvrir de session.",
            )
          : traduire("Sélectionnez votre profil pour vous identifier.")}
      </TitreVue>
      {actifs.length ? (
        <ListeProfils profils={pointage ? pointables : actifs} cle={({ _id }) => _id} onChoisir={onChoisir} />
      ) : (
        <EtatVide
          icone={Users}
          titre={traduire("Aucun profil pour l'instant")}
          description={traduire(
            "Les membres de l'équipe apparaîtront ici dès que la synchronisation avec l'établissement aura abouti.",
          )}
        />
      )}
      {(pointables.length > 0 || pointage) && (
        <Bouton
          variante="fantome"
          icone={pointage ? ArrowLeft : Clock}
          onClick={() => onPointage(!pointage)}
          className="mx-auto mt-5 flex"
        >
          {pointage ? traduire("Revenir à la connexion") : traduire("Pointer mon arrivée ou mon départ")}
        </Bouton>
      )}
      {!lirePoste() && <BandeauDemo />}
    </>
  );
}

function BandeauDemo() {
  const [choix, setChoix] = useState(false);
  const associer = async () => {
    // Asked before anything changes: a refusal leaves the demonstration as it was. The mode is
    // then switched before the reload, which discards the running page.
    if (!(await peutRedemarrer())) return;
    definirModeDemo(false);
    location.reload();
  };
  return (
    <div className="carte mt-5 flex flex-wrap items-center justify-center gap-2 p-3">
      <p className="w-full text-center text-petit text-encre-2">
        {traduire("Démonstration : {secteur}", { secteur: secteurParId(secteurResolu(secteurDemo())).nom })}
      </p>
      <Bouton icone={Store} onClick={() => setChoix(true)}>
        {traduire("Changer de secteur")}
      </Bouton>
      <Bouton variante="fantome" onClick={associer}>
        {traduire("Associer ce poste à un établissement")}
      </Bouton>
      {choix && <FenetreDemo onFermer={() => setChoix(false)} />}
    </div>
  );
}
