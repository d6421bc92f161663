import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { vocabulaireSecteur } from "./tables/secteurs";

const vocabulaire = () => vocabulaireSecteur(reglagesEtablissement().secteur);

/** People who serve are called by the word of the establishment's sector, read at each use. */
export const LIBELLES_ROLES: Readonly<Record<Role, string>> = {
  proprietaire: traduire("Propriétaire"),
  gerant: traduire("Gérant"),
  caissier: traduire("Caissier"),
  get serveur() {
    return vocabulaire().serveur;
  },
  comptable: traduire("Comptable"),
  barman: traduire("Barman"),
  cuisinier: traduire("Cuisinier"),
};

const DESCRIPTIONS_ROLES: Readonly<Record<Role, string>> = {
  proprietaire: traduire("Tous les droits sur ses établissements"),
  gerant: traduire("Accès complet, validations et gestion"),
  caissier: traduire("Commandes, encaissements et caisse"),
  get serveur() {
    return vocabulaire().descriptionServeur;
  },
  comptable: traduire("Consultation des rapports"),
  barman: traduire("Écran du bar et ruptures"),
  cuisinier: traduire("Écran de la cuisine et ruptures"),
};

/** A newer version may have given somebody a role that this one doesn't know: its own word then names it. */
export const libelleRole = (role: string): string =>
  Object.hasOwn(LIBELLES_ROLES, role) ? LIBELLES_ROLES[role as Role] : role;

export const descriptionRole = (role: string): string =>
  Object.hasOwn(DESCRIPTIONS_ROLES, role) ? DESCRIPTIONS_ROLES[role as Role] : "";

/** Somebody's own job title, else their role's. */
export const libelleFonction = ({ fonction, role }: { fonction?: string; role: string }): string =>
  fonction?.trim() || libelleRole(role);

/** Who took an order, as slips and cards name them. */
export function auteurNomFonction(
  { utilisateurs }: { utilisateurs: readonly Utilisateur[] },
  id: string | undefined,
): { nom: string; fonction: string } {
  const membre = indexerParId(utilisateurs).get(id ?? "");
  if (!membre) return { nom: traduire("Inconnu"), fonction: "" };
  return { nom: membre.nom, fonction: libelleFonction(membre) };
}
