import type { Collections } from "@/core/data/documents/collections";
import { cleId, type IdDe } from "@/core/data/documents/commun";
import type { AppelTable, DemandeTable } from "@/core/data/documents/ventes";
import { grouper, indexer, indexerParId, memoriser, memoriserListes, trierParDate } from "@/core/data/listes";
import { enFrancais, type TexteStocke, traduire } from "@/core/i18n/traduire";
import { nomTable } from "@/domain/orders/libellesCommandes";
import { ARTICLES_MAX_ENVOI } from "./envoisCaisse";

/** A call that nobody took ends by itself. */
const DUREE_APPEL_MS = 2 * 3_600_000;
/** Of one article: more is a joke, and offers counted unit by unit would stop every device. */
const QUANTITE_MAX = 500;
const LONGUEUR_NOTE = 200;
const LONGUEUR_ARTICLE = 80;
/** As much as the name of a bill holds. */
const LONGUEUR_NOM = 40;

/** What guests send is never turned into a text: that could fail, and with it every screen of every device. */
const estTexte = (valeur: unknown): valeur is string => typeof valeur === "string";

const libellesPreferencePaiement: Readonly<Record<string, string>> = {
  especes: traduire("en espèces"),
  momo: traduire("par Mobile Money"),
  carte: traduire("par carte"),
};

/** "Paiement en espèces"; empty without a preference that is known here. */
export const libellePaiementAppel = ({ paiement }: { paiement?: string }): string =>
  estTexte(paiement) && Object.hasOwn(libellesPreferencePaiement, paiement)
    ? traduire("Paiement {mode}", { mode: libellesPreferencePaiement[paiement] ?? "" })
    : "";

export const motifsRefusDemande = (): TexteStocke[] => [
  enFrancais("Article épuisé"),
  enFrancais("Table non occupée"),
  enFrancais("Cuisine fermée"),
  enFrancais("Commande en double"),
];

/** Fixed, so that a request is decided once and a call taken once. */
export const idEtapeDemande = (demandeId: string): IdDe<"demande_etape"> => `demande_etape:${demandeId}`;
export const idFinAppel = (appelId: string): IdDe<"appel_fin"> => `appel_fin:${appelId}`;
/**
 * The send that a request is, whether it goes through the till or straight to the stations: two people out of touch
 * who accept it each in their way make one send.
 */
export const idEnvoiDemande = (demandeId: string): IdDe<"envoi_caisse"> => `envoi_caisse:${cleId(demandeId)}`;
/** Bill opened for a request. */
export const idCommandeDemande = (demandeId: string): IdDe<"commande"> =>
  `commande:demande-${cleId(demandeId)}`;

/** One line of text that can't pass for several, nor steer a printer or turn the text around it. */
function texteClient(texte: unknown, longueur: number): string {
  if (!estTexte(texte)) return "";
  const ligne = texte.slice(0, 4 * longueur).replace(/[\p{C}\s]+/gu, " ");
  // By character: one outside the basic plane must not be cut in two.
  return Array.from(ligne.trim()).slice(0, longueur).join("").trim();
}

type ArticleDemande = DemandeTable["articles"][number];

function lireSelection(selection: unknown): Record<string, string[]> {
  const groupes = Object.entries(typeof selection === "object" && selection ? selection : {});
  return Object.fromEntries(
    groupes.map(([groupe, choix]) => [groupe, Array.isArray(choix) ? choix.filter(estTexte) : []]),
  );
}

function lireArticle(article: Partial<Record<keyof ArticleDemande, unknown>> | null): ArticleDemande {
  const { produitId, nom, qte, selection, note } = article ?? {};
  const propre = texteClient(note, LONGUEUR_NOTE);
  return {
    produitId: estTexte(produitId) ? produitId : "",
    nom: texteClient(nom, LONGUEUR_ARTICLE) || "?",
    qte: Number.isInteger(qte) && Number(qte) > 0 && Number(qte) <= QUANTITE_MAX ? Number(qte) : 0,
    selection: lireSelection(selection),
    ...(propre && { note: propre }),
  };
}

/**
 * A request as the application uses it. Guests type what they like: their texts become single lines, and an article
 * without a usable quantity counts 0, which can't be served.
 */
export function lireDemande(demande: DemandeTable): DemandeTable {
  const { nom, ...reste } = demande;
  const propre = texteClient(nom, LONGUEUR_NOM);
  return {
    ...reste,
    articles: demande.articles.slice(0, ARTICLES_MAX_ENVOI).map(lireArticle),
    ...(propre && { nom: propre }),
  };
}

/** Orders that guests sent from their table and that nobody has decided on, oldest first. One of nothing is none. */
export const demandesEnAttente = memoriserListes(
  ({ demandesTable, etapesDemandes }): readonly DemandeTable[] => {
    const decidees = indexer(etapesDemandes, "demandeId");
    return trierParDate(
      demandesTable.filter(({ _id, articles }) => articles.length > 0 && !decidees.has(_id)),
    ).map(lireDemande);
  },
);

const sansFin = memoriserListes(({ appelsTable, finsAppels }): readonly AppelTable[] => {
  const finis = indexer(finsAppels, "appelId");
  return trierParDate(appelsTable.filter(({ _id }) => !finis.has(_id)));
});

/** Keeps its identity while no call comes, ends or grows old. */
function suivreRecents() {
  let derniers: readonly AppelTable[] = [];
  return memoriser((appels: readonly AppelTable[], maintenant: number): readonly AppelTable[] => {
    const depuis = new Date(maintenant - DUREE_APPEL_MS).toISOString();
    const recents = appels.filter(({ creeLe }) => creeLe > depuis);
    if (recents.length !== derniers.length || recents.some((appel, i) => appel !== derniers[i]))
      derniers = recents;
    return derniers;
  });
}

const recents = suivreRecents();

/** Tables that call somebody, oldest first. */
export const appelsEnCours = (donnees: Collections, maintenant: number) =>
  recents(sansFin(donnees), maintenant);

export type DemandeEnCours = DemandeTable & { table: string };
/** `ids`: of the call and of those that it repeats, since guests press again while they wait. */
export type AppelEnCours = AppelTable & { table: string; ids: readonly string[] };

export interface DemandesTables {
  demandes: readonly DemandeEnCours[];
  appels: readonly AppelEnCours[];
  total: number;
}

/** One for each table that calls somebody, and one if it wants its bill: the last, with the time of the first. */
function joindreRepetes(appels: readonly AppelTable[]): Omit<AppelEnCours, "table">[] {
  const groupes = grouper(appels, ({ tableId, motif }) => `${motif === "addition"} ${tableId}`);
  return [...groupes.values()].map((groupe) => ({
    ...(groupe.at(-1) as AppelTable),
    creeLe: groupe[0]?.creeLe ?? "",
    ids: groupe.map(({ _id }) => _id),
  }));
}

const situer = memoriser(
  (
    demandes: readonly DemandeTable[],
    appels: readonly AppelTable[],
    tables: Collections["tables"],
  ): DemandesTables => {
    const nommer = <D extends { tableId: string }>(document: D): D & { table: string } => ({
      ...document,
      table: nomTable(
        indexerParId(tables).get(document.tableId)?.nom ?? String(document.tableId).replace(/^table:/, ""),
      ),
    });
    const appelants = joindreRepetes(appels).map(nommer);
    return {
      demandes: demandes.map(nommer),
      appels: appelants,
      total: demandes.length + appelants.length,
    };
  },
);

const AUCUNE: readonly never[] = [];

/** What guests wait for, at all tables or at one of them. */
export function demandesTablesEnCours(
  donnees: Collections,
  maintenant: number,
  tableId?: string,
): DemandesTables {
  const toutes = situer(demandesEnAttente(donnees), appelsEnCours(donnees, maintenant), donnees.tables);
  if (tableId === undefined) return toutes;
  const demandes = indexer(toutes.demandes, "tableId").get(tableId) ?? AUCUNE;
  const appels = indexer(toutes.appels, "tableId").get(tableId) ?? AUCUNE;
  return { demandes, appels, total: demandes.length + appels.length };
}
