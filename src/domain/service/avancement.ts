/*
 * Turns order lines and their dated states into two summaries of progress. For a person, lines in
 * progress are filtered to the ready ones that concern them, then grouped by send into short
 * texts. For a bill, lines are sorted by date and grouped by station, and each group gets a stage,
 * the dates that explain it and the people who prepared. The label at the end turns that stage and
 * its dates into a sentence.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Etat, Ligne } from "@/core/data/documents/ventes";
import { grouper, indexerParId, memoriserListes, trierParDate } from "@/core/data/listes";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formatDuree, type Instant, minutesDepuis } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { commandePrincipale, tableDeCommande } from "@/domain/orders/commandes";
import { type EtatLigne, sePrepare } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { cleBon } from "./bonsParStation";
import { type DebutsService, type LigneEnCours, lignesEnCours } from "./lignesEnCours";

/** Lines of one send of one order that are ready to serve. */
export interface GroupePret {
  /**
   * Built from the bill that the lines were written on, so it can name another bill than
   * commandeId once bills are merged.
   */
  cle: string;
  /** The bill that holds them, and where it stands now. */
  commandeId: string;
  tableId: string;
  table: string;
  articles: string;
}

/**
 * One shared array for each empty result, so that the reference stays the same from call to call.
 */
const AUCUN_PRET: readonly GroupePret[] = [];

/**
 * Adds up quantities by name alone, in order of first appearance: 2 Eau and 1 Eau give "3 Eau",
 * even if their notes or options differ. Rounding after each addition keeps errors of decimal
 * fractions from piling up.
 */
function texteArticles(lignes: readonly Ligne[]): string {
  const quantites = new Map<string, number>();
  for (const { nom, qte } of lignes) quantites.set(nom, arrondiQuantite((quantites.get(nom) ?? 0) + qte));
  return [...quantites].map(([nom, qte]) => `${texteDecimal(qte)} ${nom}`).join(", ");
}

const grouperPrets = memoriserListes(
  (donnees, enCours: readonly LigneEnCours[], utilisateurId: IdPersonne): readonly GroupePret[] => {
    const connues = indexerParId(donnees.commandes);
    // Either the sender of the line or the waiter of its bill will do. When the bill is not found,
    // only the sender can match.
    const aPorter = ({ ligne: { commandeId, parId }, etat }: LigneEnCours) =>
      etat === "prete" && [parId, connues.get(commandeId)?.serveurId].includes(utilisateurId);
    const pretes = enCours.filter(aPorter).map(({ ligne }) => ligne);
    if (!pretes.length) return AUCUN_PRET;
    // The grouping key contains the bill, so the first line speaks for the whole group. The main
    // bill is looked up only afterwards, which keeps sends of merged bills apart while they show
    // the same table.
    return [...grouper(pretes, cleBon)].map(([cle, lignes]) => {
      const commandeId = commandePrincipale(donnees, lignes[0]?.commandeId ?? "");
      return {
        cle,
        commandeId,
        tableId: tableDeCommande(donnees, commandeId),
        table: libelleTableCommande(donnees, commandeId),
        articles: texteArticles(lignes),
      };
    });
  },
);

/** What is ready for a person to bring: their own sends, and those of the bills that they serve. */
export function pretsAServir(
  donnees: Collections,
  utilisateurId: IdPersonne | undefined,
  debuts: DebutsService,
): readonly GroupePret[] {
  return utilisateurId ? grouperPrets(donnees, lignesEnCours(donnees, debuts), utilisateurId) : AUCUN_PRET;
}

export type EtapeStation = "attente" | "preparation" | "prete" | "servie";

export interface ArticleStation {
  ligneId: string;
  statut: EtatLigne;
  envoyeLe: string;
  nom: string;
  qte: number;
  note?: string;
  options?: Ligne["options"];
  /** Bottle or composed menu that the article goes with. */
  pour?: string;
}

export interface AvancementStation {
  station: string;
  etape: EtapeStation;
  articles: ArticleStation[];
  /**
   * Send time of the oldest article still to be made, or of the first article once all are done.
   */
  envoyeLe: string;
  /**
   * Present only during preparation, and only if one of the remaining articles was begun.
   */
  prisLe?: string;
  /**
   * Present only once the whole station is ready or served: the moment its last article became
   * ready.
   */
  preteLe?: string;
  /** Who prepared. */
  par: string[];
}

const estFait = ({ statut }: ArticleStation): boolean => statut === "prete" || statut === "servie";

/**
 * The order of the tests matters: served articles also count as done, so "servie" must be tried
 * before "prete". One ready article beside one that waits gives "preparation", since work has
 * started. An empty list would give "servie", but grouping by station never produces one.
 */
function etapeStation(articles: readonly ArticleStation[]): EtapeStation {
  if (articles.every(({ statut }) => statut === "servie")) return "servie";
  if (articles.every(estFait)) return "prete";
  return articles.some((article) => article.statut === "preparation" || estFait(article))
    ? "preparation"
    : "attente";
}

function avancementStation(
  station: string,
  articles: ArticleStation[],
  etats: readonly Etat[],
): AvancementStation {
  const etape = etapeStation(articles);
  const restants = articles.filter((article) => !estFait(article));
  // Sorting as text puts the instants in order of time because they share one ISO format.
  const dates = (statut: Etat["statut"], concernes: readonly ArticleStation[]): string[] => {
    const ids = new Set(concernes.map(({ ligneId }) => ligneId));
    return etats
      .filter((etat) => etat.statut === statut && ids.has(etat.ligneId))
      .map(({ creeLe }) => creeLe)
      .sort();
  };
  // When the stage doesn't fit, this is false and the spread below adds no field. It can also be
  // undefined: with one article ready and the other not begun, the station is in preparation but
  // nothing remaining has a start.
  const prisLe = etape === "preparation" && dates("preparation", restants)[0];
  const preteLe = (etape === "prete" || etape === "servie") && dates("prete", articles).at(-1);
  const siens = new Set(articles.map(({ ligneId }) => ligneId));
  // Marks of serving are left out, since whoever carried the dish didn't necessarily prepare it.
  const marques = etats.filter(({ ligneId, statut }) => siens.has(ligneId) && statut !== "servie");
  return {
    station,
    etape,
    articles,
    envoyeLe: (restants[0] ?? articles[0])?.envoyeLe ?? "",
    ...(prisLe && { prisLe }),
    ...(preteLe && { preteLe }),
    par: [...new Set(marques.flatMap(({ parId }) => parId ?? []))],
  };
}

/** How far each station is with a bill, in the order of the stations. */
export function avancementParStation(
  lignes: readonly (Ligne & { statut: EtatLigne })[],
  etats: readonly Etat[],
  ordreStations: readonly string[],
): AvancementStation[] {
  // Indexed before the filter below, because a composed menu isn't prepared itself but its name is
  // still needed by its parts.
  const parId = indexerParId(lignes);
  const articleStation = (ligne: (typeof lignes)[number]): ArticleStation => {
    const { _id: ligneId, statut, creeLe: envoyeLe, nom, qte, note, options, parentId } = ligne;
    const pour = parId.get(parentId ?? "")?.nom;
    return {
      ligneId,
      statut,
      envoyeLe,
      nom,
      qte,
      ...(note && { note }),
      ...(options?.length && { options }),
      ...(pour && { pour }),
    };
  };
  const aPreparer = lignes.filter((ligne) => sePrepare(ligne) && ligne.statut !== "annulee");
  // A station that isn't listed ranks after the others: with bar and cuisine listed, terrasse gets
  // 2.
  const rang = (station: string) => {
    const place = ordreStations.indexOf(station);
    return place < 0 ? ordreStations.length : place;
  };
  // Oldest first, so that the people of a station are named in the order in which they stepped in.
  const tries = trierParDate(etats);
  // Lines are sorted before they are grouped, as the first article of a station must be its oldest
  // send. The final sort is stable, so unlisted stations keep the order of their first line.
  return [...grouper(trierParDate(aPreparer), ({ station }) => station)]
    .map(([station, siennes]) => avancementStation(station, siennes.map(articleStation), tries))
    .sort((a, b) => rang(a.station) - rang(b.station));
}

/** Where a station is with an order, and since when. */
export function libelleEtapePreparation(
  {
    etape,
    envoyeLe,
    prisLe = envoyeLe,
    preteLe = envoyeLe,
  }: Omit<AvancementStation, "station" | "articles" | "par">,
  maintenant: Instant,
): string {
  // A missing start or ready date has already been replaced by the send date, so a duration can be
  // given at each stage that shows one.
  const depuis = (instant: string) => ({ duree: formatDuree(minutesDepuis(instant, maintenant)) });
  switch (etape) {
    case "attente":
      return traduire("en attente depuis {duree}", depuis(envoyeLe));
    case "preparation":
      return traduire("en préparation depuis {duree}", depuis(prisLe));
    case "prete":
      return traduire("prêt depuis {duree}", depuis(preteLe));
    case "servie":
      return traduire("servi");
  }
}
