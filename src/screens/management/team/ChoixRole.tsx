/*
 * Lets the user pick one role among those given, each shown with its avatar, its label and a short
 * description. It keeps no choice of its own: `valeur` comes from the caller, and a new choice
 * goes back through `onChange`.
 */
import { descriptionRole, libelleRole } from "@/core/access/libellesRoles";
import type { Role } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";

interface Proprietes {
  /**
   * Shown in this order, without filtering; the caller decides which roles may be given.
   */
  roles: readonly Role[];
  valeur: Role;
  onChange: (role: Role) => void;
}

export const ChoixRole = ({ roles, valeur, onChange }: Proprietes) => (
  <GroupeChoix
    libelle={traduire("Rôle")}
    options={roles.map((id) => ({
      id,
      libelle: (
        <span className="flex items-center gap-2.5">
          <AvatarRole nom={libelleRole(id)} role={id} taille="sm" />
          <span className="min-w-0">
            {libelleRole(id)}
            <span className="mt-0.5 block text-xs leading-4 font-normal text-encre-3">
              {descriptionRole(id)}
            </span>
          </span>
        </span>
      ),
    }))}
    valeur={valeur}
    onChoisir={onChange}
    className="sm:grid-cols-2"
  />
);
