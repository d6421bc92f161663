/*
 * Draws the name of a station with its icon, both found from its id. An added station holds only
 * the key of an icon, which a table here turns into a component, while the bar and the kitchen
 * have fixed ones. The hook brings the added stations and the function that names an id.
 */
import { ChefHat, Cloudy, Coffee, Croissant, Flame, IceCreamCone, Martini, Pizza, Wine } from "lucide-react";
import { usePostesCourants } from "@/core/access/usePostesCourants";

import type { PostePreparation } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import type { Icone } from "./classes";

/**
 * Stands apart from the table because it is also the fallback for an added station whose icon key
 * is missing or unknown.
 */
const chicha = { libelle: traduire("Chicha"), icone: Cloudy };

/** Icons that an added station can take, in the order in which its editor offers them. */
export const ICONES_POSTES: Readonly<Record<string, { libelle: string; icone: Icone }>> = {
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
export function iconePoste(id: string, ajoutes: readonly PostePreparation[]): Icone {
  if (id === "bar") return Martini;
  // The kitchen skips the search, so no added station with the same id can change its icon.
  const ajoute = id === "cuisine" ? undefined : ajoutes.find((poste) => poste.id === id);
  return ajoute ? (ICONES_POSTES[ajoute.icone ?? ""] ?? chicha).icone : ChefHat;
}

export function NomPoste({ id, icone = true }: { id: string; icone?: boolean }) {
  const { ajoutes, nom } = usePostesCourants();
  // The capital matters: JSX would take a lowercase name for an HTML tag.
  const Symbole = iconePoste(id, ajoutes);
  return (
    <span className="inline-flex items-center gap-1.5">
      {icone && <Symbole className="size-3.5" />}
      {nom(id)}
    </span>
  );
}
