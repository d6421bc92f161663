/*
 * Holds the two forms for staff accounts: one creates a member with a name, role, PIN and
 * function, the other changes the function, role and preparation stations of an existing one. Both
 * draw the roles on offer from `usePouvoirs` and share the function field with its suggestions.
 * Each saves first, then notifies and closes, so a failed save leaves the window open. The second
 * form follows the member in the live list, because the record may change while the window is
 * open.
 */
import { UserPlus, UserRoundPen } from "lucide-react";
import { libelleRole } from "@/core/access/libellesRoles";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { indexerParId, memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { LONGUEUR_PIN } from "@/core/device/codePin";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre, nomsIdentiques } from "@/core/settings/textes";
import { exemple, motsDuMetier } from "@/domain/settings/motsMetier";
import { refusNouveauMembre } from "@/domain/staff/equipe";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixStations } from "@/ui/forms/ChoixStation";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import {
  modifierMembreGestion,
  type NouveauMembre,
  remplacerMembreGestion,
} from "@/writers/staff/gestionMembres";
import { ChoixRole } from "./ChoixRole";
import { usePouvoirs, useStationsDuRole } from "./useEquipe";

const LONGUEUR_NOM = 40;
const LONGUEUR_FONCTION = 40;

/**
 * Suggests the functions already used in the team, then the jobs of the trade. `|| []` makes
 * `flatMap` drop members without a function, and the `Set` removes exact repeats: "Barman", none,
 * "Barman" with the jobs "Barman" and "Serveur" gives "Barman", "Serveur". Being unique, the label
 * can serve as `id`.
 */
const fonctionsProposees = memoriser((utilisateurs: readonly Utilisateur[], emplois: readonly string[]) =>
  [...new Set([...utilisateurs.flatMap(({ fonction }) => fonction || []), ...emplois])].map((libelle) => ({
    id: libelle,
    libelle,
  })),
);

interface ProprietesFonction {
  valeur: string;
  onChange: (fonction: string) => void;
}

/**
 * The placeholder takes the first job through `slice(0, 1)`, which gives an empty list rather than
 * `undefined` when the trade has no jobs.
 */
function SaisieFonction({ valeur, onChange }: ProprietesFonction) {
  const { utilisateurs } = useListes();
  const { emplois } = motsDuMetier(useReglagesCourants().secteur);
  return (
    <SaisieProposee
      valeur={valeur}
      onChange={(fonction) => onChange(fonction)}
      propositions={fonctionsProposees(utilisateurs, emplois)}
      placeholder={exemple(emplois.slice(0, 1))}
      maxLength={LONGUEUR_FONCTION}
    />
  );
}

export function FenetreNouveauMembre({ onFermer }: { onFermer: () => void }) {
  const { utilisateurs } = useListes();
  const { rolesProposes } = usePouvoirs();
  const formulaire = useFormulaire({
    // `as Role` types the field for all the roles instead of leaving TypeScript to infer from this
    // one value.
    depart: () => ({ nom: "", role: "serveur" as Role, fonction: "", pin: "" }),
    verifier: refusNouveauMembre,
    // The same press again makes nobody twice, though the member may be there by now.
    avertir: (saisie, cle) => ({
      nom:
        !fichesSaisies(cle).tentee("utilisateurs") &&
        utilisateurs.some(({ nom }) => nomsIdentiques(nom, saisie.nom)) &&
        traduire("Un membre de l’équipe porte déjà ce nom."),
    }),
    // `cle` stands for one press and its repeats. It must be the same for `fichesSaisies` here,
    // for the warning above and for the writer, otherwise a repeat would pass for a new member.
    enregistrer: async (saisie, cle) => {
      // Spaces around the name and the function are removed before writing, so the notice shows
      // the same text as the record. The role and PIN go through as entered.
      const membre = { ...saisie, nom: saisie.nom.trim(), fonction: saisie.fonction.trim() };
      await fichesSaisies(cle).ecrire("utilisateurs", membre, (voulu: NouveauMembre, parId) =>
        remplacerMembreGestion(voulu, parId, cle),
      );
      const detail = joindre(membre.nom, membre.fonction, libelleRole(membre.role));
      notifier(traduire("Membre ajouté"), { detail });
      onFermer();
    },
  });
  // Only changes the help under the PIN. The field itself drops what is not a digit and cuts at
  // `LONGUEUR_PIN`, so "12a 34" becomes "1234"; it sets no minimum length.
  const gerant = useValeurs(formulaire, ({ role }) => role === "gerant");
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      titre={traduire("Nouveau membre de l'équipe")}
      description={traduire("Le code PIN servira à s'identifier sur tous les appareils.")}
      icone={UserPlus}
      onFermer={onFermer}
      action={traduire("Ajouter le membre")}
    >
      <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom affiché")}>
        {(champ) => (
          <SaisieTexte
            {...champ}
            autoFocus
            autoCapitalize="words"
            maxLength={LONGUEUR_NOM}
            placeholder={traduire("Ex. : Aminata Diallo")}
          />
        )}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="role" libelle={traduire("Rôle")}>
        {(champ) => <ChoixRole {...champ} roles={rolesProposes} />}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="pin"
        libelle={traduire("Code PIN")}
        aide={
          gerant
            ? traduire("6 chiffres pour un gérant, à communiquer uniquement à la personne concernée.")
            : traduire("4 à 6 chiffres, à communiquer uniquement à la personne concernée.")
        }
      >
        {({ valeur, onChange }) => (
          <SaisieTexte
            valeur={valeur}
            onChange={(pin) => onChange(pin.replace(/\D/g, "").slice(0, LONGUEUR_PIN))}
            inputMode="numeric"
            placeholder="••••"
            className="chiffres tracking-widest"
          />
        )}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="fonction"
        libelle={traduire("Fonction (facultatif)")}
        aide={traduire("Son intitulé dans l’équipe, affiché sous son nom ; les droits restent ceux du rôle.")}
      >
        {(champ) => <SaisieFonction {...champ} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}

interface ProprietesFiche {
  /**
   * The member as it was when the window opened, which may since be out of date.
   */
  membre: Utilisateur;
  onFermer: () => void;
}

export function FenetreSaisieMembre({ membre: ouvert, onFermer }: ProprietesFiche) {
  const { utilisateurs } = useListes();
  // Looks for the present record under the same id. It is `undefined` once the member has left the
  // list; the opened record then keeps the window displayable, but saving is refused.
  const actuel = indexerParId(utilisateurs).get(ouvert._id);
  const membre = actuel ?? ouvert;
  const { nom } = membre;
  const { gere, rolesProposes } = usePouvoirs();
  // Without this power the role field is not rendered, and the form keeps the role it started
  // with. The function can still be changed.
  const gerable = gere(membre);
  const stationsDuRole = useStationsDuRole();
  const formulaire = useFormulaire({
    // A record may lack `fonction` and `postes`; the fields get an empty text and an empty list
    // instead.
    depart: () => ({
      fonction: membre.fonction ?? "",
      role: membre.role,
      postes: membre.postes ?? [],
    }),
    suivi: membre,
    // Tests `actuel` and not `membre`, because `membre` falls back to the opened record, which
    // could still say active for somebody no longer in the list. The error is thrown before
    // anything is written.
    enregistrer: async ({ fonction, role, postes: stations }) => {
      // A new role would bring back somebody who was deactivated on another device meanwhile.
      if (!actuel?.actif) throw new Error(traduire("{nom} ne fait plus partie de l’équipe.", { nom }));
      // Stations picked under the former role may not exist for the new one, so only those it
      // opens are kept. With A and B picked and a role that opens B and C, B alone is saved. If
      // none is left the list is empty, which by the help text means all the stations of the role.
      const ouverts = new Set(stationsDuRole(role).map(({ id }) => id));
      const voulu = { fonction, role, postes: stations.filter((id) => ouverts.has(id)) };
      await modifierMembreGestion(membre, voulu, auteurCourant());
      // A new role decides the title, even when the function changed as well.
      notifier(role === membre.role ? traduire("Fonction modifiée") : traduire("Rôle modifié"), {
        detail: joindre(nom, fonction.trim(), libelleRole(role)),
      });
      onFermer();
    },
  });
  // Follows the role chosen in the form, not the saved one, so the stations on offer change as
  // soon as another role is picked. The field is shown from two stations up; with fewer there is
  // nothing to choose.
  const proposees = stationsDuRole(useValeurs(formulaire, ({ role }) => role));
  return (
    <Fenetre
      forme="panneau"
      titre={
        gerable ? traduire("Rôle et fonction de {nom}", { nom }) : traduire("Fonction de {nom}", { nom })
      }
      description={traduire(
        "Le changement s'applique sur tous les postes de l'établissement dès la synchronisation.",
      )}
      icone={UserRoundPen}
      vignette={<AvatarRole nom={nom} role={membre.role} />}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire}>
        <ChampDe
          de={formulaire}
          nom="fonction"
          libelle={traduire("Fonction")}
          aide={traduire("Son intitulé dans l’équipe ; vide, son rôle s’affiche.")}
        >
          {(champ) => <SaisieFonction {...champ} />}
        </ChampDe>
        {gerable && (
          <ChampDe groupe de={formulaire} nom="role" libelle={traduire("Rôle")}>
            {(champ) => <ChoixRole {...champ} roles={rolesProposes} />}
          </ChampDe>
        )}
        {proposees.length > 1 && (
          <ChampDe
            groupe
            de={formulaire}
            nom="postes"
            libelle={traduire("Postes de préparation")}
            aide={traduire(
              "Les écrans qu’ouvre cette personne. Aucun choisi : tous ceux de son rôle. Ex. : le chichaman, seulement la chicha.",
            )}
          >
            {(champ) => <ChoixStations {...champ} proposes={proposees} />}
          </ChampDe>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}
