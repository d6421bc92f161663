/*
 * Turns the store's lists into one stock analysis: consumption over a window of days, the state of
 * the articles, what to reorder and which alerts to raise. Calls enter through
 * analyseStockPeriode, which picks the memo kept for that window length; on a miss it runs
 * analyser. That function works out rotation, open orders and lots at once, and leaves losses,
 * margins, reorder proposals and alerts to getters. Proposals and shortage alerts read the same
 * quantities on order, so goods already ordered quiet both.
 */
import type { Fournisseur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { PartLot } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { indexerParId, memoriser, memoriserListes } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { joursEcoules } from "@/core/settings/jours";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { comptesRevus } from "../stock/comptesRevus";
import { type MargeProduit, margesProduits, type SyntheseStock, syntheseCoutsPertes } from "../stock/couts";
import { estRappele, type Rappels } from "../stock/lots";
import { lotsEnStock } from "../stock/lotsEnStock";
import { type EtatsStock, stockCourant } from "../stock/niveaux";
import {
  type AnalyseArticle,
  analyseRotation,
  type Consommation,
  consommationPeriode,
} from "../stock/rotation";
import {
  type GraviteStock,
  ORDRE_GRAVITE,
  ORDRE_URGENCE,
  seuilsAnalyseStock,
  stockImmobilise,
  type Urgence,
} from "../stock/seuilsAnalyse";
import { debutVentesGardees } from "../stock/ventesGardees";
import { bonsCommande, type EtatBonCommande, quantitesEnCommande } from "./bonsCommande";

export interface PropositionReappro {
  /**
   * Kept whole, since the final sort reads its coverage again.
   */
  analyse: AnalyseArticle;
  /** The usual supplier, when still active. */
  fournisseur: Fournisseur | null;
  /** To order, in whole packs. */
  quantite: number;
  /**
   * Outflow over the days to cover plus the article's threshold, before stock and open orders are
   * taken off.
   */
  besoin: number;
  enCommande: number;
  urgence: Urgence;
}

/**
 * Rounds a shortage up to whole packs, or to whole units when there is no pack size; a size of 0
 * counts as none, which avoids a division by zero. A shortage of 30 with packs of 24 gives 1.25,
 * so 2 packs and 48 units. The tolerance comes off before the ceiling, otherwise a rounding error
 * just above 48 would order a third pack.
 */
function aCommander(manque: number, conditionnement: number | undefined): number {
  if (!conditionnement) return Math.ceil(manque - TOLERANCE_QUANTITE);
  return Math.ceil(manque / conditionnement - TOLERANCE_QUANTITE) * conditionnement;
}

/** What to order so that stock covers the days wanted and the supplier's delay, the most urgent first. */
export function propositionsReappro(
  analyses: readonly AnalyseArticle[],
  fournisseurs: readonly Fournisseur[],
  commandes: ReadonlyMap<string, number>,
): PropositionReappro[] {
  const parId = indexerParId(fournisseurs);
  const propositions: PropositionReappro[] = [];
  for (const analyse of analyses) {
    const { etat, sortiesJour, couverture } = analyse;
    const { article, quantite } = etat;
    const habituel = parId.get(article.fournisseurId ?? "");
    // A supplier who is no longer active is not proposed, and their delay drops out of the days to
    // cover.
    const fournisseur = habituel?.actif ? habituel : null;
    const delai = fournisseur?.delai ?? 0;
    const jours = (article.couverture ?? seuilsAnalyseStock.couverture) + delai;
    // With 2 units leaving a day, 14 days to cover, a delay of 3 and a threshold of 5, the need is
    // 2 × 17 + 5 = 39. With 10 in stock and 12 on order, 17 are missing.
    const besoin = sortiesJour * jours + (article.seuil ?? 0);
    const enCommande = commandes.get(article._id) ?? 0;
    // Negative stock counts as zero, otherwise a stock of -5 would add 5 units to the order.
    const manque = besoin - Math.max(0, quantite) - enCommande;
    if (manque <= TOLERANCE_QUANTITE) continue;
    // With a delay of 3 days, a coverage of 4 is pressing and one of 5 is not. A null coverage
    // can't make an article pressing; only an empty stock can then.
    const aBout = quantite <= TOLERANCE_QUANTITE || (couverture !== null && couverture <= delai + 1);
    // Of what was never counted there may be plenty.
    const presse = aBout && etat.statut !== "aCompter";
    propositions.push({
      analyse,
      fournisseur,
      quantite: aCommander(manque, article.conditionnement?.quantite),
      besoin: arrondiQuantite(besoin),
      enCommande,
      urgence: presse ? "rupture" : etat.statut === "bas" ? "seuil" : "prevision",
    });
  }
  // A null coverage goes last within its urgency. The largest finite number is used because
  // Infinity minus Infinity is NaN, which would give the sort no usable order.
  const jours = ({ analyse }: PropositionReappro) => analyse.couverture ?? Number.MAX_VALUE;
  return propositions.sort(
    (a, b) => ORDRE_URGENCE[a.urgence] - ORDRE_URGENCE[b.urgence] || jours(a) - jours(b),
  );
}

/**
 * The type tag decides which other fields are there. The valeur is always filled, because it ranks
 * alerts of equal gravity whatever their type.
 */
export type AlerteStock = { gravite: GraviteStock; valeur: number } & (
  | { type: "rupture"; article: AnalyseArticle; delai: number }
  | { type: "demarque" | "immobilise"; article: AnalyseArticle }
  | { type: "peremption"; article: AnalyseArticle; lot: PartLot; date: Jour; jours: number }
  | { type: "rappel"; article: AnalyseArticle; lot: PartLot }
  | { type: "marge"; marge: MargeProduit }
  | { type: "pertes"; hausse: number }
);

interface SourcesAlertes {
  articles: readonly AnalyseArticle[];
  fournisseurs: readonly Fournisseur[];
  marges: readonly MargeProduit[];
  lots: readonly PartLot[];
  rappels: Rappels;
  synthese: SyntheseStock;
  aujourdhui: Jour;
  commandes: ReadonlyMap<string, number>;
}

/**
 * Alerts that follow from the figures of a single article, which may raise several at once.
 */
function alertesArticle(article: AnalyseArticle, delai: number, enCommande: number): AlerteStock[] {
  const { etat, sortiesJour, couverture, ecartValeur } = article;
  const alertes: AlerteStock[] = [];
  // Stock and orders together must exceed the outflow of the delay plus two days. At 3 a day and a
  // delay of 2 the limit is 12 units: 13 keep the shortage alert quiet, 12 do not.
  const couvert = enCommande + Math.max(0, etat.quantite) > sortiesJour * (delai + 2);
  const aBout = etat.quantite <= TOLERANCE_QUANTITE || (couverture !== null && couverture <= delai + 2);
  // An article never counted has no reliable quantity, and one without outflow isn't missed, so
  // neither raises a shortage.
  if (etat.statut !== "aCompter" && sortiesJour > TOLERANCE_QUANTITE && !couvert && aBout) {
    // A week of outflow is at stake.
    const valeur = sortiesJour * etat.cout * 7;
    alertes.push({ type: "rupture", gravite: "danger", valeur, article, delai });
  }
  // The sign is turned so that a bigger loss ranks higher in the final sort.
  if (ecartValeur < 0) alertes.push({ type: "demarque", gravite: "alerte", valeur: -ecartValeur, article });
  if (stockImmobilise(article))
    alertes.push({ type: "immobilise", gravite: "info", valeur: etat.valeur, article });
  return alertes;
}

/** What deserves a look, the gravest first, then what costs most. */
function alertesStock(sources: SourcesAlertes): AlerteStock[] {
  const { articles, marges, lots, rappels, synthese, aujourdhui, commandes } = sources;
  const { peremptionJours, margeFaible, haussePertes } = seuilsAnalyseStock;
  const fournisseurs = indexerParId(sources.fournisseurs);
  // Collected before the articles are walked, because that pass needs to know which ones are
  // recalled, while the recall alerts themselves are only added lot by lot further down.
  const rappeles = new Set(lots.filter((lot) => estRappele(lot, rappels)).map(({ articleId }) => articleId));
  const alertes = articles.flatMap((analyse) => {
    const { _id, fournisseurId } = analyse.etat.article;
    const delai = fournisseurs.get(fournisseurId ?? "")?.delai ?? 0;
    const siennes = alertesArticle(analyse, delai, commandes.get(_id) ?? 0);
    // What has to leave the shelf isn't to be sold faster.
    return rappeles.has(_id) ? siennes.filter(({ type }) => type !== "immobilise") : siennes;
  });
  const parArticle = new Map(articles.map((analyse) => [analyse.etat.article._id, analyse]));
  for (const lot of lots) {
    const article = parArticle.get(lot.articleId);
    // Without its analysed article a lot has no unit cost to value it with.
    if (!article) continue;
    const valeur = lot.qte * article.etat.cout;
    // Tested before the expiry date, and it ends the lot's turn: a recalled lot that is also about
    // to expire gives one alert, not two.
    if (estRappele(lot, rappels)) {
      alertes.push({ type: "rappel", gravite: "danger", valeur, article, lot });
      continue;
    }
    const { peremption: date } = lot;
    if (!date) continue;
    const jours = joursEcoules(aujourdhui, date);
    // Only dates too far ahead are left out. There is no lower limit, so a lot at the end of its
    // life stays listed.
    if (jours > peremptionJours) continue;
    alertes.push({
      type: "peremption",
      gravite: jours <= 1 ? "danger" : "alerte",
      valeur,
      article,
      lot,
      date,
      jours,
    });
  }
  for (const marge of marges) {
    if (!marge.coutConnu) continue;
    // A loss ranks by its amount, a weak margin by what it lacks to reach the limit: with a limit
    // of 0.3, sales of 100,000 at a rate of 0.2 weigh 10,000.
    if (marge.marge < 0) alertes.push({ type: "marge", gravite: "danger", valeur: -marge.marge, marge });
    else if (marge.taux < margeFaible)
      alertes.push({
        type: "marge",
        gravite: "alerte",
        valeur: marge.ca * (margeFaible - marge.taux),
        marge,
      });
  }
  const { pertes, pertesPrecedentes } = synthese;
  // The earlier period must have losses too, since the rise is a ratio to them: 30,000 after
  // 20,000 gives a hausse of 0.5.
  if (pertes > 0 && pertesPrecedentes > 0 && pertes >= haussePertes * pertesPrecedentes)
    alertes.push({
      type: "pertes",
      gravite: "alerte",
      valeur: pertes,
      hausse: pertes / pertesPrecedentes - 1,
    });
  return alertes.sort((a, b) => ORDRE_GRAVITE[a.gravite] - ORDRE_GRAVITE[b.gravite] || b.valeur - a.valeur);
}

export interface AnalyseStock {
  aujourdhui: Jour;
  agregat: Consommation;
  articles: AnalyseArticle[];
  parArticle: ReadonlyMap<string, AnalyseArticle>;
  synthese: SyntheseStock;
  marges: MargeProduit[];
  lots: readonly PartLot[];
  rappels: Rappels;
  bons: ReadonlyMap<string, EtatBonCommande>;
  /** Quantity on order of each article. */
  commandes: ReadonlyMap<string, number>;
  suggestions: PropositionReappro[];
  recommandations: AlerteStock[];
}

interface ReglagesAnalyse {
  fuseau: string;
  tauxTva: number;
  /** Since when this device has all the sales; none when it forgets nothing. */
  gardeDepuis?: string;
}

interface Moment extends ReglagesAnalyse {
  maintenant: number;
  jours: number;
}

/**
 * The order of the steps follows the data: consumption and reviewed counts feed the rotation, and
 * the orders give the quantities that the proposals and alerts subtract.
 */
function analyser(
  donnees: Collections,
  etats: EtatsStock,
  { maintenant, fuseau, tauxTva, gardeDepuis, jours }: Moment,
): AnalyseStock {
  const { lignes, annulations, mouvements, produits, fournisseurs, rappelsLots: rappels } = donnees;
  const aujourdhui = jourDansFuseau(maintenant, fuseau);
  const debutVentes = debutVentesGardees(etats, gardeDepuis);
  const agregat = consommationPeriode(lignes, annulations, { jours, maintenant, debutVentes });
  const inventaires = comptesRevus(donnees.inventaires, etats, gardeDepuis);
  const articles = analyseRotation(etats, agregat, { mouvements, inventaires }, maintenant);
  const bons = bonsCommande(donnees, aujourdhui);
  const commandes = quantitesEnCommande(bons);
  const lots = lotsEnStock(donnees);
  // What few screens show is worked out when one first asks for it.
  const synthese = memoriser(() => syntheseCoutsPertes(articles, agregat, mouvements));
  const marges = memoriser(() => margesProduits(produits, agregat, etats, tauxTva));
  const suggestions = memoriser(() => propositionsReappro(articles, fournisseurs, commandes));
  // Margins and losses are read through their own memos, so a screen that shows them next to the
  // alerts doesn't compute them twice.
  const recommandations = memoriser(() =>
    alertesStock({
      articles,
      fournisseurs,
      marges: marges(),
      lots,
      rappels,
      synthese: synthese(),
      aujourdhui,
      commandes,
    }),
  );
  return {
    aujourdhui,
    agregat,
    articles,
    parArticle: new Map(articles.map((article) => [article.etat.article._id, article])),
    rappels,
    bons,
    commandes,
    lots,
    // A getter, like the three after it: copying the object with a spread would read them all and
    // lose the delay.
    get synthese() {
      return synthese();
    },
    get marges() {
      return marges();
    },
    get suggestions() {
      return suggestions();
    },
    get recommandations() {
      return recommandations();
    },
  };
}

/** The window of an analysis, in days, keeps its last result. */
function suivreFenetre(jours: number) {
  // Hands the exact time to the callback without making it a memo argument. Only the day is one,
  // so a call a minute later can reuse the result, which keeps the time of the call that computed
  // it.
  let instant = 0;
  const analyse = memoriserListes((donnees, _aujourdhui: string, reglages: ReglagesAnalyse) =>
    analyser(donnees, stockCourant(donnees), { ...reglages, maintenant: instant, jours }),
  );
  return (donnees: Collections, maintenant: number, reglages: ReglagesAnalyse): AnalyseStock => {
    // Must be set before the memo is called, since a miss reads it at once.
    instant = maintenant;
    return analyse(donnees, jourDansFuseau(maintenant, reglages.fuseau), reglages);
  };
}

/**
 * One memo for each window length, so that a screen over 7 days and another over 30 don't push out
 * each other's result. Entries are never removed.
 */
const fenetres = new Map<number, ReturnType<typeof suivreFenetre>>();

/**
 * The whole analysis over the last `jours` days, until the day, the VAT rate (in percent, 0 without VAT) or a list that it
 * reads changes: a screen may ask for it at every rendering.
 */
export function analyseStockPeriode(
  donnees: Collections,
  {
    maintenant,
    fuseau,
    tauxTva,
    gardeDepuis,
    jours = 30,
  }: ReglagesAnalyse & { maintenant: number; jours?: number },
): AnalyseStock {
  const connue = fenetres.get(jours) ?? suivreFenetre(jours);
  fenetres.set(jours, connue);
  return connue(donnees, maintenant, { fuseau, tauxTva, gardeDepuis });
}
