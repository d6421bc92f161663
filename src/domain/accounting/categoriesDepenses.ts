import type { Collections } from "@/core/data/documents/collections";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";

const MAXIMUM = 40;

/** Categories of expenses: those that the settings propose, then others that the tills have used. */
export const categoriesDepenses = (
  { categories = [] }: ReglagesTresorerie,
  mouvements: Collections["mouvementsCaisse"],
): string[] =>
  [...new Set([...categories, ...mouvements.flatMap(({ categorie }) => categorie || [])])].slice(0, MAXIMUM);

/** Accounts of the categories once some were chosen, by category; an empty one is found by its name again. */
export function choisirComptes(
  actuels: ReglagesTresorerie["comptes"],
  choisis: ReadonlyMap<string, string>,
): ReglagesTresorerie["comptes"] {
  const comptes = new Map([...Object.entries(actuels ?? {}), ...choisis]);
  return Object.fromEntries([...comptes].filter(([, compte]) => compte));
}
