/** Who changes whose account, and what a new account needs. */

import { ROLES_REGLABLES } from "@/core/access/tables/groupesDroits";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { LONGUEUR_PIN, pinTrivial } from "@/core/device/codePin";
import { traduire } from "@/core/i18n/traduire";

type Personne = Pick<Utilisateur, "_id" | "role">;

/** The roles that somebody gives and takes. Once the establishment has a server, only owners reach managers. */
export const rolesSousPouvoir = (role: Role | undefined, relie: boolean): readonly Role[] =>
  ROLES_REGLABLES.filter((autre) => autre !== "gerant" || !relie || role === "proprietaire");

/** May change the member's role, deactivate and reactivate them. */
export const peutGererMembre = (auteur: Personne, membre: Personne, relie: boolean): boolean =>
  membre._id !== auteur._id && rolesSousPouvoir(auteur.role, relie).includes(membre.role);

export const peutModifierFonction = (
  auteur: Personne,
  membre: Personne & { actif: boolean },
  relie: boolean,
): boolean =>
  membre.actif &&
  (membre._id === auteur._id || auteur.role === "proprietaire" || peutGererMembre(auteur, membre, relie));

const LONGUEUR_PIN_MIN = 4;

export interface MembreSaisi {
  nom: string;
  role: Role;
  pin: string;
}

/** What is wrong, by field. The sentence speaks of name and code: once is enough. */
export function refusNouveauMembre({ nom, role, pin }: MembreSaisi): { nom?: string; pin?: string } {
  const manque = traduire("Indiquez un nom et un code de 4 à 6 chiffres.");
  if (!nom.trim()) return { nom: manque };
  if (pin.length < LONGUEUR_PIN_MIN) return { pin: manque };
  if (role === "gerant" && (pin.length < LONGUEUR_PIN || pinTrivial(pin)))
    return { pin: traduire("Le code d’un gérant a 6 chiffres, sans suite ni chiffre répété.") };
  return {};
}

/** Rights, taxes and contracts: once the establishment has a server, they are the owner's alone. */
export const regleEtablissement = (role: string | undefined, relie: boolean): boolean =>
  role === "proprietaire" || !relie;
