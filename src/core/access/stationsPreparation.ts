import type { Role } from "@/core/data/documents/catalogue";
import type { StationPreparation } from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { traduire } from "@/core/i18n/traduire";
import { replierAccents } from "@/core/settings/textes";
import type { Droit } from "./tables/groupesDroits";

/** Roles that an added station can be opened to; owners and managers open every station. */
export const ROLES_STATIONS: readonly Role[] = ["barman", "cuisinier", "serveur", "caissier"];

export const MAX_STATIONS_AJOUTEES = 8;

/** Always there; a right opens each, not a list of roles. */
const STATIONS_STANDARD: readonly StationPreparation[] = [
  { id: "bar", nom: traduire("Bar"), icone: "cocktail", roles: [] },
  { id: "cuisine", nom: traduire("Cuisine"), icone: "grill", roles: [] },
];

export const estStationStandard = (id: string): id is "bar" | "cuisine" => id === "bar" || id === "cuisine";

export const stationsPreparation = (ajoutes: readonly StationPreparation[] = []): StationPreparation[] => [
  ...STATIONS_STANDARD,
  ...ajoutes.filter(({ id }) => !estStationStandard(id)),
];

/** Old lines may name a station that was removed since: its id then stands for its name. */
export const nomStationPreparation = (id: string, ajoutes: readonly StationPreparation[] = []): string =>
  stationsPreparation(ajoutes).find((station) => station.id === id)?.nom ?? id;

interface QuiOuvre {
  role: string | null | undefined;
  ajoutes: readonly StationPreparation[];
  detient: (droit: Droit) => boolean;
  stationsMembre?: readonly string[];
}

/** Members who were given stations open only those, as long as their role opens one of them. */
export function peutOuvrirStation(
  station: string,
  { role, ajoutes, detient, stationsMembre = [] }: QuiOuvre,
): boolean {
  if (!role) return false;
  const sOuvre = (id: string): boolean =>
    estStationStandard(id)
      ? detient(`station.${id}`)
      : ajoutes.some(
          (ajoute) => ajoute.id === id && (estResponsable(role) || ajoute.roles?.includes(role as Role)),
        );
  const siens = estResponsable(role) ? [] : stationsMembre.filter(sOuvre);
  return siens.length ? siens.includes(station) : sOuvre(station);
}

export function identifiantNouvelleStation(nom: string, ajoutes: readonly StationPreparation[]): string {
  const base =
    replierAccents(nom)
      .replace(/[^a-z0-9]+/g, "-")
      .replace(/^-|-$/g, "")
      .slice(0, 24) || "poste";
  const pris = new Set(stationsPreparation(ajoutes).map(({ id }) => id));
  let id = base;
  for (let n = 2; pris.has(id); n++) id = `${base}-${n}`;
  return id;
}
