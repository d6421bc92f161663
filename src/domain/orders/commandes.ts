import { ajoutsDepuis } from "@/core/data/ajouts";
import { ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import { parCreation } from "@/core/data/documents/ordres";
import type { Commande } from "@/core/data/documents/ventes";
import { grouper, indexer, indexerParId, memoriser, plusRecent } from "@/core/data/listes";

/** Table of the counter sale, and of features that hand a sale to the till. */
export const TABLE_COMPTOIR = "comptoir";
/** Table of a numbered counter sale that has no record yet. */
export const TABLE_NOUVEAU_COMPTOIR = "comptoir:nouveau";
/** An order whose table id begins so belongs to that counter, take-away or delivery record. */
export const PREFIXE_EMPORTER = "emporter:";
export const PRODUIT_FRAIS_LIVRAISON = "frais:livraison";

type Lecture<V> = Pick<ReadonlyMap<string, V>, "get">;

interface Placement {
  /** Table of each order after its transfers. */
  tables: Lecture<string>;
  /** Main order of each order: the end of its chain of merges. */
  principales: Lecture<string>;
  /** Orders merged into each main order. */
  fusionnees: Lecture<readonly string[]>;
}

const ordreCommandes = ordreCollection("commandes");

/** Read order by order: few of the thousands of a store were ever moved or merged. */
const placer = memoriser(
  (
    commandes: Collections["commandes"],
    transferts: Collections["transferts"],
    fusions: Collections["fusions"],
    clotures: Collections["clotures"],
  ): Placement => {
    const connues = indexerParId(commandes);
    const deplacements = indexer(transferts, "commandeId");
    // A merge may come before the order that it leads to: the bill would be nowhere until then.
    const fusionneeDans = new Map(
      fusions
        .filter(({ dansCommandeId }) => connues.has(dansCommandeId))
        .map(({ commandeId, dansCommandeId }) => [commandeId, dansCommandeId]),
    );
    // A settled order stays with those that it was paid with, whatever merges devices out of touch make later.
    const reunions = indexer(fusions, "commandeId");
    for (const { commandeId, dansCommandeId, creeLe } of clotures)
      if (dansCommandeId !== commandeId) {
        if (dansCommandeId) fusionneeDans.set(commandeId, dansCommandeId);
      } else if (reunions.get(commandeId)?.every((fusion) => fusion.creeLe > creeLe))
        fusionneeDans.delete(commandeId);
    const principaleDe = (id: string) =>
      finDeChaine(fusionneeDans, id, (boucle) => {
        const [premiere] = boucle.flatMap((une) => connues.get(une) ?? []).sort(ordreCommandes);
        return premiere?._id ?? id;
      });
    const fusionnees = [...fusionneeDans.keys()].flatMap((id) =>
      principaleDe(id) === id ? [] : (connues.get(id) ?? []),
    );
    const groupes = grouper(fusionnees, ({ _id }) => principaleDe(_id));
    return {
      tables: {
        get: (id) => plusRecent(deplacements.get(id))?.versTableId ?? connues.get(id)?.tableId,
      },
      principales: { get: (id) => (connues.has(id) ? principaleDe(id) : undefined) },
      fusionnees: {
        get: (id) =>
          groupes
            .get(id)
            ?.sort(ordreCommandes)
            .map(({ _id }) => _id),
      },
    };
  },
);

/**
 * `departager`: two devices out of touch may each have merged the bill of the other into theirs. People wanted them on
 * one bill: the oldest order has it.
 */
function finDeChaine(
  suivants: ReadonlyMap<string, string>,
  depart: string,
  departager: (boucle: readonly string[]) => string,
): string {
  const chemin = [depart];
  for (let suivant = suivants.get(depart); suivant !== undefined; suivant = suivants.get(suivant)) {
    const retour = chemin.indexOf(suivant);
    if (retour >= 0) return departager(chemin.slice(retour));
    chemin.push(suivant);
  }
  return chemin.at(-1) ?? depart;
}

const tablesDesCommandes = ({ commandes, transferts, fusions, clotures }: Collections) =>
  placer(commandes, transferts, fusions, clotures);

/** Empty when the order is unknown. */
export const tableDeCommande = (donnees: Collections, commandeId: string): string =>
  tablesDesCommandes(donnees).tables.get(commandeId) ?? "";

export const commandePrincipale = (donnees: Collections, commandeId: string): string =>
  tablesDesCommandes(donnees).principales.get(commandeId) ?? commandeId;

/** Ids of the orders that share a bill, the main one first. */
export function groupeCommandes(donnees: Collections, commandeId: string): string[] {
  const principale = commandePrincipale(donnees, commandeId);
  return [principale, ...(tablesDesCommandes(donnees).fusionnees.get(principale) ?? [])];
}

export const estFusionnee = (donnees: Collections, commandeId: string): boolean =>
  commandePrincipale(donnees, commandeId) !== commandeId;

export const estCloturee = ({ clotures }: Collections, commandeId: string): boolean =>
  indexer(clotures, "commandeId").has(commandeId);

export const estVenteComptoir = (donnees: Collections, commandeId: string): boolean =>
  tableDeCommande(donnees, commandeId) === TABLE_COMPTOIR;

/** Number of an order among the bills of its table. */
export function numeroCommande(
  { transferts }: Collections,
  { _id, numero }: Pick<Commande, "_id" | "numero">,
): number {
  return plusRecent(indexer(transferts, "commandeId").get(_id))?.numero ?? numero ?? 1;
}

/** Almost every order of a store is closed: those that aren't are kept from one state of the lists to the next. */
function suivreNonCloturees() {
  let vues: Pick<Collections, "commandes" | "clotures"> = { commandes: [], clotures: [] };
  let restantes: readonly Commande[] = [];
  return (commandes: Collections["commandes"], clotures: Collections["clotures"]): readonly Commande[] => {
    const nouvelles = ajoutsDepuis(vues.commandes, commandes);
    const suite = nouvelles && ajoutsDepuis(vues.clotures, clotures);
    const candidates = suite ? [...restantes, ...nouvelles].sort(ordreCommandes) : commandes;
    const closes = indexer(clotures, "commandeId");
    vues = { commandes, clotures };
    restantes = candidates.filter(({ _id }) => !closes.has(_id));
    return restantes;
  };
}

const nonCloturees = suivreNonCloturees();

const ouvertes = memoriser(
  (
    commandes: Collections["commandes"],
    transferts: Collections["transferts"],
    fusions: Collections["fusions"],
    clotures: Collections["clotures"],
  ) => {
    const { principales, tables } = placer(commandes, transferts, fusions, clotures);
    const liste = nonCloturees(commandes, clotures).filter(({ _id }) => principales.get(_id) === _id);
    return { liste, parTable: grouper(liste, ({ _id }) => tables.get(_id) ?? "") };
  },
);

const lireOuvertes = ({ commandes, transferts, fusions, clotures }: Collections) =>
  ouvertes(commandes, transferts, fusions, clotures);

/** Bills not closed yet, each by its main order, oldest first. */
export const commandesOuvertes = (donnees: Collections): readonly Commande[] => lireOuvertes(donnees).liste;

export const trierParNumero = (donnees: Collections, commandes: readonly Commande[]): Commande[] =>
  [...commandes].sort((a, b) => numeroCommande(donnees, a) - numeroCommande(donnees, b) || parCreation(a, b));

/** Open bills of a table, by their number. */
export const commandesOuvertesTable = (donnees: Collections, tableId: string): Commande[] =>
  trierParNumero(donnees, lireOuvertes(donnees).parTable.get(tableId) ?? []);

export const commandeCouranteTable = (donnees: Collections, tableId: string): Commande | undefined =>
  lireOuvertes(donnees).parTable.get(tableId)?.at(-1);

/** None for a table without open bill: its next one is number 1, which is not stored. */
export function prochainNumeroTable(donnees: Collections, tableId: string): number | undefined {
  const derniere = commandesOuvertesTable(donnees, tableId).at(-1);
  return derniere && numeroCommande(donnees, derniere) + 1;
}

export const commandeParId = ({ commandes }: Collections, commandeId: string): Commande | undefined =>
  indexerParId(commandes).get(commandeId);
