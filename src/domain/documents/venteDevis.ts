import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, LigneDevis } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { normaliserNom } from "@/core/settings/textes";
import { stationProduit } from "@/domain/orders/articleCommande";

/** What stands for the article of a line that has none: the same for the same words. */
const idLigneLibre = (nom: string): string => `libre:${normaliserNom(nom).replaceAll(" ", "-")}`;

/** The lines of a quote as articles of an order, at its prices. */
export function articlesDevis(
  lignes: readonly LigneDevis[],
  { produits, categories }: Pick<Collections, "produits" | "categories">,
): ArticleCommande[] {
  const parId = indexerParId(produits);
  return lignes.map(({ produitId, nom, prix, qte }) => {
    const produit = parId.get(produitId ?? "");
    return {
      produitId: produitId ?? idLigneLibre(nom),
      nom,
      prix,
      qte,
      station: produit ? stationProduit(categories, produit) : "bar",
      ...(produit?.composition && { composition: produit.composition }),
      ...(produit?.garantieMois && { garantie: produit.garantieMois }),
    };
  });
}
