import type { Table } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Commande, Ligne } from "@/core/data/documents/ventes";
import { grouper, memoriserListes, sommeChamp } from "@/core/data/listes";
import { comparerNumerotes } from "@/core/settings/textes";
import { additionsTable, estRouverte } from "@/domain/orders/additionsEnCours";
import {
  commandePrincipale,
  commandesOuvertes,
  estCloturee,
  tableDeCommande,
} from "@/domain/orders/commandes";
import { etatLigne, lignesActives } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import type { LigneEnCours } from "./lignesEnCours";

/** A table as the room shows it. */
export interface TableSalle {
  table: Table;
  /** Open bills, by number. */
  additions: readonly Commande[];
  /** The first of them; none on a free table. */
  commande?: Commande;
  /** Of all its bills. */
  total: number;
  /** Before discounts: what counts for the minimum of the table. */
  brut: number;
  /** Lines ready to serve, those of guests who have already paid too. */
  pretes: number;
}

/** Lines ready to serve by table, wherever their bill has gone since. */
const pretesParTable = memoriserListes(
  (donnees, enCours: readonly LigneEnCours[]): ReadonlyMap<string, readonly Ligne[]> =>
    grouper(
      enCours.flatMap(({ ligne, etat }) => (etat === "prete" ? ligne : [])),
      ({ commandeId }) => tableDeCommande(donnees, commandePrincipale(donnees, commandeId)),
    ),
);

/** Lines of a bill that are ready to serve. */
export const pretesAddition = (donnees: Collections, commandeId = ""): readonly Ligne[] =>
  lignesActives(donnees, commandeId).filter(({ _id }) => etatLigne(donnees, _id) === "prete");

/** Those of a table that no open bill shows: its guests have paid. */
export const pretesReglees = (
  donnees: Collections,
  enCours: readonly LigneEnCours[],
  tableId: string,
): readonly Ligne[] =>
  (pretesParTable(donnees, enCours).get(tableId) ?? []).filter(({ commandeId }) => {
    const principale = commandePrincipale(donnees, commandeId);
    return estCloturee(donnees, principale) && !estRouverte(donnees, principale);
  });

/** Tables in use, and those withdrawn that still have an open bill. `enCours`: what is being made for them. */
export function tablesSalle(donnees: Collections, enCours: readonly LigneEnCours[] = []): TableSalle[] {
  const pretes = pretesParTable(donnees, enCours);
  return donnees.tables.flatMap((table) => {
    const additions = additionsTable(donnees, table._id);
    if (table.actif === false && !additions.length) return [];
    const totaux = additions.map(({ _id }) => totauxCommande(donnees, _id));
    return {
      table,
      additions,
      ...(additions[0] && { commande: additions[0] }),
      total: sommeChamp(totaux, "net"),
      brut: sommeChamp(totaux, "brut"),
      pretes: pretes.get(table._id)?.length ?? 0,
    };
  });
}

/** Tables by zone, in the order in which the zones first occur. */
export function parZone(tables: readonly TableSalle[]): ReadonlyMap<string, readonly TableSalle[]> {
  const zones = new Map<string, TableSalle[]>();
  for (const info of tables) zones.set(info.table.zone, [...(zones.get(info.table.zone) ?? []), info]);
  return zones;
}

/** Open bills that can join this one, those of its own table first. */
export function additionsAReunir(
  donnees: Collections,
  commandeId: string,
): { commande: Commande; libelle: string }[] {
  const principale = commandePrincipale(donnees, commandeId);
  const connues = new Set(donnees.tables.map(({ _id }) => _id));
  const tableId = tableDeCommande(donnees, principale);
  const ailleurs = (id: string) => Number(tableDeCommande(donnees, id) !== tableId);
  return commandesOuvertes(donnees)
    .filter(
      ({ _id }) =>
        _id !== principale &&
        connues.has(tableDeCommande(donnees, _id)) &&
        lignesActives(donnees, _id).length > 0,
    )
    .map((commande) => ({ commande, libelle: libelleTableCommande(donnees, commande._id) }))
    .sort(
      (a, b) =>
        ailleurs(a.commande._id) - ailleurs(b.commande._id) || comparerNumerotes(a.libelle, b.libelle),
    );
}
