/*
 * Takes on a member of the organisation in two steps: pick somebody from a list, then give a role
 * for this establishment. The main component loads the list once and keeps it with the error and
 * the person picked, and that pick decides which step is shown. Going back only clears the pick,
 * so the list returns without another request. Both steps use the same frame, and the second saves
 * through its own form.
 */
import { Building2, LoaderCircle, UsersRound } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { libelleRole } from "@/core/access/libellesRoles";
import type { MembreOrganisation } from "@/core/device/apiGestion";
import { ActionAnnulee, notifier, texteEchec } from "@/core/device/notifications";
import { identiteEtablissement } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { joindre, premierMot } from "@/core/settings/textes";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { affecterMembreOrganisation, listerMembresOrganisation } from "@/writers/staff/gestionMembres";
import { ChoixRole } from "./ChoixRole";
import { usePouvoirs } from "./useEquipe";

interface Proprietes {
  onFermer: () => void;
}

/**
 * The role of the first assignment, whether it is active or not, and "serveur" for somebody
 * without any. It gives the avatar its role and the form its starting choice.
 */
const roleAilleurs = ({ affectations }: MembreOrganisation) => affectations[0]?.role ?? "serveur";

/** Takes on somebody who works in another establishment of the organisation. */
export function FenetreMembreExterne({ onFermer }: Proprietes) {
  // `undefined` means still loading, while an empty list means that nobody is left to take on;
  // `Membres` shows them differently.
  const [membres, setMembres] = useState<readonly MembreOrganisation[]>();
  const [erreur, setErreur] = useState("");
  const [choisi, setChoisi] = useState<MembreOrganisation>();
  // Lets the effect below close the window without depending on `onFermer`. As a dependency, a new
  // function from the parent at each render would send the request again.
  const fermer = useRef(onFermer);

  // Keeps those who are not owners and have no active assignment here; somebody whose assignment
  // here is inactive is therefore offered again. An `ActionAnnulee` closes the window, as there is
  // nothing to show, while other failures put their text in place of the list.
  useEffect(() => {
    const ici = identiteEtablissement()?.id;
    listerMembresOrganisation().then(
      (tous) =>
        setMembres(
          tous.filter(
            ({ proprietaire, affectations }) =>
              !proprietaire && !affectations.some((a) => a.etablissementId === ici && a.actif),
          ),
        ),
      (echec) => (echec instanceof ActionAnnulee ? fermer.current() : setErreur(texteEchec(echec))),
    );
  }, []);

  // Comes after all the hooks, which React needs to run in the same order on each render.
  if (choisi)
    return <Affectation membre={choisi} onRetour={() => setChoisi(undefined)} onFermer={onFermer} />;
  return (
    <Cadre onFermer={onFermer}>
      <Membres membres={membres} erreur={erreur} onChoisir={setChoisi} />
    </Cadre>
  );
}

/**
 * The spread stands first, so the fixed title, description and icon are the same in both steps;
 * only the content and the footer differ.
 */
const Cadre = (proprietes: Pick<Parameters<typeof Fenetre>[0], "onFermer" | "children" | "pied">) => (
  <Fenetre
    {...proprietes}
    forme="panneau"
    titre={traduire("Membre d'un autre établissement")}
    description={traduire("Il garde son code PIN et ses rôles dans ses autres établissements.")}
    icone={Building2}
  />
);

interface ProprietesMembres {
  /** None until the server has told them. */
  membres: readonly MembreOrganisation[] | undefined;
  /**
   * Empty as long as nothing has failed.
   */
  erreur: string;
  onChoisir: (membre: MembreOrganisation) => void;
}

/**
 * The order of the tests counts: after a failure `membres` is still `undefined`, so testing it
 * first would leave the loading message up for good.
 */
function Membres({ membres, erreur, onChoisir }: ProprietesMembres) {
  if (erreur)
    return (
      <Encart ton="danger" role="alert">
        {erreur}
      </Encart>
    );
  if (!membres)
    return (
      <p role="status" className="flex items-center justify-center gap-2.5 py-10 text-petit text-encre-3">
        <LoaderCircle className="size-5 animate-spin" />
        {traduire("Chargement de l'équipe…")}
      </p>
    );
  if (membres.length === 0)
    return (
      <EtatVide
        icone={UsersRound}
        titre={traduire("Aucun autre membre")}
        description={traduire("Tous les membres de votre organisation travaillent déjà ici.")}
      />
    );
  return (
    <ul className="flex flex-col gap-2">
      {membres.map((membre) => (
        <li key={membre.id}>
          <button type="button" onClick={() => onChoisir(membre)} className="choix w-full px-3 py-2.5">
            <Identite membre={membre} />
          </button>
        </li>
      ))}
    </ul>
  );
}

function Identite({ membre }: { membre: MembreOrganisation }) {
  const { nom, affectations } = membre;
  // Only active assignments are named, each as the establishment followed by the role in brackets.
  // When none is active the joined text is empty and the fallback sentence takes its place.
  const ailleurs = affectations
    .filter(({ actif }) => actif)
    .map(({ etablissement, role }) => `${etablissement} (${libelleRole(role)})`);
  return (
    <span className="flex items-center gap-3 text-left">
      <AvatarRole nom={nom} role={roleAilleurs(membre)} />
      <span className="min-w-0">
        {nom}
        <span className="mt-0.5 block text-xs font-normal text-encre-3">
          {joindre(...ailleurs) || traduire("Sans établissement actif")}
        </span>
      </span>
    </span>
  );
}

interface ProprietesAffectation extends Proprietes {
  membre: MembreOrganisation;
  onRetour: () => void;
}

function Affectation({ membre, onRetour, onFermer }: ProprietesAffectation) {
  const { id, nom } = membre;
  const { rolesProposes } = usePouvoirs();
  const formulaire = useFormulaire({
    bref: true,
    // Proposes the role held elsewhere if the current user may give it. A "gerant" from another
    // establishment starts as "serveur" when `rolesProposes` lacks "gerant", so that the form does
    // not start on a role missing from the choices.
    depart: () => {
      const role = roleAilleurs(membre);
      return { role: rolesProposes.includes(role) ? role : "serveur" };
    },
    // The notice and the closing wait for the server: if the assignment fails, neither happens and
    // the role chosen stays on screen.
    enregistrer: async ({ role }) => {
      await affecterMembreOrganisation(id, role);
      notifier(traduire("Membre affecté"), { detail: joindre(nom, libelleRole(role)) });
      onFermer();
    },
  });
  return (
    <Cadre
      onFermer={onFermer}
      pied={
        <PiedFormulaire de={formulaire} onAnnuler={onRetour} retour={traduire("Retour")}>
          {traduire("Affecter {prenom}", { prenom: premierMot(nom) })}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire}>
        <Identite membre={membre} />
        <ChampDe groupe de={formulaire} nom="role" libelle={traduire("Rôle dans cet établissement")}>
          {(champ) => <ChoixRole {...champ} roles={rolesProposes} />}
        </ChampDe>
      </CadreFormulaire>
    </Cadre>
  );
}
