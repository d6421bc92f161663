import type { Mesure, Produit } from "@/core/data/documents/catalogue";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { arrondiQuantite, formaterNombre } from "@/core/settings/nombres";
import { formaterQuantiteMesure, SIGNES_MESURES, uniteMesure } from "./mesures";

/** A row of a list of sales. */
export interface ArticleCompte {
  cle: string;
  nom: string;
  /** Single pieces, or so many of `mesure`. */
  qte: number;
  mesure?: Mesure;
}

type Vendue = Pick<Ligne, "qte" | "poids" | "unite">;

/** Single pieces of a line, or what it weighs or measures. */
export const quantiteArticle = ({ qte, poids, unite }: Vendue): number =>
  arrondiQuantite(poids ?? qte * (unite?.quantite ?? 1));

/**
 * A line as lists of sales add it up: under the article's own name and in its own unit, whether it went by the pack, by
 * weight or by the piece. A mixer served with a bottle counts apart from the same drink sold by itself.
 */
export function articleCompte(
  ligne: Vendue & Pick<Ligne, "produitId" | "nom" | "diluant">,
  produits: readonly Produit[],
): ArticleCompte {
  const { produitId, nom, poids, unite, diluant } = ligne;
  const produit = indexerParId(produits).get(produitId);
  return {
    cle: diluant ? `${produitId}#` : produitId,
    // The name of a line ends with its pack or its weight.
    nom: produit?.nom ?? (poids || unite ? nom.replace(/ · [^·]*$/, "") : nom),
    qte: quantiteArticle(ligne),
    ...(poids && { mesure: uniteMesure(produit ?? {}) }),
  };
}

export const texteQuantiteArticle = ({ qte, mesure }: Pick<ArticleCompte, "qte" | "mesure">): string =>
  mesure ? formaterQuantiteMesure(qte, mesure) : formaterNombre(qte);

/** For lists whose quantities are bare numbers. */
export const nomAvecMesure = ({ nom, mesure }: Pick<ArticleCompte, "nom" | "mesure">): string =>
  mesure ? `${nom} (${SIGNES_MESURES[mesure]})` : nom;
