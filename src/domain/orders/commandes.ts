import { ajoutsDepuis, filtreStable } from "@/core/data/ajouts";
import { ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import { parCreation } from "@/core/data/documents/ordres";
import type { Commande, Ticket } from "@/core/data/documents/ventes";
import { dernierChangement, grouper, indexer, indexerParId, memoriser } from "@/core/data/listes";

/** Table of the counter sale, and of features that hand a sale to the till. */
export const TABLE_COMPTOIR = "comptoir";
/** Table of a numbered counter sale that has no record yet. */
export const TABLE_NOUVEAU_COMPTOIR = "comptoir:nouveau";
/** An order whose table id begins so belongs to that counter, take-away or delivery record. */
export const PREFIXE_EMPORTER = "emporter:";
export const PRODUIT_FRAIS_LIVRAISON = "frais:livraison";
/** Product of the line that turns a deposit kept by the shop into a sale. */
export const produitAcompteConserve = "acompte:conserve";

type Lecture<V> = Pick<ReadonlyMap<string, V>, "get">;

interface Additions {
  /** Main order of each order: the end of its chain of merges. */
  principales: Lecture<string>;
  /** Orders merged into each main order. */
  fusionnees: Lecture<readonly string[]>;
}

const ordreCommandes = ordreCollection("commandes");
const dePlusieurs = filtreStable((ticket: Ticket): ticket is Ticket => ticket.commandes.length > 1);

/** Read order by order: few of the thousands of a store were ever merged. */
const reunir = memoriser(
  (
    commandes: Collections["commandes"],
    fusions: Collections["fusions"],
    clotures: Collections["clotures"],
    tickets: readonly Ticket[],
  ): Additions => {
    const connues = indexerParId(commandes);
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
    // Orders that one ticket has sold stay together too, though another till closed one of them apart.
    for (const { commandes: vendues } of tickets)
      for (const id of vendues) {
        const [sienne, commune] = [principaleDe(id), principaleDe(vendues[0] ?? id)];
        if (sienne !== commune && connues.has(sienne) && connues.has(commune))
          fusionneeDans.set(sienne, commune);
      }
    const fusionnees = [...fusionneeDans.keys()].flatMap((id) =>
      principaleDe(id) === id ? [] : (connues.get(id) ?? []),
    );
    const groupes = grouper(fusionnees, ({ _id }) => principaleDe(_id));
    return {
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

const additions = ({ commandes, fusions, clotures, tickets }: Collections) =>
  reunir(commandes, fusions, clotures, dePlusieurs(tickets));

/** After its transfers; empty when the order is unknown. */
export const tableDeCommande = (
  { commandes, transferts }: Pick<Collections, "commandes" | "transferts">,
  commandeId: string,
): string =>
  dernierChangement(indexer(transferts, "commandeId").get(commandeId))?.versTableId ??
  indexerParId(commandes).get(commandeId)?.tableId ??
  "";

export const commandePrincipale = (donnees: Collections, commandeId: string): string =>
  additions(donnees).principales.get(commandeId) ?? commandeId;

/** Ids of the orders that share a bill, the main one first. */
export function groupeCommandes(donnees: Collections, commandeId: string): string[] {
  const principale = commandePrincipale(donnees, commandeId);
  return [principale, ...(additions(donnees).fusionnees.get(principale) ?? [])];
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
  return dernierChangement(indexer(transferts, "commandeId").get(_id))?.numero ?? numero ?? 1;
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
    clotures: Collections["clotures"],
    { principales }: Additions,
  ) => {
    const liste = nonCloturees(commandes, clotures).filter(({ _id }) => principales.get(_id) === _id);
    return { liste, parTable: grouper(liste, ({ _id }) => tableDeCommande({ commandes, transferts }, _id)) };
  },
);

const lireOuvertes = (donnees: Collections) =>
  ouvertes(donnees.commandes, donnees.transferts, donnees.clotures, additions(donnees));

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
