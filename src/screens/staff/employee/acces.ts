/*
 * Sums up an employee's login account as a flag, a label and a badge tone, with three outcomes: no
 * account, a suspended one, or an active one labelled with its role.
 */
import { libelleFonction } from "@/core/access/libellesRoles";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import type { Ton } from "@/ui/theme/classes";

export interface AccesEmploye {
  actif: boolean;
  libelle: string;
  ton: Ton;
}

/** Whether somebody signs in on the devices, and as what. */
export function accesEmploye(
  utilisateurs: readonly Utilisateur[],
  { utilisateurId = "" }: Pick<EmployeCourant, "utilisateurId">,
): AccesEmploye {
  const compte = indexerParId(utilisateurs).get(utilisateurId);
  // A link to an account that isn't in the list ends here as well. The tone stays neutral, since
  // the alert is kept for suspended accounts.
  if (!compte) return { actif: false, libelle: traduire("Sans accès"), ton: "neutre" };
  return compte.actif
    ? { actif: true, libelle: libelleFonction(compte), ton: "succes" }
    : { actif: false, libelle: traduire("Compte suspendu"), ton: "alerte" };
}
