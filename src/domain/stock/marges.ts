import type { Article, Produit } from "@/core/data/documents/catalogue";
import { grouper, indexerParId, memoriser, memoriserListes } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type GroupeCategorie, regroupementCategorie } from "@/domain/catalogue/categories";
import { articleDuProduit } from "@/domain/catalogue/codesBarres";
import type { StatutStock } from "./niveaux";

export const ETATS_STOCK = {
  ok: { libelle: traduire("En stock"), ton: "succes" },
  bas: { libelle: traduire("Stock bas"), ton: "alerte" },
  epuise: { libelle: traduire("Épuisé"), ton: "danger" },
  aCompter: { libelle: traduire("À compter"), ton: "info" },
} as const satisfies Record<StatutStock, { libelle: string; ton: string }>;

/** Price without VAT, not rounded; the rate is in percent. */
export const prixHorsTaxe = (prix: number, taux: number): number =>
  taux > 0 ? prix / (1 + taux / 100) : prix;

export interface Marge {
  montant: number;
  taux: number;
}

/** Both without VAT; null unless both are known. */
export function calculerMarge(prix: number, cout: number): Marge | null {
  if (!(prix > 0 && cout > 0)) return null;
  return { montant: prix - cout, taux: (prix - cout) / prix };
}

/** Up to the next price that people pay without looking for change. */
export function arrondirPrixVente(prix: number): number {
  const pas = prix < 1_000 ? 25 : prix < 10_000 ? 50 : 100;
  return Math.ceil(Math.round(prix * 100) / 100 / pas) * pas;
}

export function prixVenteConseille(cout: number, tauxMarge: number, tauxTva = 0): number {
  if (!(cout > 0 && tauxMarge >= 0 && tauxMarge < 1)) return 0;
  return arrondirPrixVente((cout / (1 - tauxMarge)) * (1 + tauxTva / 100));
}

export type QualiteMarge = "faible" | "correcte" | "bonne";

export const qualiteMarge = (taux: number): QualiteMarge =>
  taux < 0.15 ? "faible" : taux < 0.3 ? "correcte" : "bonne";

/** The product sold as one unit of each article: the first active one, else the first. */
const produitsUnitaires = memoriser((produits: readonly Produit[]): ReadonlyMap<string, Produit> => {
  const parArticle = new Map<string, Produit>();
  for (const produit of produits) {
    const articleId = articleDuProduit(produit);
    if (!articleId) continue;
    const connu = parArticle.get(articleId);
    if (!connu || (produit.actif && !connu.actif)) parArticle.set(articleId, produit);
  }
  return parArticle;
});

export const produitUnitaireDeArticle = (
  articleId: string,
  produits: readonly Produit[],
): Produit | undefined => produitsUnitaires(produits).get(articleId);

/**
 * Ranks of the articles as lists show them: by name, the variants of a model together, from its first size to its last.
 * A selector of the store.
 */
export const ordreArticles = memoriserListes(({ articles, produits, modeles }): readonly number[] => {
  const rangs = [...articles.keys()];
  if (!modeles.length) return rangs;
  const varianteDe = (rang: number) =>
    produitUnitaireDeArticle(articles[rang]?._id ?? "", produits)?.variante;
  const ensembles = grouper(rangs, (rang) => varianteDe(rang)?.modeleId ?? String(rang));
  return [...ensembles].flatMap(([modeleId, siens]) => {
    const modele = indexerParId(modeles).get(modeleId);
    if (!modele) return siens;
    const place = (rang: number) => {
      const { taille = "", couleur = "" } = varianteDe(rang) ?? {};
      return modele.tailles.indexOf(taille) * modele.couleurs.length + modele.couleurs.indexOf(couleur);
    };
    return siens.sort((a, b) => place(a) - place(b));
  });
});

/** Group of each article: the category of its unit product, else its family. A selector of the store. */
export const classementArticleStock = memoriserListes(({ categories, produits }) => {
  const regrouper = regroupementCategorie(categories);
  const groupes = new WeakMap<object, GroupeCategorie>();
  return (article: Pick<Article, "_id" | "famille">): GroupeCategorie => {
    const groupe =
      groupes.get(article) ?? regrouper(produitUnitaireDeArticle(article._id, produits), article.famille);
    groupes.set(article, groupe);
    return groupe;
  };
});
