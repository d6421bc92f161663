import type { FeuilleCommande } from "./feuilleCommande";

/** Address of the screen that takes the order of a sheet. */
export function routeTable(tableId: string, parametres: Record<string, string> = {}): string {
  const recherche = new URLSearchParams(parametres).toString();
  return `/table/${encodeURIComponent(tableId)}${recherche && `?${recherche}`}`;
}

/** Where one sees what a sheet is part of: what has no table is followed on the board. */
export const routeSalle = ({ table }: Pick<FeuilleCommande, "table">): string =>
  table ? "/salle" : "/salle?vue=emporter";

/** Where the till takes up an order. */
export const routeEncaissement = (commandeId: string): string =>
  `/vente?reprendre=${encodeURIComponent(commandeId)}`;
