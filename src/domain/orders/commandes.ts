import type { Collections } from "@/core/data/documents/collections";
import type { Commande } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriser, parCreation, trierParDate } from "@/core/data/listes";

/** Table of the counter sale, and of features that hand a sale to the till. */
export const TABLE_COMPTOIR = "comptoir";
/** Table of a numbered counter sale that has no record yet. */
export const TABLE_NOUVEAU_COMPTOIR = "comptoir:nouveau";
/** An order whose table id begins so belongs to that counter, take-away or delivery record. */
export const PREFIXE_EMPORTER = "emporter:";
export const PRODUIT_FRAIS_LIVRAISON = "frais:livraison";

export type ListesPlacement = Pick<Collections, "commandes" | "transferts" | "fusions">;
export type ListesCommandes = ListesPlacement & Pick<Collections, "clotures">;

/** Where each order stands after transfers, and which orders share a bill after merges. */
const placer = memoriser(
  (
    commandes: Collections["commandes"],
    transferts: Collections["transferts"],
    fusions: Collections["fusions"],
  ) => {
    const tables = new Map(commandes.map(({ _id, tableId }) => [_id, tableId]));
    for (const { commandeId, versTableId } of trierParDate(transferts)) tables.set(commandeId, versTableId);

    const fusionneeDans = new Map(fusions.map((fusion) => [fusion.commandeId, fusion.dansCommandeId]));
    const principales = new Map<string, string>();
    const groupes = new Map<string, string[]>();
    for (const { _id } of commandes) {
      const principale = finDeChaine(fusionneeDans, _id);
      principales.set(_id, principale);
      const groupe = groupes.get(principale);
      if (groupe) groupe.push(_id);
      else groupes.set(principale, [_id]);
    }
    return { tables, principales, groupes };
  },
);

/** Two orders merged into each other by two devices each stay their own. */
function finDeChaine(suivants: ReadonlyMap<string, string>, depart: string): string {
  let courant = depart;
  let suivant = suivants.get(courant);
  if (suivant === undefined) return courant;
  const vus = new Set<string>();
  while (suivant !== undefined && !vus.has(courant)) {
    vus.add(courant);
    courant = suivant;
    suivant = suivants.get(courant);
  }
  return courant;
}

export const tablesDesCommandes = ({ commandes, transferts, fusions }: ListesPlacement) =>
  placer(commandes, transferts, fusions);

/** Empty when the order is unknown. */
export const tableDeCommande = (donnees: ListesPlacement, commandeId: string): string =>
  tablesDesCommandes(donnees).tables.get(commandeId) ?? "";

export const commandePrincipale = (donnees: ListesPlacement, commandeId: string): string =>
  tablesDesCommandes(donnees).principales.get(commandeId) ?? commandeId;

/** Ids of the orders that share a bill, the main one first. */
export function groupeCommandes(donnees: ListesPlacement, commandeId: string): string[] {
  const principale = commandePrincipale(donnees, commandeId);
  const groupe = tablesDesCommandes(donnees).groupes.get(principale) ?? [];
  return [principale, ...groupe.filter((id) => id !== principale)];
}

export const estFusionnee = (donnees: ListesPlacement, commandeId: string): boolean =>
  commandePrincipale(donnees, commandeId) !== commandeId;

export const estCloturee = ({ clotures }: Pick<Collections, "clotures">, commandeId: string): boolean =>
  indexer(clotures, "commandeId").has(commandeId);

export const estVenteComptoir = (donnees: ListesPlacement, commandeId: string): boolean =>
  tableDeCommande(donnees, commandeId) === TABLE_COMPTOIR;

/** Number of an order among the bills of its table. */
export function numeroCommande(
  { transferts }: Pick<Collections, "transferts">,
  { _id, numero }: Pick<Commande, "_id" | "numero">,
): number {
  return trierParDate(indexer(transferts, "commandeId").get(_id) ?? []).at(-1)?.numero ?? numero ?? 1;
}

const ouvertes = memoriser(
  (
    commandes: Collections["commandes"],
    transferts: Collections["transferts"],
    fusions: Collections["fusions"],
    clotures: Collections["clotures"],
  ) => {
    const { principales, tables } = placer(commandes, transferts, fusions);
    const closes = indexer(clotures, "commandeId");
    const liste = commandes.filter(({ _id }) => !closes.has(_id) && principales.get(_id) === _id);
    const parTable = new Map<string, Commande[]>();
    for (const commande of liste) {
      const table = tables.get(commande._id) ?? "";
      parTable.set(table, [...(parTable.get(table) ?? []), commande]);
    }
    return { liste, parTable };
  },
);

const lireOuvertes = ({ commandes, transferts, fusions, clotures }: ListesCommandes) =>
  ouvertes(commandes, transferts, fusions, clotures);

/** Bills not closed yet, each by its main order, oldest first. */
export const commandesOuvertes = (donnees: ListesCommandes): readonly Commande[] =>
  lireOuvertes(donnees).liste;

/** Open bills of a table, by their number. */
export function commandesOuvertesTable(donnees: ListesCommandes, tableId: string): Commande[] {
  const commandes = lireOuvertes(donnees).parTable.get(tableId) ?? [];
  return [...commandes].sort(
    (a, b) => numeroCommande(donnees, a) - numeroCommande(donnees, b) || parCreation(a, b),
  );
}

export const commandeCouranteTable = (donnees: ListesCommandes, tableId: string): Commande | undefined =>
  lireOuvertes(donnees).parTable.get(tableId)?.at(-1);

/** None for a table without open bill: its next one is number 1, which is not stored. */
export function prochainNumeroTable(donnees: ListesCommandes, tableId: string): number | undefined {
  const derniere = commandesOuvertesTable(donnees, tableId).at(-1);
  return derniere && numeroCommande(donnees, derniere) + 1;
}

export const commandeParId = (
  { commandes }: Pick<Collections, "commandes">,
  commandeId: string,
): Commande | undefined => indexerParId(commandes).get(commandeId);
