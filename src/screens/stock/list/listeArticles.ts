import type { Article, Produit } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { grouper, memoriser } from "@/core/data/listes";
import { sansAccents } from "@/core/settings/textes";
import { filtreCategorie, type GroupeCategorie } from "@/domain/catalogue/categories";
import { rechercheMedicament } from "@/domain/catalogue/medicaments";
import { estConsigne } from "@/domain/stock/emballages";
import type { EtatStockArticle, EtatsStock } from "@/domain/stock/niveaux";
import type { LigneValeur } from "@/domain/stock/valorisation";

export type Classement = (article: Pick<Article, "_id" | "famille">) => GroupeCategorie;

/** The groups in the order of the menu, families after it; the articles of each keep the order in which they come. */
export function ranger(lignes: readonly LigneValeur[], classer: Classement): LigneValeur[] {
  const groupes = [...grouper(lignes, ({ article }) => classer(article).cle).values()].map((membres) => ({
    membres,
    groupe: classer(membres[0]!.article),
  }));
  return groupes
    .sort((a, b) => a.groupe.rang - b.groupe.rang || comparerFrancais(a.groupe.libelle, b.groupe.libelle))
    .flatMap(({ membres }) => membres);
}

const nomsCherches = new WeakMap<Article, string>();

function nomCherche(article: Article): string {
  const connu = nomsCherches.get(article);
  if (connu !== undefined) return connu;
  const nom = sansAccents(article.nom);
  nomsCherches.set(article, nom);
  return nom;
}

/** By the name of the article, or by the name, brand or barcode of the product that sells it. */
export function chercherArticles(
  lignes: readonly LigneValeur[],
  recherche: string,
  categorie: string,
  classer: Classement,
): readonly LigneValeur[] {
  const cherche = sansAccents(recherche);
  if (!cherche && categorie === "toutes") return lignes;
  return lignes.filter(
    ({ article, produit }) =>
      (!cherche ||
        nomCherche(article).includes(cherche) ||
        (produit !== undefined && rechercheMedicament(produit, recherche))) &&
      (categorie === "toutes" || filtreCategorie(classer(article), categorie)),
  );
}

/** How near to its threshold a level is; the level itself without a threshold. */
export const rapportAuSeuil = ({ etat: { quantite }, article: { seuil } }: LigneValeur): number =>
  seuil ? quantite / seuil : quantite;

/** What is followed, and what no longer is; returnable packaging in use has a list of its own. */
export const repartirArticles = memoriser((etats: EtatsStock) => {
  const suivis: EtatStockArticle[] = [];
  const archives: EtatStockArticle[] = [];
  for (const etat of etats.values())
    if (!etat.article.actif) archives.push(etat);
    else if (!estConsigne(etat.article)) suivis.push(etat);
  return { suivis, archives };
});

/** Products on sale that could take from the stock, and take nothing. */
export const produitsNonSuivis = memoriser((produits: readonly Produit[]): readonly Produit[] =>
  produits.filter(
    ({ actif, composition, prixLibre, duree, formule, variante, parc }) =>
      actif && !composition?.length && !prixLibre && !duree && !formule && !variante && !parc,
  ),
);
