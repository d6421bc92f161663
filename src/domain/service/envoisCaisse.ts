import type { Collections } from "@/core/data/documents/collections";
import { cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { ArticleCommande, EnvoiCaisse, FinEnvoi } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriser, memoriserListes, sommeDe } from "@/core/data/listes";
import { enFrancais, type TexteStocke } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { commandePrincipale, estCloturee, groupeCommandes, tableDeCommande } from "@/domain/orders/commandes";
import { emporterDeCommande } from "@/domain/orders/emporter";
import { enRupture, lignesGroupe } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";

export const ARTICLES_MAX_ENVOI = 200;
export const LONGUEUR_MOTIF_REFUS = 120;

export const motifsRefusEnvoi = (): TexteStocke[] => [
  enFrancais("Article épuisé"),
  enFrancais("Erreur de saisie"),
  enFrancais("Table à vérifier"),
  enFrancais("Commande en double"),
];

/** Fixed, so that a send ends once. */
export const idFinEnvoi = (envoiId: string): IdDe<"envoi_caisse_fin"> => `envoi_caisse_fin:${envoiId}`;

/** Begins the ids of the lines that a send gives. */
export const prefixeLignesEnvoi = (envoiId: string): IdDe<"ligne"> => `ligne:${cleId(envoiId)}`;

export const quantiteArticles = (articles: readonly { qte: number }[] = []): number =>
  arrondiQuantite(sommeDe(articles, ({ qte }) => qte));

/** 0 for a bill request. */
export const nombreArticlesEnvoi = ({ articles }: Pick<EnvoiCaisse, "articles">): number =>
  quantiteArticles(articles);

/**
 * How a send ended. Its lines tell better than its outcome: when two devices out of touch validate and refuse the
 * same send, the databases agree on either outcome, but the lines are in preparation and on the bill.
 */
export function issueEnvoi({ finsEnvois, lignes }: Collections, envoiId: string): FinEnvoi | undefined {
  const fin = indexer(finsEnvois, "envoiId").get(envoiId)?.[0];
  if (fin?.statut === "validee") return fin;
  const ligne = indexer(lignes, "envoiCaisseId").get(envoiId)?.[0];
  if (!ligne) return fin;
  const { creeLe, valideParId } = ligne;
  return {
    _id: idFinEnvoi(envoiId),
    type: "envoi_caisse_fin",
    envoiId,
    statut: "validee",
    creeLe: fin && fin.creeLe > creeLe ? fin.creeLe : creeLe,
    ...(valideParId && { parId: valideParId }),
  };
}

const sansFin = memoriserListes(({ envoisCaisse, finsEnvois }) => {
  const finis = indexer(finsEnvois, "envoiId");
  return envoisCaisse.filter(({ _id }) => !finis.has(_id));
});

/** Keeps its identity until a send comes or ends, though the lines it reads change all evening. */
function suivreSansIssue() {
  let restants: readonly EnvoiCaisse[] = [];
  return memoriser((ouverts: readonly EnvoiCaisse[], lignes: Collections["lignes"]) => {
    const suivants = ouverts.filter(({ _id }) => !indexer(lignes, "envoiCaisseId").has(_id));
    if (suivants.length !== restants.length || suivants.some((envoi, i) => envoi !== restants[i]))
      restants = suivants;
    return restants;
  });
}

const sansIssue = suivreSansIssue();

/** Sends that nobody has ended, oldest first, less the bill requests of the orders that `estReglee` accepts. */
function envoisEnAttente(
  donnees: Collections,
  estReglee?: (commandeId: string) => boolean,
): readonly EnvoiCaisse[] {
  const envois = sansIssue(sansFin(donnees), donnees.lignes);
  if (!estReglee) return envois;
  return envois.filter(({ nature, commandeId }) => nature === "commande" || !estReglee(commandeId));
}

export const envoisEnAttenteCommandes = (
  donnees: Collections,
  commandeIds: readonly string[],
  estReglee?: (commandeId: string) => boolean,
): EnvoiCaisse[] =>
  envoisEnAttente(donnees, estReglee).filter(({ commandeId }) => commandeIds.includes(commandeId));

/**
 * Orders of a bill that was opened for one send alone: nothing was served, paid or is awaited on it. A take-away or a
 * delivery waits for its customer all the same.
 */
export function commandesSansObjet(donnees: Collections, { _id, commandeId }: EnvoiCaisse): string[] {
  const groupe = groupeCommandes(donnees, commandeId);
  const paiements = indexer(donnees.paiements, "commandeId");
  const mode = emporterDeCommande(donnees, commandeId)?.mode;
  const sert =
    (mode && mode !== "comptoir") ||
    lignesGroupe(donnees, commandeId).length > 0 ||
    groupe.some((id) => paiements.has(id)) ||
    envoisEnAttenteCommandes(donnees, groupe).some(
      (autre) => autre.nature === "commande" && autre._id !== _id,
    );
  return sert ? [] : groupe;
}

/** A send as the till sees it, wherever its bill has gone since. */
export interface EnvoiEnAttente extends EnvoiCaisse {
  /** Label of the main bill. */
  table: string;
  tableActuelle: string;
  principale: string;
  /** The main bill was settled meanwhile. */
  reglee: boolean;
}

export function situerEnvoi(donnees: Collections, envoi: EnvoiCaisse): EnvoiEnAttente {
  const principale = commandePrincipale(donnees, envoi.commandeId);
  return {
    ...envoi,
    principale,
    table: libelleTableCommande(donnees, principale),
    tableActuelle: tableDeCommande(donnees, principale) || envoi.tableId,
    reglee: estCloturee(donnees, principale),
  };
}

const AUCUN_ENVOI: readonly EnvoiEnAttente[] = [];

const situer = memoriserListes((donnees, envois: readonly EnvoiCaisse[]): readonly EnvoiEnAttente[] =>
  envois
    .map((envoi) => situerEnvoi(donnees, envoi))
    .filter(({ nature, reglee }) => nature === "commande" || !reglee),
);

/** What waits at the till, oldest first: `donneesLocales(envoisEnAttenteCaisse)`. */
export function envoisEnAttenteCaisse(donnees: Collections): readonly EnvoiEnAttente[] {
  const envois = envoisEnAttente(donnees);
  return envois.length ? situer(donnees, envois) : AUCUN_ENVOI;
}

/** Opens the table on the main bill of a send. */
export const routeTableEnvoi = ({
  tableActuelle,
  principale,
}: Pick<EnvoiEnAttente, "tableActuelle" | "principale">): string =>
  routeTable(tableActuelle, { addition: principale });

/** A send that is older concerns nobody any more. */
const MINUTES_ENVOI = 12 * 60;

const ilYa = (maintenant: number, minutes: number): string =>
  new Date(maintenant - minutes * 60_000).toISOString();

const avant = (a: EnvoiCaisse, b: EnvoiCaisse): boolean =>
  a.creeLe < b.creeLe || (a.creeLe === b.creeLe && a._id < b._id);

/** Quantity of a product that recent sends hold while they wait, only those before `limite` when it is given. */
export function quantiteEnvoyee(
  donnees: Collections,
  produitId: string,
  maintenant: number,
  limite?: EnvoiCaisse,
): number {
  const depuis = ilYa(maintenant, MINUTES_ENVOI);
  const retenus = envoisEnAttente(donnees).filter(
    (envoi) => envoi.creeLe > depuis && (!limite || avant(envoi, limite)),
  );
  return quantiteArticles(
    retenus.flatMap(({ articles = [] }) => articles).filter((article) => article.produitId === produitId),
  );
}

export interface TriEnvoi {
  /** Articles that can go to preparation. */
  gardes: ArticleCommande[];
  /** Names of the others, sold out since they were ordered. */
  retires: string[];
}

/** Sets apart the articles of a send that ran out: earlier sends are served first. */
export function trierArticlesEnvoi(donnees: Collections, envoi: EnvoiCaisse, maintenant: number): TriEnvoi {
  const { articles = [] } = envoi;
  const epuise = (produitId: string): boolean => {
    if (enRupture(donnees.ruptures, produitId)) return true;
    const produit = indexerParId(donnees.produits).get(produitId);
    const reste = produit && portionsDisponibles(produit, stockCourant(donnees));
    if (!reste?.bloquant) return false;
    const voulu = quantiteArticles(articles.filter((article) => article.produitId === produitId));
    return reste.portions - quantiteEnvoyee(donnees, produitId, maintenant, envoi) < voulu;
  };
  const epuises = new Set([...new Set(articles.map(({ produitId }) => produitId))].filter(epuise));
  return {
    gardes: articles.filter(({ produitId }) => !epuises.has(produitId)),
    retires: articles.filter(({ produitId }) => epuises.has(produitId)).map(({ nom }) => nom),
  };
}

/** The sends that a send replaces, one after the other. */
function envoisRepris(envois: readonly EnvoiCaisse[], repriseDe: string | undefined): ReadonlySet<string> {
  const parId = indexerParId(envois);
  const repris = new Set<string>();
  for (let id = repriseDe; id && !repris.has(id); id = parId.get(id)?.repriseDe) repris.add(id);
  return repris;
}

/**
 * Articles of a send that one of those it replaces has already sent to preparation: the waiter took that one back on a
 * device that did not know it yet.
 */
export function articlesDejaPartis(
  { envoisCaisse, lignes, annulations }: Collections,
  repriseDe: string | undefined,
  articles: readonly ArticleCommande[],
): string[] {
  const parEnvoi = indexer(lignes, "envoiCaisseId");
  const parties = [...envoisRepris(envoisCaisse, repriseDe)].flatMap((id) => parEnvoi.get(id) ?? []);
  const annulees = indexer(annulations, "ligneId");
  const produits = new Set(parties.flatMap(({ _id, produitId }) => (annulees.has(_id) ? [] : produitId)));
  return [...new Set(articles.filter(({ produitId }) => produits.has(produitId)).map(({ nom }) => nom))];
}

export interface IssueEnvoi {
  envoi: EnvoiCaisse;
  fin: FinEnvoi;
}

/** Refused orders that their author may still take back, of the bills that `concerne` accepts, the oldest refusal first. */
export function envoisRefusesARelancer(
  donnees: Collections,
  concerne: (commandeId: string) => boolean,
  maintenant: number,
  minutes = 30,
): IssueEnvoi[] {
  const depuis = ilYa(maintenant, minutes);
  const envois = indexerParId(donnees.envoisCaisse);
  const repris = indexer(donnees.envoisCaisse, "repriseDe");
  return donnees.finsEnvois.flatMap((fin) => {
    if (fin.statut !== "refusee" || fin.creeLe <= depuis || repris.has(fin.envoiId)) return [];
    const envoi = envois.get(fin.envoiId);
    const offert = envoi && concerne(envoi.commandeId) && issueEnvoi(donnees, envoi._id) === fin;
    return offert ? { envoi, fin } : [];
  });
}

/** Those that a sheet shows: of its bill, and of bills that went with the order that they were opened for. */
export function refusFeuille(
  donnees: Collections,
  tableId: string,
  commandeId: string | undefined,
  maintenant: number,
): IssueEnvoi[] {
  const groupe = commandeId ? groupeCommandes(donnees, commandeId) : [];
  const estPartie = (id: string) =>
    tableDeCommande(donnees, id) === tableId && estCloturee(donnees, id) && !lignesGroupe(donnees, id).length;
  return envoisRefusesARelancer(donnees, (id) => groupe.includes(id) || estPartie(id), maintenant);
}

/** Sends refused or withdrawn on a device out of touch, that a till had validated: their articles are being made. */
export const envoisMaintenus = (donnees: Collections, ids: readonly string[]): EnvoiCaisse[] =>
  ids.flatMap((id) =>
    issueEnvoi(donnees, id)?.statut === "validee" ? (indexerParId(donnees.envoisCaisse).get(id) ?? []) : [],
  );

/** What a waiter was told. A refusal has a key of its own: an order that another till validated all the same is news. */
export const cleIssue = ({ _id, statut }: FinEnvoi): string =>
  statut === "refusee" ? `${_id}:refusee` : _id;

/** What others did with a waiter's sends and that the waiter wasn't told yet, oldest first. */
export function issuesEnvoisServeur(
  donnees: Collections,
  utilisateurId: IdPersonne,
  vues: ReadonlySet<string>,
  maintenant: number,
): IssueEnvoi[] {
  const depuis = ilYa(maintenant, MINUTES_ENVOI);
  const envois = indexerParId(donnees.envoisCaisse);
  const issues = donnees.finsEnvois.flatMap(({ creeLe, envoiId }) => {
    const envoi = creeLe > depuis ? envois.get(envoiId) : undefined;
    if (envoi?.parId !== utilisateurId) return [];
    const fin = issueEnvoi(donnees, envoiId);
    if (!fin || fin.parId === utilisateurId || fin.statut === "retiree") return [];
    return vues.has(fin._id) || vues.has(cleIssue(fin)) ? [] : { envoi, fin };
  });
  return issues.sort((a, b) => parCreation(a.fin, b.fin));
}
