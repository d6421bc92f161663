import { ajoutsDepuis } from "@/core/data/ajouts";
import { morceaux } from "@/core/data/cadence";
import { CarteFixe } from "@/core/data/carteFixe";
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import { sommeDe } from "@/core/data/listes";
import { TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { histoireArticles } from "./histoireArticles";
import { quantitesDoublees } from "./retoursStock";
import { type EtatStockArticle, etatArticle, type Fait, ordreFaits, vaManquer } from "./suiviArticle";

export { type EtatStockArticle, type StatutStock, vaManquer } from "./suiviArticle";

export type EtatsStock = ReadonlyMap<string, EtatStockArticle>;

const SUIVIES = [
  "inventaires",
  "mouvements",
  "lignes",
  "annulations",
  "retours",
  "coutsArticles",
  "rappelsLots",
] as const;
type Sources = Pick<Collections, (typeof SUIVIES)[number] | "articles">;
const AUCUN: readonly never[] = [];

/** Without the other lists, which would stay in memory as long as these. */
const sources = (donnees: Collections): Sources =>
  Object.fromEntries(
    (["articles", ...SUIVIES] as const).map((nom) => [nom, donnees[nom]]),
  ) as unknown as Sources;

/** The documents that came on top of the lists seen last; nothing when some were changed or removed. */
function nouveautes(avant: Sources, apres: Sources): Sources | undefined {
  if (avant.articles !== apres.articles) return;
  const nouveaux: Partial<Record<(typeof SUIVIES)[number], readonly unknown[]>> = {};
  for (const nom of SUIVIES) {
    const ajouts = ajoutsDepuis<unknown>(avant[nom], apres[nom]);
    if (!ajouts) return;
    nouveaux[nom] = ajouts;
  }
  return { articles: apres.articles, ...nouveaux } as Sources;
}

/**
 * Whether lines that came back before are known only now as cancelled, or as brought back twice: what their return counted
 * for changes.
 */
function rendusAvant({ retours }: Sources, ajouts: Sources, listes: Sources): boolean {
  const doublees = ajouts.retours.length ? [...quantitesDoublees(listes).values()] : AUCUN;
  const rendues = new Set(ajouts.retours.flatMap((retour) => retour.lignes.map(({ ligneId }) => ligneId)));
  const touchees = new Set([
    ...ajouts.annulations.map(({ ligneId }) => ligneId),
    ...ajouts.lignes.map(({ _id }) => _id),
    ...doublees.flatMap((siennes) => [...siennes.keys()].filter((id) => rendues.has(id))),
  ]);
  if (!touchees.size) return false;
  return retours.some((retour) => retour.lignes.some(({ ligneId }) => touchees.has(ligneId)));
}

/**
 * Works out the level, average cost and value of every stock article, in the order of `articles`, and remembers: when the
 * lists only grew, it goes through the new documents alone.
 */
export function stockSuivi() {
  let vues: Sources | undefined;
  let histoire = histoireArticles([]);
  let rangs = new Map<string, number>();
  let etats: EtatsStock = new Map();
  let passe = 0;

  const suit = (donnees: Sources): boolean =>
    vues?.articles === donnees.articles && SUIVIES.every((nom) => vues?.[nom] === donnees[nom]);

  /**
   * Goes through the documents in pieces, after which others may have their turn. Whoever asks for the levels meanwhile
   * has them worked out at once, and what is left here is given up.
   */
  function* parcourir(listes: Sources): Generator<void> {
    const suite = vues && nouveautes(vues, listes);
    const ajouts = vues && suite && !rendusAvant(vues, suite, listes) ? suite : undefined;
    const anciennes = ajouts ? vues!.lignes : AUCUN;
    // Should a malformed document stop the pass, the next one starts over.
    vues = undefined;
    const mienne = ++passe;
    const nouveaux = ajouts ?? listes;
    if (!ajouts) {
      histoire = histoireArticles(listes.articles);
      rangs = new Map(Array.from(histoire.articles.keys(), (id, rang) => [id, rang]));
    }

    for (const annulation of nouveaux.annulations) histoire.annuler(annulation, anciennes);
    const { inventaires, mouvements, lignes } = nouveaux;
    const etapes = [
      // One of them may count all articles.
      ...inventaires.map((inventaire) => () => histoire.noterInventaire(inventaire)),
      ...Array.from(morceaux(mouvements), (siens) => () => siens.forEach(histoire.noterMouvement)),
      ...Array.from(morceaux(lignes), (siennes) => () => siennes.forEach(histoire.noterVente)),
    ];
    for (const noterEtape of etapes) {
      noterEtape();
      yield;
      if (passe !== mienne) return;
    }
    for (const retour of nouveaux.retours) histoire.noterRetour(retour, listes);
    nouveaux.coutsArticles.forEach(histoire.noterCout);
    nouveaux.rappelsLots.forEach(histoire.noterRappel);

    const { articles, faits, touches } = histoire;
    if (!ajouts || touches.size) {
      const suivants = ajouts ? [...etats.values()] : [];
      for (const ids of morceaux([...touches])) {
        for (const id of ids)
          suivants[rangs.get(id)!] = etatArticle(articles.get(id)!, faits.get(id)?.sort(ordreFaits) ?? AUCUN);
        yield;
        if (passe !== mienne) return;
      }
      etats = new CarteFixe(rangs, suivants);
    }
    touches.clear();
    vues = listes;
  }

  const preparer = (donnees: Collections): Iterable<void> =>
    suit(donnees) ? AUCUN : parcourir(sources(donnees));

  const lire = (donnees: Collections): EtatsStock => {
    for (const _ of preparer(donnees));
    return etats;
  };

  return {
    preparer,
    lire,
    /** A copy: what happens next joins the lists that it keeps. */
    faits: (): ReadonlyMap<string, readonly Fait[]> =>
      new Map(Array.from(histoire.faits, ([id, siens]) => [id, [...siens]])),
    suit,
  };
}

const suiviCourant = stockSuivi();

/** Every stock article as it stands, as a selector of the store. One result serves every screen. */
export const stockCourant = (donnees: Collections): EtatsStock => suiviCourant.lire(donnees);

/** The same work ahead of time, in pieces. */
export const preparerStock = (donnees: Collections): Iterable<void> => suiviCourant.preparer(donnees);

/** The same, and what happened to each article, in its order. */
export function histoireStock(donnees: Collections) {
  const suivi = suiviCourant.suit(donnees) ? suiviCourant : stockSuivi();
  return { etats: suivi.lire(donnees), faits: suivi.faits() };
}

/** What of a product's recipe the stock can tell. */
export const ingredientsActifs = (
  produit: Pick<Produit, "composition">,
  stock: EtatsStock,
): ConsommationArticle[] =>
  (produit.composition ?? []).filter(({ articleId, quantite }) => {
    const etat = stock.get(articleId);
    return quantite > 0 && etat?.article.actif && etat.statut !== "aCompter";
  });

export interface PortionsDisponibles {
  portions: number;
  /** Some ingredient stops the sale when it is short. */
  bloquant: boolean;
  /** The product may not be sold now. */
  bloque: boolean;
  bas: boolean;
}

/** What the stock still allows of a product; null when nobody knows how much there is of any ingredient. */
export function portionsDisponibles(
  produit: Pick<Produit, "composition">,
  stock: EtatsStock,
): PortionsDisponibles | null {
  const ingredients = ingredientsActifs(produit, stock);
  if (!ingredients.length) return null;
  const bilan = { portions: Number.POSITIVE_INFINITY, bloquant: false, bloque: false, bas: false };
  for (const { articleId, quantite } of ingredients) {
    const etat = stock.get(articleId)!;
    const possibles = Math.floor((Math.max(0, etat.quantite) + TOLERANCE_QUANTITE) / quantite);
    bilan.portions = Math.min(bilan.portions, possibles);
    bilan.bloquant ||= etat.article.bloquer;
    bilan.bloque ||= etat.article.bloquer && etat.quantite + TOLERANCE_QUANTITE < quantite;
    bilan.bas ||= vaManquer(etat);
  }
  return bilan;
}

/** What a unit costs: the average of the purchases, else the last of them; 0 when nothing tells. */
export const coutUnitaire = (etat: Pick<EtatStockArticle, "coutMoyen" | "cout"> | undefined): number =>
  etat?.coutMoyen || etat?.cout || 0;

/**
 * What a unit cost at an instant: deliveries that came later don't change it, unless none before had told a price. This
 * is what sales and losses cost, in the books and on every screen.
 */
export function coutLe(etat: Pick<EtatStockArticle, "couts" | "cout"> | undefined, instant: string): number {
  if (!etat) return 0;
  const { couts } = etat;
  const rang = couts.findLastIndex(({ depuis }) => depuis <= instant);
  return couts[rang]?.cout || couts.slice(rang + 1).find(({ cout }) => cout > 0)?.cout || etat.cout || 0;
}

/** Each time that some of an article left the shelf, and all of it together. */
export interface Sorties {
  quantite: number;
  premiere: string;
  derniere: string;
  fois: { creeLe: string; quantite: number }[];
}

/** What it cost each time; mostly no delivery came between them. */
export function coutSorties(
  etat: Pick<EtatStockArticle, "couts" | "cout"> | undefined,
  { quantite, premiere, derniere, fois }: Sorties,
): number {
  if (!etat?.couts.some(({ depuis }) => depuis > premiere && depuis <= derniere))
    return quantite * coutLe(etat, premiere);
  return sommeDe(fois, (une) => une.quantite * coutLe(etat, une.creeLe));
}

/** Cost of a recipe. */
export const coutComposition = (
  composition: readonly ConsommationArticle[] | undefined,
  stock: EtatsStock,
): number =>
  Math.round(
    sommeDe(composition ?? [], ({ articleId, quantite }) => quantite * coutUnitaire(stock.get(articleId))),
  );
