import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { grouper, memoriser } from "@/core/data/listes";
import { sansAccents } from "@/core/settings/textes";
import { filtreCategorie, type GroupeCategorie } from "@/domain/catalogue/categories";
import { codesDuProduit, vendArticleSeul } from "@/domain/catalogue/codesBarres";
import { rechercheMedicament } from "@/domain/catalogue/medicaments";
import { estConsigne } from "@/domain/stock/emballages";
import { ordreArticles } from "@/domain/stock/marges";
import { vaManquer } from "@/domain/stock/niveaux";
import type { LigneValeur } from "@/domain/stock/valorisation";

export type Classement = (article: Pick<Article, "_id" | "famille">) => GroupeCategorie;

/** Ranks of the articles in the order of the menu, families after it; those of a group keep their order. */
const ordreMenu = memoriser(
  (articles: readonly Article[], ordre: readonly number[], classer: Classement): readonly number[] => {
    const groupes = grouper(ordre, (rang) => classer(articles[rang]!).cle);
    return [...groupes.values()]
      .map((rangs) => ({ rangs, groupe: classer(articles[rangs[0]!]!) }))
      .sort((a, b) => a.groupe.rang - b.groupe.rang || comparerFrancais(a.groupe.libelle, b.groupe.libelle))
      .flatMap(({ rangs }) => rangs);
  },
);

/** The lines of all the articles, which come in their order, in that of the menu. */
export const ranger = (
  lignes: readonly LigneValeur[],
  donnees: Collections,
  classer: Classement,
): readonly LigneValeur[] =>
  ordreMenu(donnees.articles, ordreArticles(donnees), classer).map((rang) => lignes[rang]!);

/** Returnable packaging has a list of its own. */
export const estSuivi = (article: Article): boolean => article.actif && !estConsigne(article);

interface ListeStock {
  suivies: readonly LigneValeur[];
  aCommander: readonly LigneValeur[];
  archivees: readonly LigneValeur[];
}

export function repartir(lignes: readonly LigneValeur[]): ListeStock {
  const suivies: LigneValeur[] = [];
  const aCommander: LigneValeur[] = [];
  const archivees: LigneValeur[] = [];
  for (const ligne of lignes)
    if (!ligne.article.actif) archivees.push(ligne);
    else if (estSuivi(ligne.article)) {
      suivies.push(ligne);
      if (vaManquer(ligne.etat)) aCommander.push(ligne);
    }
  return { suivies, aCommander, archivees };
}

const nomsCherches = new WeakMap<Article, string>();

/** Folded once for all the keys of a search. */
export function nomCherche(article: Article): string {
  const connu = nomsCherches.get(article);
  if (connu !== undefined) return connu;
  const nom = sansAccents(article.nom);
  nomsCherches.set(article, nom);
  return nom;
}

/** By the name of the article, by that of the product that sells it, its brand, or a barcode of it or of its packs. */
export function chercherArticles(
  lignes: readonly LigneValeur[],
  recherche: string,
  categorie: string,
  classer: Classement,
): readonly LigneValeur[] {
  const cherche = sansAccents(recherche);
  if (!cherche && categorie === "toutes") return lignes;
  const trouve = rechercheMedicament(recherche);
  const code = recherche.trim();
  const aLeCode = (produit: Produit) => vendArticleSeul(produit) && codesDuProduit(produit).includes(code);
  return lignes.filter(
    ({ article, produit, utilisations }) =>
      (!cherche ||
        nomCherche(article).includes(cherche) ||
        (produit !== undefined && trouve(produit)) ||
        utilisations.some(aLeCode)) &&
      (categorie === "toutes" || filtreCategorie(classer(article), categorie)),
  );
}

/** How near to its threshold a level is; the level itself without a threshold. */
export const rapportAuSeuil = ({ etat: { quantite }, article: { seuil } }: LigneValeur): number =>
  seuil ? quantite / seuil : quantite;

/** Products on sale that could take from the stock, and take nothing. */
export const produitsNonSuivis = memoriser((produits: readonly Produit[]): readonly Produit[] =>
  produits.filter(
    ({ actif, composition, prixLibre, duree, formule, variante, parc }) =>
      actif && !composition?.length && !prixLibre && !duree && !formule && !variante && !parc,
  ),
);
