import type { Article, Produit } from "@/core/data/documents/catalogue";
import { memoriser, sommeDe } from "@/core/data/listes";
import { estConsigne } from "./emballages";
import { calculerMarge, type Marge, prixHorsTaxe, produitUnitaireDeArticle } from "./marges";
import { coutUnitaire, type EtatStockArticle, type EtatsStock } from "./niveaux";
import { debutVentesGardees, niveauConnu } from "./ventesGardees";

/** What a stock article costs, sells for and earns. */
export interface LigneValeur {
  etat: EtatStockArticle;
  article: Article;
  /** The product sold as one unit of the article. */
  produit?: Produit;
  /** Of a unit; it may carry decimals, like the price without VAT. */
  cout: number;
  prixHT?: number;
  /** Products whose recipe holds the article. */
  utilisations: readonly Produit[];
  marge: Marge | null;
  /** The stock at the sale price, VAT included. */
  valeurVente: number;
}

const AUCUN: readonly never[] = [];

const utilisationsArticles = memoriser(
  (produits: readonly Produit[]): ReadonlyMap<string, readonly Produit[]> => {
    const parArticle = new Map<string, Produit[]>();
    for (const produit of produits)
      for (const { articleId } of produit.composition ?? AUCUN) {
        const connus = parArticle.get(articleId);
        if (!connus) parArticle.set(articleId, [produit]);
        else if (connus.at(-1) !== produit) connus.push(produit);
      }
    return parArticle;
  },
);

/** The VAT rate is in percent, 0 without VAT. */
export function valoriserArticle(
  etat: EtatStockArticle,
  produits: readonly Produit[],
  taux: number,
): LigneValeur {
  const { article, quantite } = etat;
  const produit = produitUnitaireDeArticle(article._id, produits);
  const cout = coutUnitaire(etat);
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

interface Valorisation {
  produits: readonly Produit[];
  taux: number;
  lignes: readonly LigneValeur[];
}
let derniere: Valorisation | undefined;

/** One line for each state, in their order. A sale changes a few of them: the others keep their line. */
export function valoriserStock(
  etats: Iterable<EtatStockArticle>,
  produits: readonly Produit[],
  taux: number,
): readonly LigneValeur[] {
  const connues = derniere?.produits === produits && derniere.taux === taux ? derniere.lignes : AUCUN;
  const lignes = Array.from(etats, (etat, rang) => {
    const connue = connues[rang];
    return connue?.etat === etat ? connue : valoriserArticle(etat, produits, taux);
  });
  derniere = { produits, taux, lignes };
  return lignes;
}

/**
 * What the shelves hold at cost, also of articles no longer sold; returnable packaging is its supplier's. This device has all
 * the sales since `gardeDepuis`.
 */
export const valeurStock = memoriser((etats: EtatsStock, gardeDepuis?: string): number => {
  const debut = debutVentesGardees(etats, gardeDepuis);
  return sommeDe([...etats.values()], (etat) =>
    estConsigne(etat.article) || !niveauConnu(etat, debut) ? 0 : etat.valeur,
  );
});

export interface TotauxStock {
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
  const totaux = { valeurVente: 0, bas: 0, epuises: 0, sansCout: 0 };
  let coutVendu = 0;
  for (const { etat, prixHT, cout, valeurVente } of lignes) {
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
