import type { Role } from "@/core/data/documents/catalogue";
import type { PostePreparation } from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { traduire } from "@/core/i18n/traduire";
import { replierAccents } from "@/core/settings/textes";
import type { Droit } from "./tables/groupesDroits";

/** Roles that an added station can be opened to; owners and managers open every station. */
export const ROLES_POSTES: readonly Role[] = ["barman", "cuisinier", "serveur", "caissier"];

export const MAX_POSTES_AJOUTES = 8;

/** Always there; a right opens each, not a list of roles. */
const POSTES_STANDARD: readonly PostePreparation[] = [
  { id: "bar", nom: traduire("Bar"), icone: "cocktail", roles: [] },
  { id: "cuisine", nom: traduire("Cuisine"), icone: "grill", roles: [] },
];

export const estPosteStandard = (id: string): id is "bar" | "cuisine" => id === "bar" || id === "cuisine";

export const postesPreparation = (ajoutes: readonly PostePreparation[] = []): PostePreparation[] => [
  ...POSTES_STANDARD,
  ...ajoutes.filter(({ id }) => !estPosteStandard(id)),
];

/** Old lines may name a station that was removed since: its id then stands for its name. */
export const nomPostePreparation = (id: string, ajoutes: readonly PostePreparation[] = []): string =>
  postesPreparation(ajoutes).find((poste) => poste.id === id)?.nom ?? id;

/** Members who were given stations open only those, as long as their role opens one of them. */
export function peutOuvrirPoste(
  role: string | null | undefined,
  poste: string,
  ajoutes: readonly PostePreparation[],
  detient: (droit: Droit) => boolean,
  postesMembre: readonly string[] = [],
): boolean {
  if (!role) return false;
  const sOuvre = (id: string): boolean =>
    estPosteStandard(id)
      ? detient(`station.${id}`)
      : ajoutes.some(
          (ajoute) => ajoute.id === id && (estResponsable(role) || ajoute.roles?.includes(role as Role)),
        );
  const siens = estResponsable(role) ? [] : postesMembre.filter(sOuvre);
  return siens.length ? siens.includes(poste) : sOuvre(poste);
}

export function identifiantNouveauPoste(nom: string, ajoutes: readonly PostePreparation[]): string {
  const base =
    replierAccents(nom)
      .replace(/[^a-z0-9]+/g, "-")
      .replace(/^-|-$/g, "")
      .slice(0, 24) || "poste";
  const pris = new Set(postesPreparation(ajoutes).map(({ id }) => id));
  let id = base;
  for (let n = 2; pris.has(id); n++) id = `${base}-${n}`;
  return id;
}
