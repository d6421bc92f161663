import type { Article } from "@/core/data/documents/catalogue";
import type { JourSaisi } from "@/core/data/documents/formes";
import type { LigneMouvement } from "@/core/data/documents/stock";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import type { EmballageRecu } from "../stock/emballages";
import { cleLot } from "../stock/lots";
import { listeSeries, type RegistreSeries, verifierSerieReception } from "../stock/series";

/** One article that is ordered or received, as somebody enters it. */
export interface LigneAchat {
  /** Tells the lines of one form apart. */
  cle: string;
  /** Empty until one is chosen. */
  articleId: string;
  /** In packs when `parLot`, else in units. */
  quantite: number | undefined;
  parLot: boolean;
  /** Of one unit. It keeps its decimals, so that the price of a pack comes back whole. */
  cout: number | undefined;
  /** The cost that an order has: it stays as it is until somebody types another one. */
  convenu?: number;
}

/** One article of a delivery. */
export interface LigneReceptionSaisie extends LigneAchat {
  peremption: JourSaisi;
  lot: string;
  series: readonly string[];
  /** Devices that were ordered. */
  attendu?: number;
}

const tailleLot = (article: Article | undefined): number => article?.conditionnement?.quantite || 0;

export const unitesParPrix = ({ parLot }: Pick<LigneAchat, "parLot">, article: Article | undefined): number =>
  (parLot && tailleLot(article)) || 1;

/** Of a pack or of a unit, whole. */
export const prixAffiche = (ligne: LigneAchat, article: Article | undefined): number | undefined =>
  ligne.cout && Math.round(ligne.cout * unitesParPrix(ligne, article));

/**
 * A line comes to its quantity at the price that it shows. The cost of a unit keeps its decimals where they come to the same.
 */
export function chiffrerLigne(ligne: LigneAchat, article: Article | undefined, compte = ligne.quantite ?? 0) {
  const { cout = 0, convenu } = ligne;
  const unites = unitesParPrix(ligne, article);
  const quantite = arrondiQuantite(compte * unites);
  if (cout && cout === convenu) return { quantite, total: Math.round(quantite * cout), cout };
  // Screws that cost less than one franc still cost something.
  const prix = prixAffiche(ligne, article) || cout * unites;
  const total = Math.round(compte * prix);
  return { quantite, total, cout: Math.round(quantite * cout) === total ? cout : prix / unites };
}

/** `quantite`: in units. Without a cost of its own, the article is worth `coutConnu`. Devices are counted one by one. */
export function ligneAchatInitiale(
  cle: string,
  article: Article | undefined,
  coutConnu: number | undefined,
  { quantite, cout }: { quantite?: number; cout?: number } = {},
): LigneAchat {
  const taille = tailleLot(article);
  const parLot = taille > 0 && !article?.serie && (quantite === undefined || quantite % taille === 0);
  return {
    cle,
    articleId: article?._id ?? "",
    quantite: quantite && quantite / (parLot ? taille : 1),
    parLot,
    cout: cout || coutConnu || undefined,
    ...(cout && { convenu: cout }),
  };
}

/** `commande`: what is still due, at its planned cost. */
export function ligneReceptionInitiale(
  cle: string,
  article: Article | undefined,
  dernierCout: number | undefined,
  commande: { quantite?: number; cout?: number } = {},
): LigneReceptionSaisie {
  const ligne = ligneAchatInitiale(cle, article, dernierCout, commande);
  return {
    ...ligne,
    peremption: "",
    lot: "",
    series: [],
    ...(article?.serie && ligne.quantite !== undefined && { quantite: undefined, attendu: ligne.quantite }),
  };
}

export interface LigneRecue {
  article: Article;
  mouvement: LigneMouvement;
  /** What it cost, whole. */
  total: number;
}

/** Rounded to the hundredth, unless the goods would no longer come to their price. */
export function coutStocke(cout: number, quantite: number): number {
  const arrondi = Math.round(cout * 100) / 100;
  return Math.round(arrondi * quantite) === Math.round(cout * quantite) ? arrondi : cout;
}

/** What a line brings into the stock; nothing while its article or its quantity is missing. */
export function lireLigneReception(
  ligne: LigneReceptionSaisie,
  article: Article | undefined,
): LigneRecue | undefined {
  const { peremption, series } = ligne;
  const { quantite, cout, total } = chiffrerLigne(ligne, article, article?.serie ? series.length : undefined);
  if (!article || !(quantite > 0)) return;
  const lot = ligne.lot.trim();
  return {
    article,
    mouvement: {
      articleId: article._id,
      quantite,
      ...(cout > 0 && { cout: coutStocke(cout, quantite) }),
      ...(article.perissable && peremption && { peremption }),
      ...(article.perissable && lot && { lot }),
      ...(article.serie && { series: [...series] }),
    },
    total,
  };
}

/** Two lines of one article, and of one lot of a perishable one, are one line. */
export function aDesDoublons(
  lignes: readonly LigneReceptionSaisie[],
  articles: ReadonlyMap<string, Article>,
): boolean {
  const vues = new Set<string>();
  for (const { articleId, lot, peremption } of lignes) {
    if (!articleId) continue;
    const cle = articles.get(articleId)?.perissable
      ? JSON.stringify([articleId, cleLot(lot), peremption])
      : articleId;
    if (vues.has(cle)) return true;
    vues.add(cle);
  }
  return false;
}

/** Sorts out scanned numbers: those that may enter the stock, and why the others may not. */
export function lireNumerosRecus(
  texte: string,
  { serie }: Pick<Article, "serie">,
  registre: RegistreSeries,
  dejaSaisis: readonly string[],
): { acceptes: string[]; refus: string[] } {
  const acceptes: string[] = [];
  const refus: string[] = [];
  for (const numero of listeSeries(texte)) {
    const verdict = verifierSerieReception(numero, serie === "imei", registre, [...dejaSaisis, ...acceptes]);
    if (verdict === "ok") acceptes.push(numero);
    else if (verdict === "imei") refus.push(traduire("{numero} : IMEI invalide", { numero }));
    else if (verdict === "doublon") refus.push(traduire("{numero} : déjà saisi", { numero }));
    else if (verdict === "stock") refus.push(traduire("{numero} : déjà en stock", { numero }));
  }
  return { acceptes, refus };
}

/** What enters the stock: the goods, and the crates that they came in. */
export function lignesAvecEmballages(
  recues: readonly LigneRecue[],
  emballages: ReadonlyMap<string, EmballageRecu>,
): LigneMouvement[] {
  const lignes = recues.map(({ mouvement }) => mouvement);
  for (const [articleId, { entrent }] of emballages) {
    if (entrent <= TOLERANCE_QUANTITE) continue;
    const rang = lignes.findIndex((ligne) => ligne.articleId === articleId);
    const connue = lignes[rang];
    if (connue) lignes[rang] = { ...connue, quantite: arrondiQuantite(connue.quantite + entrent) };
    else lignes.push({ articleId, quantite: entrent });
  }
  return lignes;
}
