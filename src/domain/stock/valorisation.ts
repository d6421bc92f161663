import type { Article, Produit } from "@/core/data/documents/catalogue";
import { memoriser } from "@/core/data/listes";
import { calculerMarge, type Marge, prixHorsTaxe, produitUnitaireDeArticle } from "./marges";
import type { EtatStockArticle } from "./niveaux";

/** What a stock article costs, sells for and earns. */
export interface LigneValeur {
  etat: EtatStockArticle;
  article: Article;
  /** The product sold as one unit of the article. */
  produit?: Produit;
  /** Average cost, else the last one; it may carry decimals, like the price without VAT. */
  cout: number;
  prixHT?: number;
  /** Products whose recipe holds the article. */
  utilisations: readonly Produit[];
  marge: Marge | null;
  /** The stock at the sale price, VAT included. */
  valeurVente: number;
}

const AUCUN: readonly never[] = [];

export const utilisationsArticles = memoriser(
  (produits: readonly Produit[]): ReadonlyMap<string, readonly Produit[]> => {
    const parArticle = new Map<string, Produit[]>();
    for (const produit of produits)
      for (const articleId of new Set(produit.composition?.map((ingredient) => ingredient.articleId))) {
        const connus = parArticle.get(articleId);
        if (connus) connus.push(produit);
        else parArticle.set(articleId, [produit]);
      }
    return parArticle;
  },
);

function valoriser(etat: EtatStockArticle, produits: readonly Produit[], taux: number): LigneValeur {
  const { article, quantite } = etat;
  const produit = produitUnitaireDeArticle(article._id, produits);
  const cout = etat.coutMoyen || etat.cout;
  const prix = produit && !produit.prixLibre && produit.prix > 0 ? produit.prix : undefined;
  const prixHT = prix && prixHorsTaxe(prix, taux);
  return {
    etat,
    article,
    produit,
    cout,
    prixHT,
    utilisations: utilisationsArticles(produits).get(article._id) ?? AUCUN,
    marge: prixHT ? calculerMarge(prixHT, cout) : null,
    valeurVente: prix && quantite > 0 ? Math.round(quantite * prix) : 0,
  };
}

/** A sale changes the state of a few articles: the others keep their line. */
const lignesConnues = memoriser(
  (_produits: readonly Produit[], _taux: number) => new WeakMap<EtatStockArticle, LigneValeur>(),
);

/** One line for each state, in their order. The VAT rate is in percent, 0 without VAT. */
export function valoriserStock(
  etats: Iterable<EtatStockArticle>,
  produits: readonly Produit[],
  taux: number,
): LigneValeur[] {
  const connues = lignesConnues(produits, taux);
  return Array.from(etats, (etat) => {
    const ligne = connues.get(etat) ?? valoriser(etat, produits, taux);
    connues.set(etat, ligne);
    return ligne;
  });
}

export interface TotauxStock {
  valeurCout: number;
  /** Of the articles whose cost is known, like the profit. */
  valeurVente: number;
  benefice: number;
  /** Profit on the value without VAT. */
  taux: number | null;
  bas: number;
  epuises: number;
  sansCout: number;
}

export function totauxValeurStock(lignes: readonly LigneValeur[], taux: number): TotauxStock {
  const totaux = { valeurCout: 0, valeurVente: 0, bas: 0, epuises: 0, sansCout: 0 };
  let coutVendu = 0;
  for (const { etat, prixHT, cout, valeurVente } of lignes) {
    totaux.valeurCout += etat.valeur;
    if (etat.statut === "bas") totaux.bas++;
    if (etat.statut === "epuise") totaux.epuises++;
    if (prixHT && !(cout > 0)) totaux.sansCout++;
    if (valeurVente > 0 && cout > 0) {
      totaux.valeurVente += valeurVente;
      coutVendu += etat.quantite * cout;
    }
  }
  const horsTaxe = prixHorsTaxe(totaux.valeurVente, taux);
  const benefice = Math.round(horsTaxe - coutVendu);
  return { ...totaux, benefice, taux: horsTaxe > 0 ? benefice / horsTaxe : null };
}
