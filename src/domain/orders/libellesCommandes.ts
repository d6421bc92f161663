import type { Collections } from "@/core/data/documents/collections";
import type { Commande, Emporter, ModeEmporter, Ticket } from "@/core/data/documents/ventes";
import { dernierChangement, indexer, indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import {
  commandeParId,
  commandesOuvertesTable,
  numeroCommande,
  TABLE_COMPTOIR,
  tableDeCommande,
} from "./commandes";

/** Latest name given to a bill. */
export const nomCommande = ({ nomsCommandes }: Collections, commandeId: string): string | undefined =>
  dernierChangement(indexer(nomsCommandes, "commandeId").get(commandeId))?.nom.trim() || undefined;

/**
 * Name of a table where the word "Table" already stands before it: many names begin with that word, in the language of
 * whoever gave it.
 */
export const nomApresTable = (nom: string): string => nom.replace(/^(table|mesa) +(?=\S)/i, "");

/** Its name where nothing else says that it is a table, in the language of this device: a number alone says nothing. */
export function nomTable(nom: string): string {
  const table = nomApresTable(nom);
  return table === nom && !/^\d+$/.test(nom) ? nom : traduire("Table {table}", { table });
}

export const libelleNumero = (n: number | string): string => traduire("n° {n}", { n });

/** Two who open the same free table at once, or out of touch, give their bills the same number: "n° 1", "n° 1 B". */
function numeroDistinct(donnees: Collections, commande: Pick<Commande, "_id" | "numero">): string {
  const numero = numeroCommande(donnees, commande);
  const memes = commandesOuvertesTable(donnees, tableDeCommande(donnees, commande._id)).filter(
    (autre) => numeroCommande(donnees, autre) === numero,
  );
  const rang = memes.findIndex(({ _id }) => _id === commande._id);
  return rang > 0 ? `${numero} ${String.fromCharCode(65 + rang)}` : String(numero);
}

/** Name or number of a bill, shown wherever its table holds several. */
export const libelleAddition = (donnees: Collections, commande: Pick<Commande, "_id" | "numero">): string =>
  nomCommande(donnees, commande._id) ?? libelleNumero(numeroDistinct(donnees, commande));

/** Empty when nothing needs to tell the bill apart on its table. */
export function libelleCommande(donnees: Collections, commande: Pick<Commande, "_id" | "numero">): string {
  const nom = nomCommande(donnees, commande._id);
  if (nom) return nom;
  const numero = numeroCommande(donnees, commande);
  const voisine = () =>
    commandesOuvertesTable(donnees, tableDeCommande(donnees, commande._id)).some(
      ({ _id }) => _id !== commande._id,
    );
  return numero > 1 || voisine() ? libelleNumero(numeroDistinct(donnees, commande)) : "";
}

function libelleModeEmporter(mode: ModeEmporter, numero: string): string {
  if (mode === "livraison") return traduire("Livraison {numero}", { numero });
  if (mode === "comptoir") return traduire("Comptoir {numero}", { numero });
  return traduire("À emporter {numero}", { numero });
}

const MODES_EMPORTER: readonly ModeEmporter[] = ["emporter", "livraison", "comptoir"];

/** Whether a label of `libelleTableCommande` names a table, not a take-away order or the counter. */
export const nommeTable = (libelle: string): boolean =>
  !MODES_EMPORTER.some((mode) => libelle.startsWith(libelleModeEmporter(mode, "").trimEnd()));

/** "Table 4", "À emporter 012". */
export const titreTable = (libelle: string): string =>
  nommeTable(libelle) ? traduire("Table {table}", { table: nomApresTable(libelle) }) : libelle;

/** Where a sale took place; its ticket keeps it in the language of the till that issued it. */
export const lieuTicket = ({ service, table }: Pick<Ticket, "service" | "table">): string =>
  service ? libelleModeEmporter(service, table.replace(/^\D+/, "")) : nomTable(table);

export const libelleEmporter = ({
  mode,
  numero,
  client,
}: Pick<Emporter, "mode" | "numero"> & { client?: { nom?: string } }): string =>
  joindre(libelleModeEmporter(mode, numero), client?.nom);

export function libelleTableCommande(donnees: Collections, commandeId: string): string {
  const tableId = tableDeCommande(donnees, commandeId);
  // Opened long ago and paid today, it has left the device before its payment.
  const { ticket } = tableId ? {} : ticketDeCommande(donnees.tickets, commandeId);
  if (ticket) return lieuTicket(ticket) || traduire("Comptoir");
  if (tableId === TABLE_COMPTOIR) return traduire("Comptoir");
  const emporter = indexerParId(donnees.emporters).get(tableId);
  if (emporter) return libelleEmporter(emporter);
  const commande = commandeParId(donnees, commandeId);
  return joindre(
    nomTable(indexerParId(donnees.tables).get(tableId)?.nom ?? "?"),
    commande && libelleCommande(donnees, commande),
  );
}
