import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { veille } from "@/core/settings/jours";
import { comptesChoisis } from "./comptesDepenses";

const MAXIMUM = 40;

/** Categories of expenses: those that the settings propose, then others that the tills have used. */
export const categoriesDepenses = (
  { categories = [] }: ReglagesTresorerie,
  mouvements: Collections["mouvementsCaisse"],
): string[] =>
  [...new Set([...categories, ...mouvements.flatMap(({ categorie }) => categorie || [])])].slice(0, MAXIMUM);

/**
 * Other accounts for some categories from a day on; an empty one is found by its name again. The expenses of the days
 * before stay where they were.
 */
export function choisirComptes(
  tresorerie: ReglagesTresorerie,
  choisis: ReadonlyMap<string, string>,
  depuis: Jour,
): ReglagesTresorerie {
  const changer = (comptes: ReglagesTresorerie["comptes"] = {}) =>
    Object.fromEntries([...new Map([...Object.entries(comptes), ...choisis])].filter(([, compte]) => compte));
  const jusquau = veille(depuis);
  const { comptes, anciensComptes = [] } = tresorerie;
  return {
    ...tresorerie,
    comptes: changer(comptes),
    anciensComptes: [
      ...anciensComptes.filter((anciens) => anciens.jusquau < jusquau),
      { comptes: comptesChoisis(tresorerie, jusquau), jusquau },
      ...anciensComptes
        .filter((anciens) => anciens.jusquau > jusquau)
        .map((anciens) => ({ ...anciens, comptes: changer(anciens.comptes) })),
    ],
  };
}
