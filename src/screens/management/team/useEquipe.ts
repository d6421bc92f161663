/*
 * Gathers what the team screens need to know about rights. Both hooks read the session or the
 * settings, then return functions that take a member or a role, so that a table or a form can ask
 * about many of them after a single hook call at the top of the component.
 */
import { useUtilisateur } from "@/core/access/session";
import { rolesDesModules } from "@/core/access/tables/modules";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import type { StationPreparation } from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { estRelieServeur } from "@/core/device/poste";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  peutGererMembre,
  peutModifierFonction,
  regleEtablissement,
  rolesSousPouvoir,
} from "@/domain/staff/equipe";

/** Hook: what the signed-in person may change in the team. */
export function usePouvoirs() {
  const auteur = useUtilisateur();
  const { modules } = useReglagesCourants();
  const relie = estRelieServeur();
  // A role is proposed only if it passes both tests: it is under the person's power and belongs to
  // an active module. The filter keeps the order given by `rolesSousPouvoir`.
  const proposes = new Set(rolesDesModules(modules));
  return {
    auteur,
    regleEtablissement: regleEtablissement(auteur?.role, relie),
    rolesProposes: rolesSousPouvoir(auteur?.role, relie).filter((role) => proposes.has(role)),
    // Without a signed-in person the answer is false before the domain rule is asked, and `!!`
    // keeps the result a plain boolean.
    gere: (membre: Utilisateur) => !!auteur && peutGererMembre(auteur, membre, relie),
    modifieFonction: (membre: Utilisateur) => !!auteur && peutModifierFonction(auteur, membre, relie),
  };
}

/** Hook: the stations that a role opens by itself. Owners and managers open them all, and are given none. */
export function useStationsDuRole(): (role: Role) => readonly StationPreparation[] {
  const { modules } = useReglagesCourants();
  const { stations, peutOuvrir } = useStationsCourantes();
  // The probe given to `peutOuvrir` holds a role but no `postes`, so no member's own stations
  // enter into the answer. Outside the restaurant module the list is empty for any role.
  return (role) =>
    modules.includes("restauration") && !estResponsable(role)
      ? stations.filter(({ id }) => peutOuvrir({ _id: "", role }, id))
      : [];
}
