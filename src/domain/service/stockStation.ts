/*
 * Tells what is left of each active product of a station, or of the whole menu, and counts what
 * runs low. Products are laid out by category, then given a level from the stock; that level is
 * hidden if sales are incomplete, and a declared shortage replaces it last. Ingredients and
 * counters are drawn from the finished rows. A product that is one stock article takes that
 * article's level, while any other is measured in portions of its recipe. Results are memoised, so
 * lists that are handed out are typed read-only and sorting is done on fresh arrays.
 */
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { indexer, memoriser, memoriserListes } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { sansAccents } from "@/core/settings/textes";
import { categoriePrincipale, cheminCategorie } from "@/domain/catalogue/categories";
import { articleDuProduit } from "@/domain/catalogue/codesBarres";
import {
  type EtatStockArticle,
  type EtatsStock,
  portionsDisponibles,
  type StatutStock,
  stockCourant,
} from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";

/**
 * Adds to the stock's own statuses a shortage declared by hand, a product that no stock can
 * measure, and a level that can't be told yet.
 */
export type NiveauStock = StatutStock | "rupture" | "nonSuivi" | "attendu";

/**
 * `satisfies` makes the compiler ask for an entry here whenever a level is added, while `as const`
 * keeps the exact values.
 */
export const niveauxStock = {
  epuise: { libelle: traduire("Épuisé"), ton: "danger", barre: "bg-danger" },
  rupture: { libelle: traduire("En rupture"), ton: "danger", barre: "bg-danger" },
  bas: { libelle: traduire("Stock bas"), ton: "alerte", barre: "bg-alerte" },
  ok: { libelle: traduire("En stock"), ton: "succes", barre: "bg-succes" },
  aCompter: { libelle: traduire("À compter"), ton: "info", barre: "bg-info" },
  nonSuivi: { libelle: traduire("Stock non suivi"), ton: "neutre", barre: "bg-encre-3" },
  attendu: { libelle: traduire("Niveau à venir"), ton: "neutre", barre: "bg-encre-3" },
} as const satisfies Record<NiveauStock, object>;

/**
 * Levels of equal rank stay in category order, because the sort is stable. A level still to come
 * ranks with what is in stock, so it raises no alarm.
 */
const ORDRE_URGENCE_STOCK: Readonly<Record<NiveauStock, number>> = {
  epuise: 0,
  rupture: 0,
  bas: 1,
  ok: 2,
  attendu: 2,
  aCompter: 3,
  nonSuivi: 3,
};

export type TriStock = "categorie" | "urgence";

interface ProduitStation {
  produit: Produit;
  /** With its parent's name before it. */
  categorie: string;
  principaleId: string;
}

export interface LigneStockStation extends ProduitStation {
  /** What is left, in words. */
  reste?: string;
  niveau: NiveauStock;
  /** From 0 to 1. */
  jauge?: number;
}

export interface StockDeStation {
  lignes: readonly LigneStockStation[];
  /**
   * Empty when they weren't asked for or when sales are incomplete.
   */
  ingredients: readonly EtatStockArticle[];
  /** Rows that are low or exhausted. */
  alertes: number;
  /**
   * Rows declared out. They aren't among `alertes`, since the shortage takes the place of their
   * level.
   */
  ruptures: number;
}

const produitsStation = memoriser(
  (produits: readonly Produit[], categories: readonly Categorie[], station?: string): ProduitStation[] => {
    // Products are reached through the categories, so one whose category isn't listed doesn't
    // appear.
    const parCategorie = indexer(produits, "categorieId");
    return categories
      .filter((categorie) => station === undefined || categorie.station === station)
      .map(({ _id }) => ({ _id, chemin: cheminCategorie(categories, _id) }))
      .sort((a, b) => comparerFrancais(a.chemin, b.chemin))
      .flatMap(({ _id, chemin: categorie }) => {
        const principaleId = categoriePrincipale(categories, _id);
        // The store lists them by name.
        return (parCategorie.get(_id) ?? [])
          .filter(({ actif, formule }) => actif && !formule)
          .map((produit) => ({ produit, categorie, principaleId }));
      });
  },
);

/** The stock articles that go into what a station prepares. */
export const articlesDeStation = memoriserListes(
  ({ produits, categories }, station: string): ReadonlySet<string> =>
    new Set(
      produitsStation(produits, categories, station).flatMap(({ produit }) =>
        (produit.composition ?? []).map(({ articleId }) => articleId),
      ),
    ),
);

const present = (stock: EtatsStock, articleId: string): EtatStockArticle | undefined => {
  // A withdrawn article counts as absent: a product that depends on it ends up as not followed
  // instead of showing an old quantity.
  const etat = stock.get(articleId);
  return etat?.article.actif ? etat : undefined;
};

/** The article that a product is: a bottle sold as it is. */
const articleSeul = (produit: Produit, stock: EtatsStock): EtatStockArticle | undefined =>
  present(stock, articleDuProduit(produit) ?? "");

function etatProduit(
  produit: Produit,
  stock: EtatsStock,
): Pick<LigneStockStation, "niveau" | "reste" | "jauge"> {
  // The single article is tried first, and the recipe serves for what is left.
  const seul = articleSeul(produit, stock);
  // An article that is still to be counted has no quantity worth showing, so the row carries a
  // level alone.
  if (seul?.statut === "aCompter") return { niveau: seul.statut };
  if (seul) {
    // The gauge is full at twice the threshold: with a threshold of 6, 3 left gives 0.25, and 12
    // or more gives 1. Without a threshold there is no gauge.
    const { seuil, unite } = seul.article;
    // Sales may exceed what was counted; the row then shows 0 and not a negative quantity.
    const quantite = Math.max(0, seul.quantite);
    return {
      niveau: seul.statut,
      reste: quantiteAvecUnite(quantite, unite),
      ...(seuil > 0 && { jauge: Math.min(1, quantite / (2 * seuil)) }),
    };
  }
  const recette = portionsDisponibles(produit, stock);
  if (!recette) return { niveau: "nonSuivi" };
  const { portions, bas } = recette;
  return {
    niveau: portions <= 0 ? "epuise" : bas ? "bas" : "ok",
    reste: traduirePluriel(portions, "{n} portion possible", "{n} portions possibles"),
  };
}

/** What products that are made of several things, or of a part of one, consume: each article once, by name. */
export function ingredientsDe(
  lignes: readonly LigneStockStation[],
  stock: EtatsStock,
): readonly EtatStockArticle[] {
  // Two recipes that use the same article get the same object from `stock`, so the set holds it
  // once.
  const trouves = new Set<EtatStockArticle>();
  for (const { produit } of lignes) {
    // A product sold as it is already has a row with its own quantity.
    if (articleSeul(produit, stock)) continue;
    for (const { articleId } of produit.composition ?? []) {
      const etat = present(stock, articleId);
      // Returnable packaging isn't an ingredient.
      if (etat && !etat.article.consigne) trouves.add(etat);
    }
  }
  return [...trouves].sort((a, b) => comparerFrancais(a.article.nom, b.article.nom));
}

interface Carte {
  produits: readonly Produit[];
  categories: readonly Categorie[];
  ruptures: Collections["ruptures"];
  stock: EtatsStock;
}

interface Vue {
  /** The whole menu without one. */
  station?: string | undefined;
  tri?: TriStock;
  ingredients?: boolean;
  /** All sales are known: without some of them, only what has run out is sure. */
  complet: boolean;
}

/**
 * Levels that missing sales can't change: further sales would not refill what is exhausted, and
 * the two others rest on no quantity.
 */
const SURS: ReadonlySet<NiveauStock> = new Set<NiveauStock>(["epuise", "aCompter", "nonSuivi"]);

const calculer = memoriser(
  (
    { produits, categories, ruptures, stock }: Carte,
    { station, tri = "categorie", ingredients = true, complet }: Vue,
  ): StockDeStation => {
    const enRupture = indexer(ruptures, "produitId");
    const lignes = produitsStation(produits, categories, station).map((ligne): LigneStockStation => {
      // The order matters. An uncertain level is replaced as a whole, which drops its remainder
      // and gauge. The declared shortage then changes `niveau` alone, so a known remainder stays
      // visible beside it.
      const connu = etatProduit(ligne.produit, stock);
      const etat = complet || SURS.has(connu.niveau) ? connu : { niveau: "attendu" as const };
      return { ...ligne, ...etat, ...(enRupture.has(ligne.produit._id) && { niveau: "rupture" }) };
    });
    // Sorts in place, on the array that `map` has just made; the memoised list of products keeps
    // its order.
    if (tri === "urgence")
      lignes.sort((a, b) => ORDRE_URGENCE_STOCK[a.niveau] - ORDRE_URGENCE_STOCK[b.niveau]);
    const compter = (...niveaux: NiveauStock[]) =>
      lignes.filter(({ niveau }) => niveaux.includes(niveau)).length;
    return {
      lignes,
      ingredients: ingredients && complet ? ingredientsDe(lignes, stock) : [],
      alertes: compter("bas", "epuise"),
      ruptures: compter("rupture"),
    };
  },
);

/** What is left to sell of what a station prepares. */
export const stockStation = (donnees: Collections, vue: Vue): StockDeStation =>
  calculer(
    {
      produits: donnees.produits,
      categories: donnees.categories,
      ruptures: donnees.ruptures,
      stock: stockCourant(donnees),
    },
    vue,
  );

/** The same product under another name of its category is found too. */
export const correspondStock = ({ produit, categorie }: LigneStockStation, recherche: string): boolean =>
  sansAccents(`${produit.nom} ${categorie}`).includes(sansAccents(recherche));
