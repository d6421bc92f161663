import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, LigneDevis } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { normaliserNom } from "@/core/settings/textes";
import { stationProduit } from "@/domain/orders/articleCommande";
import { articleSerie } from "@/domain/orders/vendreArticle";

/** What stands for the article of a line that has none: the same for the same words. */
const idLigneLibre = (nom: string): string => `libre:${normaliserNom(nom).replaceAll(" ", "-")}`;

export interface AppareilDevis {
  produit: Produit;
  article: Article;
}

/** The devices of a quote, one by one: each is sold with its own number. */
export function appareilsDevis(
  lignes: readonly LigneDevis[],
  { produits, articles }: Pick<Collections, "produits" | "articles">,
): AppareilDevis[] {
  const parId = indexerParId(produits);
  return lignes.flatMap(({ produitId = "", qte }) => {
    const produit = parId.get(produitId);
    const article = produit && articleSerie(produit, articles);
    return article ? Array.from({ length: Math.floor(qte) }, () => ({ produit, article })) : [];
  });
}

/** The lines of a quote as articles of an order, at its prices. `numeros`: of its devices, in their order. */
export function articlesDevis(
  lignes: readonly LigneDevis[],
  { produits, categories, articles }: Pick<Collections, "produits" | "categories" | "articles">,
  numeros: readonly string[] = [],
): ArticleCommande[] {
  const parId = indexerParId(produits);
  const restants = [...numeros];
  return lignes.map(({ produitId, nom, prix, qte }) => {
    const produit = parId.get(produitId ?? "");
    const article = produit && articleSerie(produit, articles);
    const series = article
      ? restants.splice(0, Math.floor(qte)).map((numero) => ({ articleId: article._id, numero }))
      : [];
    return {
      produitId: produitId ?? idLigneLibre(nom),
      nom,
      prix,
      qte,
      station: produit ? stationProduit(categories, produit) : "bar",
      ...(produit?.composition && { composition: produit.composition }),
      ...(series.length > 0 && { series }),
      ...(produit?.garantieMois && { garantie: produit.garantieMois }),
    };
  });
}
