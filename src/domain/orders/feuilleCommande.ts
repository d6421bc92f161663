import type { Table } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Commande, Emporter } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { additionsEnCours, additionsTable } from "./additionsEnCours";
import { estCloturee, prochainNumeroTable, TABLE_NOUVEAU_COMPTOIR, tableDeCommande } from "./commandes";
import { lignesGroupe } from "./etatsLignes";
import { libelleCommande, libelleEmporter, libelleNumero, nomTable } from "./libellesCommandes";

/** What an order is taken on: a table, a counter, take-away or delivery record, or a counter sale that has no record yet. */
export interface FeuilleCommande {
  /** Table id of its orders. */
  tableId: string;
  titre: string;
  zone: string;
  table?: Table;
  fiche?: Emporter;
  /** The customer orders at the till and eats in. */
  auComptoir: boolean;
}

const ZONES: Readonly<Record<Emporter["mode"], string>> = {
  comptoir: traduire("Comptoir"),
  emporter: traduire("À emporter"),
  livraison: traduire("Livraison"),
};

export function feuilleCommande(
  { tables, emporters }: Collections,
  tableId: string,
): FeuilleCommande | undefined {
  if (tableId === TABLE_NOUVEAU_COMPTOIR)
    return { tableId, titre: traduire("Au comptoir"), zone: ZONES.comptoir, auComptoir: true };
  const table = indexerParId(tables).get(tableId);
  if (table) return { tableId, titre: nomTable(table.nom), zone: table.zone, table, auComptoir: false };
  const fiche = indexerParId(emporters).get(tableId);
  if (!fiche) return undefined;
  const { mode } = fiche;
  return {
    tableId,
    titre: libelleEmporter(fiche),
    zone: ZONES[mode],
    fiche,
    auComptoir: mode === "comptoir",
  };
}

/** The bill that a sheet shows: on a table the one asked for, else its first; on a record its latest. */
export function commandeFeuille(
  donnees: Collections,
  { tableId, table }: FeuilleCommande,
  addition?: string | null,
): Commande | undefined {
  const ouvertes = additionsTable(donnees, tableId);
  return table ? (ouvertes.find(({ _id }) => _id === addition) ?? ouvertes[0]) : ouvertes.at(-1);
}

/** What became of the bill that a list was taken for, when the screen doesn't show it. */
export type SortAddition = "affichee" | "deplacee" | "sansObjet" | "aChoisir";

/**
 * An unsent list belongs to the bill that it was taken for (`pour`, none on a free table): it follows it to another
 * table, opens a new one in its place when it went with a refused send, and never falls on the bill of other guests.
 */
export function sortAddition(
  donnees: Collections,
  tableId: string,
  pour: string | undefined,
  affichee: string | undefined,
): SortAddition {
  if (pour === affichee) return "affichee";
  if (pour && additionsEnCours(donnees).some(({ _id }) => _id === pour))
    return tableDeCommande(donnees, pour) === tableId ? "aChoisir" : "deplacee";
  const vide = pour && estCloturee(donnees, pour) && !lignesGroupe(donnees, pour).length;
  return vide ? "sansObjet" : "aChoisir";
}

/** Label of a bill that the next send opens; `nom` may be empty. */
export function libelleNouvelleAddition(donnees: Collections, tableId: string, nom: string): string {
  const numero = prochainNumeroTable(donnees, tableId);
  return nom.trim() || (numero ? libelleNumero(numero) : "");
}

/** What staff read on slips, notices and dialogs: the sheet, and the bill where something has to tell it apart. */
export function libelleFeuille(
  donnees: Collections,
  { tableId, titre }: FeuilleCommande,
  { commande, nouvelle }: { commande?: Commande; nouvelle?: string },
): string {
  const addition =
    nouvelle === undefined
      ? commande && libelleCommande(donnees, commande)
      : libelleNouvelleAddition(donnees, tableId, nouvelle);
  return joindre(titre, addition);
}
