import type { Collections } from "@/core/data/documents/collections";
import type { PartLot } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { jourCourant } from "@/core/settings/dates";
import { quantitesBloquees, type Rappels } from "@/domain/stock/lots";
import { lotsEnStock } from "@/domain/stock/lotsEnStock";
import { type EtatsStock, stockCourant } from "@/domain/stock/niveaux";

const memesQuantites = (a: ReadonlyMap<string, number>, b: ReadonlyMap<string, number>) =>
  a.size === b.size && [...a].every(([id, quantite]) => b.get(id) === quantite);

let dernieresBloquees: ReadonlyMap<string, number> = new Map();

const vendable = memoriser(
  (stock: EtatsStock, lots: readonly PartLot[], rappels: Rappels, aujourdhui: Jour) => {
    const bloquees = quantitesBloquees(lots, aujourdhui, rappels);
    // The same object while nothing of it changes: every card of the grid reads it.
    if (!memesQuantites(bloquees, dernieresBloquees)) dernieresBloquees = bloquees;
    return { stock, bloquees: dernieresBloquees };
  },
);

/** The shelves as they stand: levels, and what may not be sold of them. */
export const rayonnages = (donnees: Collections = donneesLocales.getState()) =>
  vendable(stockCourant(donnees), lotsEnStock(donnees), donnees.rappelsLots, jourCourant());
