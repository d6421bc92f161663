import type { Role } from "@/core/data/documents/catalogue";
import type { AjustementsDroits, NiveauDroit } from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import {
  DROITS_PAR_ROLE,
  DROITS_REGLABLES,
  type Droit,
  type DroitsRole,
  type Niveau,
  ROLES_REGLABLES,
} from "./tables/groupesDroits";

const reglables = new Set<Droit>(DROITS_REGLABLES);

const droitsParDefaut = (role: string): DroitsRole =>
  Object.hasOwn(DROITS_PAR_ROLE, role) ? DROITS_PAR_ROLE[role as Role] : {};

/** Level at which a role holds a right, under the owner's changes. */
export function droitDuRole(
  role: string,
  droit: Droit,
  ajustements?: AjustementsDroits | null,
): Niveau | undefined {
  if (role !== "proprietaire" && reglables.has(droit)) {
    const choisi = ajustements?.[role as Role]?.[droit];
    if (choisi === "non") return undefined;
    // A manager is the one who confirms: no confirmation is asked of them.
    if (choisi) return role === "gerant" ? "oui" : choisi;
  }
  return droitsParDefaut(role)[droit];
}

const droitsEtablissement = (): AjustementsDroits | undefined =>
  donneesLocales.getState().parametres[0]?.droits;

/** Nothing when nobody is signed in. */
export const niveauDroit = (role: string | null | undefined, droit: Droit): Niveau | undefined =>
  role ? droitDuRole(role, droit, droitsEtablissement()) : undefined;

export function aDroit(role: string | null | undefined, droit: Droit): boolean {
  const niveau = niveauDroit(role, droit);
  return niveau === "oui" || niveau === "gerant";
}

/** What lets somebody act alone: a right held in full, or being an owner or a manager. "toujours": a code each time. */
export type Accord = Droit | "responsable" | "toujours";

/** Whether a responsible has to approve: also when the right was withdrawn while the window stood open. */
export function demandeAccord(role: string | null | undefined, accord: Accord | undefined): boolean {
  if (!accord) return false;
  if (accord === "toujours") return true;
  return accord === "responsable" ? !estResponsable(role) : niveauDroit(role, accord) !== "oui";
}

/** Who closes the day may also close the till that somebody left open, and that the day waits for. */
export const fermeCaisseAutrui = (role: string | null | undefined): boolean =>
  aDroit(role, "caisse.session") && aDroit(role, "comptabilite.cloture");

/** Orders and bill requests of this role go through the till. */
export const doitValiderParCaisse = (role: string | null | undefined): boolean =>
  aDroit(role, "commande.prendre") && !aDroit(role, "commande.envoyer");

/** This role validates what waits at the till. */
export const valideEnvoisCaisse = (role: string | null | undefined): boolean =>
  aDroit(role, "commande.encaisser") && aDroit(role, "commande.envoyer");

/** Level of every right that can be set, for each role that has them set, by `champDroit`. */
export type NiveauxDroits = Record<string, NiveauDroit>;

export const champDroit = (role: Role, droit: string): string => `${role} ${droit}`;

/** The whole table under the owner's changes. */
export const droitsEffectifs = (ajustements?: AjustementsDroits | null): NiveauxDroits =>
  Object.fromEntries(
    ROLES_REGLABLES.flatMap((role) =>
      DROITS_REGLABLES.map((droit) => [
        champDroit(role, droit),
        droitDuRole(role, droit, ajustements) ?? "non",
      ]),
    ),
  );

/** The record to store for such a table: only what differs from the defaults. */
export function ecartsDroits(niveaux: NiveauxDroits): AjustementsDroits {
  const ecarts: AjustementsDroits = {};
  for (const role of ROLES_REGLABLES)
    for (const droit of DROITS_REGLABLES) {
      const niveau = niveaux[champDroit(role, droit)];
      if (!niveau || niveau === (droitsParDefaut(role)[droit] ?? "non")) continue;
      const droits = ecarts[role] ?? {};
      droits[droit] = niveau;
      ecarts[role] = droits;
    }
  return ecarts;
}
