import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { jourLocal } from "@/core/settings/dates";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { quantitesBloquees } from "@/domain/stock/lots";
import { lotsEnStock } from "@/domain/stock/lotsEnStock";
import { type EtatsStock, stockCourant } from "@/domain/stock/niveaux";

const memesQuantites = (a: ReadonlyMap<string, number>, b: ReadonlyMap<string, number>) =>
  a.size === b.size && [...a].every(([id, quantite]) => b.get(id) === quantite);

let dernieresBloquees: ReadonlyMap<string, number> = new Map();

const vendable = memoriser(
  (
    stock: EtatsStock,
    mouvements: Collections["mouvements"],
    lignes: Collections["lignes"],
    annulations: Collections["annulations"],
    retours: Collections["retours"],
    rappels: Collections["rappelsLots"],
    aujourdhui: Jour,
    fuseau: string,
  ) => {
    const contexte = { aujourdhui, fuseau, rappels, lignes, annulations, retours };
    const lots = lotsEnStock(stock, mouvements, contexte);
    const bloquees = quantitesBloquees(lots, aujourdhui, rappels);
    // The same object while nothing of it changes: every card of the grid reads it.
    if (!memesQuantites(bloquees, dernieresBloquees)) dernieresBloquees = bloquees;
    return { stock, lots, bloquees: dernieresBloquees };
  },
);

/** The shelves as they stand: levels, lots, and what may not be sold of them. */
export const rayonnages = (donnees: Collections = donneesLocales.getState()) =>
  vendable(
    stockCourant(donnees),
    donnees.mouvements,
    donnees.lignes,
    donnees.annulations,
    donnees.retours,
    donnees.rappelsLots,
    jourLocal(maintenantServeur()),
    fuseauEtablissement(),
  );
