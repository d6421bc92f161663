/*
 * Draws the name of a preparation station, with its icon in front unless the caller asks for none.
 * The station list and the naming function come from one hook; the icon is worked out from the id
 * and that list, through a table that pairs each icon key with a label and a symbol.
 */
import { ChefHat, Cloudy, Coffee, Croissant, Flame, IceCreamCone, Martini, Pizza, Wine } from "lucide-react";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { StationPreparation } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import type { Icone } from "./classes";

const chicha = { libelle: traduire("Chicha"), icone: Cloudy };

/** Icons that an added station can take, in the order in which its editor offers them. */
export const ICONES_STATIONS: Readonly<Record<string, { libelle: string; icone: Icone }>> = {
  chicha,
  grill: { libelle: traduire("Grill"), icone: Flame },
  patisserie: { libelle: traduire("Pâtisserie"), icone: Croissant },
  cafe: { libelle: traduire("Café"), icone: Coffee },
  pizza: { libelle: traduire("Pizza"), icone: Pizza },
  glace: { libelle: traduire("Glaces"), icone: IceCreamCone },
  cocktail: { libelle: traduire("Cocktails"), icone: Martini },
  vin: { libelle: traduire("Cave"), icone: Wine },
};

/** A station that is no longer there shows as the kitchen. */
export function iconeStation(id: string, ajoutes: readonly StationPreparation[]): Icone {
  // Settled before the list is searched, so an added station with this id can't change the icon.
  if (id === "bar") return Martini;
  const ajoute = id === "cuisine" ? undefined : ajoutes.find((station) => station.id === id);
  // An added station without an icon key, or with one that the table lacks, gets the `chicha`
  // symbol.
  return ajoute ? (ICONES_STATIONS[ajoute.icone ?? ""] ?? chicha).icone : ChefHat;
}

export function NomStation({ id, icone = true }: { id: string; icone?: boolean }) {
  const { ajoutes, nom } = useStationsCourantes();
  const Symbole = iconeStation(id, ajoutes);
  return (
    <span className="inline-flex items-center gap-1.5">
      {icone && <Symbole className="size-3.5" />}
      {nom(id)}
    </span>
  );
}
