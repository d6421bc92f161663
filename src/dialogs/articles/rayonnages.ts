import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { jourLocal } from "@/core/settings/dates";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { quantitesBloquees } from "@/domain/stock/lots";
import { type ContexteLots, lotsEnStock } from "@/domain/stock/lotsEnStock";
import { type EtatsStock, stockCourant } from "@/domain/stock/niveaux";

const memesQuantites = (a: ReadonlyMap<string, number>, b: ReadonlyMap<string, number>) =>
  a.size === b.size && [...a].every(([id, quantite]) => b.get(id) === quantite);

let dernieresBloquees: ReadonlyMap<string, number> = new Map();

const vendable = memoriser(
  (stock: EtatsStock, mouvements: Collections["mouvements"], contexte: ContexteLots) => {
    const lots = lotsEnStock(stock, mouvements, contexte);
    const bloquees = quantitesBloquees(lots, contexte.aujourdhui, contexte.rappels);
    // The same object while nothing of it changes: every card of the grid reads it.
    if (!memesQuantites(bloquees, dernieresBloquees)) dernieresBloquees = bloquees;
    return { stock, lots, bloquees: dernieresBloquees };
  },
);

/** The shelves as they stand: levels, lots, and what may not be sold of them. */
export const rayonnages = (donnees: Collections = donneesLocales.getState()) => {
  const { mouvements, lignes, annulations, retours, rappelsLots: rappels } = donnees;
  const aujourdhui = jourLocal(maintenantServeur());
  const fuseau = fuseauEtablissement();
  const contexte = { lignes, annulations, retours, rappels, aujourdhui, fuseau };
  return vendable(stockCourant(donnees), mouvements, contexte);
};
