/** What clients book: people, cabins, halls, rooms and games share one list, in which no name stands twice. */

import type { Ressource } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { nomsIdentiques } from "@/core/settings/textes";

/** Why a name can't be given. */
export function refusNomRessource(
  ressources: readonly Pick<Ressource, "_id" | "nom">[],
  { _id, nom }: { _id?: string | undefined; nom: string },
): string | undefined {
  if (!nom.trim()) return traduire("Indiquez un nom.");
  if (ressources.some((autre) => autre._id !== _id && nomsIdentiques(autre.nom, nom)))
    return traduire("« {nom} » existe déjà dans l’agenda.", { nom: nom.trim() });
}

/** Commissions go by halves of a percent. */
export const arrondiDemi = (taux: number): number => Math.round(taux * 2) / 2;
