/*
 * Works out, from the sales, returns and losses already in a demonstration history, the counts and
 * deliveries that explain the stock left this morning. Dated outflows are gathered per article,
 * deliveries are laid over them, and the opening count is what balances the two. Both counts, the
 * receptions and the lots sold then go into the same chronique, so the outflows have to be read
 * before those writes. Instants are compared as strings and must keep a format that sorts by time.
 */
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { PartLot } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { Inventaire, LigneMouvement, Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Retour } from "@/core/data/documents/ventes";
import { grouper, sommeDe } from "@/core/data/listes";
import { decalerJour } from "@/core/settings/jours";
import { arrondiQuantite } from "@/core/settings/nombres";
import { ordreLots } from "@/domain/stock/lots";
import { entreEnStock } from "@/domain/stock/natures";
import { NOTE_STOCK_INITIAL } from "@/domain/stock/stockInitial";
import { prendreLots } from "@/domain/stock/suiviLots";
import { entreeInventaire } from "@/writers/stock/inventaires";
import {
  commanderFournisseur,
  JOURS_LIVRAISON,
  MINUTE_LIVRAISON,
  receptionner,
  rendreVides,
} from "./achatsDemo";
import type { StockDemo } from "./catalogueDemo";
import type { Chronique } from "./chronique";

/**
 * A return or an entry into stock is held as a negative quantity, so a plain sum gives the net
 * outflow.
 */
interface Sortie {
  le: string;
  quantite: number;
}

/**
 * An article with a conservation gets both peremption and lot; one with serial numbers gets a
 * series entry per piece.
 */
interface Livraison {
  le: string;
  quantite: number;
  peremption?: Jour;
  lot?: string;
  series?: string[];
}

interface LotLivre {
  le: string;
  lot: PartLot;
}

/** Day of the count that opens the books. */
const JOUR_INVENTAIRE = 15;
/**
 * Days of keeping from which opening goods can be dated 45 days back and still be in date today.
 */
const MARCHANDISES_DURABLES = 60;
/** A second count, of a few articles, found one missing here and there. */
const JOUR_RECOMPTAGE = 4;
/**
 * Pieces missing per recounted article, matched by index; the length also caps how many articles
 * are recounted.
 */
const MANQUANTS = [1, 0, 0, 1, 0, 0, 0, 0];

/**
 * Lets the stock follow the sales backwards: from what was left this morning and what went out, it finds the count that
 * opened the history and what each supplier delivered since, so that no shelf was ever short of what it sold.
 */
export function approvisionner(chronique: Chronique): void {
  const { stocks, fournisseurs } = chronique.catalogue;
  const sorties = sortiesParArticle(chronique);
  const recomptage = chronique.instant(JOUR_RECOMPTAGE, MINUTE_LIVRAISON);
  const recomptes = stocks
    .filter(({ article, reste }) => !article.consigne && !article.serie && reste > 8)
    .slice(0, MANQUANTS.length);
  // The missing pieces leave at the instant of the recount, so that deliveries and the opening
  // count cover them too. Without this, an article with one piece missing would end one below its
  // reste.
  for (const [i, { article }] of recomptes.entries())
    sorties.set(article._id, [
      ...(sorties.get(article._id) ?? []),
      { le: recomptage, quantite: MANQUANTS[i] ?? 0 },
    ]);
  const niveaux = new Map<string, number>();
  const livraisons = new Map<Fournisseur | undefined, Map<string, LigneMouvement[]>>();
  const depart: { article: Article; compte: number }[] = [];
  const lots: LotLivre[] = [];

  for (const stock of stocks) {
    const { article, reste } = stock;
    const rang = fournisseurs.findIndex(({ _id }) => _id === article.fournisseurId);
    const recues = livrer(chronique, stock, sorties.get(article._id) ?? [], rang);
    for (const { le, ...recue } of recues) {
      const { cout, _id: articleId } = article;
      // Goods dated before the opening day are filed under no supplier. The same happens when the
      // article's supplier isn't found, since rang is then -1.
      const fournisseur = le < chronique.instant(JOUR_INVENTAIRE, 0) ? undefined : fournisseurs[rang];
      const parJour = livraisons.get(fournisseur) ?? new Map<string, LigneMouvement[]>();
      livraisons.set(fournisseur, parJour);
      // Lines with the same supplier and instant share one list, which becomes a single reception
      // further down.
      parJour.set(le, [...(parJour.get(le) ?? []), { articleId, cout, ...recue }]);
      const { lot, peremption, quantite: qte } = recue;
      if (lot && peremption) lots.push({ le, lot: { articleId, lot, peremption, qte } });
    }
    const sorti = sommeDe(sorties.get(article._id) ?? [], ({ quantite }) => quantite);
    // Opening goods are dated at minute 480, before the count at minute 600, so they are left out
    // here: the count already includes them.
    const livre = sommeDe(
      recues.filter(({ le }) => le > chronique.instant(JOUR_INVENTAIRE, 600)),
      ({ quantite }) => quantite,
    );
    // With 10 left, 30 gone out and 24 delivered since, the opening count is 10 + 30 - 24 = 16.
    depart.push({ article, compte: arrondiQuantite(reste + sorti - livre) });
    // Strictly later, so the missing pieces, dated at the recount itself, are already gone from
    // the level found.
    const apres = (mouvement: { le: string }) => mouvement.le > recomptage;
    const sortiDepuis = sommeDe((sorties.get(article._id) ?? []).filter(apres), ({ quantite }) => quantite);
    const livreDepuis = sommeDe(recues.filter(apres), ({ quantite }) => quantite);
    niveaux.set(article._id, arrondiQuantite(reste + sortiDepuis - livreDepuis));
  }

  compter(chronique, depart);
  recompter(chronique, recomptage, recomptes, niveaux);
  for (const [fournisseur, parJour] of livraisons)
    for (const [le, lignes] of parJour) receptionner(chronique, le, lignes, fournisseur);
  nommerLots(chronique, lots);
  rendreVides(chronique, 8, "");
  rendreVides(chronique, 2, chronique.instant(8, MINUTE_LIVRAISON + 20));
  commanderFournisseur(chronique);
}

/** What left the shelves until this morning: sales that held, less what came back, and losses. */
function sortiesParArticle(chronique: Chronique): Map<string, readonly Sortie[]> {
  const sorties = new Map<string, readonly Sortie[]>();
  const noter = (le: string, lignes: readonly { articleId: string; quantite: number }[] = [], sens = 1) => {
    for (const { articleId, quantite } of lignes) {
      const connues = sorties.get(articleId) ?? [];
      sorties.set(articleId, [...connues, { le, quantite: quantite * sens }]);
    }
  };
  // Documents of today are ignored, because reste describes the stock before them.
  const ceMatin = chronique.instant(0, 0);
  const deType = <D>(type: string) =>
    chronique.documents.filter((document) => document.type === type && document.creeLe < ceMatin) as D[];
  // A cancelled line keeps its document in the history, so its consumption has to be skipped by
  // id.
  const annulees = new Set(deType<Annulation>("annulation").map(({ ligneId }) => ligneId));
  for (const { _id, creeLe, conso } of deType<Ligne>("ligne")) if (!annulees.has(_id)) noter(creeLe, conso);
  for (const { creeLe, conso } of deType<Retour>("retour")) noter(creeLe, conso, -1);
  for (const mouvement of deType<Mouvement>("mouvement"))
    noter(mouvement.creeLe, mouvement.lignes, entreEnStock(mouvement) ? -1 : 1);
  return sorties;
}

/** Each supplier comes twice: the goods brought are those sold until the next time, in whole packs. */
function livrer(
  chronique: Chronique,
  { article, reste, conservation }: StockDemo,
  sorties: readonly Sortie[],
  rang: number,
): Livraison[] {
  // Without a known supplier there are no deliveries, and the opening count carries the whole
  // outflow. Otherwise the rank moves the visit up to two days later: rank 4 comes one day and 28
  // minutes after rank 0.
  const jours = rang < 0 ? [] : JOURS_LIVRAISON.map((jour) => jour - (rang % 3));
  const dates = jours.map((jour) => chronique.instant(jour, MINUTE_LIVRAISON + 7 * rang));
  const paquet = article.conditionnement?.quantite ?? 1;
  const recues: Livraison[] = dates.flatMap((le, i) => {
    // Sorts after a timestamp of the present era, so the last delivery covers the sales up to this
    // morning.
    const suivante = dates[i + 1] ?? "9999";
    const vendue = sommeDe(
      sorties.filter((sortie) => sortie.le >= le && sortie.le < suivante),
      ({ quantite }) => quantite,
    );
    // With packs of 6 and 20 sold, 18 are delivered and the other 2 fall to the opening count. The
    // small addition keeps a quotient such as 2.9999999999 from losing a whole pack.
    const quantite = Math.floor(vendue / paquet + 1e-6) * paquet;
    return quantite > 0 ? [{ le, quantite }] : [];
  });
  const total = sommeDe(sorties, ({ quantite }) => quantite);
  const present = reste + total - sommeDe(recues, ({ quantite }) => quantite);
  // The count names no lot and no serial number: what it finds had been received before it.
  if ((conservation || article.serie) && present > 0) {
    // Goods keeping 30 days would be out of date at the count if received 45 days back, so they
    // arrive that same morning.
    const jour = conservation && conservation < MARCHANDISES_DURABLES ? JOUR_INVENTAIRE : 45;
    // Put first to keep receptions in order of date, which also gives the earliest serial numbers
    // sold to the oldest goods.
    recues.unshift({ le: chronique.instant(jour, 480), quantite: arrondiQuantite(present) });
  }
  const vendues = article.serie ? seriesVendues(chronique, article) : [];
  // The receptions draw from the one vendues list, and new numbers are made once it is empty. For
  // a lot received in May 2024, an id of 20 characters and i = 1 give 1000 + 740 + 211, hence
  // L2405-1951.
  return recues.map((recue, i) => ({
    ...recue,
    ...(conservation && {
      peremption: decalerJour(chronique.jourDe(recue.le), conservation),
      lot: `L${recue.le.slice(2, 4)}${recue.le.slice(5, 7)}-${1000 + ((article._id.length * 37 + i * 211) % 9000)}`,
    }),
    ...(article.serie && {
      series: Array.from({ length: recue.quantite }, () => vendues.shift() ?? chronique.numeroSerie(article)),
    }),
  }));
}

/** Serial numbers that sales have named, in their order. */
const seriesVendues = ({ documents }: Chronique, article: Article): string[] =>
  documents
    .filter((document): document is Ligne => document.type === "ligne")
    .sort(parCreation)
    .flatMap(({ series = [] }) => series)
    .flatMap(({ articleId, numero }) => (articleId === article._id ? numero : []));

/**
 * Theoretical and counted quantities are equal, so the opening shows no gap. Its minute must stay
 * the one used to filter deliveries in approvisionner.
 */
function compter(chronique: Chronique, depart: readonly { article: Article; compte: number }[]) {
  const le = chronique.instant(JOUR_INVENTAIRE, 600);
  chronique.noter<Inventaire>("inventaire", "demo-depart", le, {
    lignes: depart.map(({ article: { _id: articleId, cout }, compte }) => ({
      articleId,
      compte,
      theorique: compte,
      cout,
      coutMoyen: cout,
    })),
    note: NOTE_STOCK_INITIAL,
    parId: chronique.gerant,
  });
}

function recompter(
  chronique: Chronique,
  le: string,
  stocks: readonly StockDemo[],
  niveaux: ReadonlyMap<string, number>,
) {
  const parId = chronique.gerant;
  // The level passed in is what was found, so the expected one adds the missing pieces back: 12
  // found with 1 missing gives 13 expected. The stocks must keep the order in which MANQUANTS was
  // first applied.
  const lignes = stocks.map(({ article: { _id: articleId, cout } }, i) => {
    const compte = niveaux.get(articleId) ?? 0;
    return { articleId, compte, theorique: compte + (MANQUANTS[i] ?? 0), cout, coutMoyen: cout };
  });
  if (!lignes.length) return;
  chronique.noter<Inventaire>("inventaire", chronique.cle(), le, { lignes, parId });
  chronique.journal(le, entreeInventaire({ lignes }, parId));
}

/** Each sale takes the lot that expires first. */
function nommerLots(chronique: Chronique, lots: readonly LotLivre[]) {
  const parArticle = grouper(lots, ({ lot }) => lot.articleId);
  const vendues = chronique.documents.filter((document): document is Ligne => document.type === "ligne");
  for (const ligne of vendues.sort(parCreation)) {
    const jour = chronique.jourDe(ligne.creeLe);
    const pris = (ligne.conso ?? []).flatMap(({ articleId, quantite }) => {
      // A lot qualifies if it was received by the time of the sale and hadn't expired on that day;
      // the expiry day itself still counts.
      const presents = (parArticle.get(articleId) ?? [])
        .filter(({ le, lot: { peremption = "" } }) => le <= ligne.creeLe && peremption >= jour)
        .map(({ lot }) => lot);
      return presents.length ? prendreLots(articleId, quantite, presents.sort(ordreLots)) : [];
    });
    // The line is changed in place, as it already sits in the documents; with no suitable lot it
    // is left without any.
    if (pris.length) ligne.lots = pris;
  }
}
