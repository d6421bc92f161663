import type { Mesure, Produit } from "@/core/data/documents/catalogue";
import type { Ligne, LigneTicket } from "@/core/data/documents/ventes";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite, formaterNombre } from "@/core/settings/nombres";
import { formaterQuantiteMesure, montantPese, SIGNES_MESURES, uniteMesure } from "./mesures";

/** A row of a list of sales. */
export interface ArticleCompte {
  cle: string;
  nom: string;
  /** Single pieces, or so many of `mesure`. */
  qte: number;
  mesure?: Mesure;
}

/** The name of a line ends with its pack or its weight. */
const nomSeul = (nom: string): string => nom.replace(/ · [^·]*$/, "");

export type RangeeVendue = Pick<LigneTicket, "nom" | "qte" | "prix" | "poids" | "mesure">;

/** How much of a measured article a row sells, and the price of one metre or kilogram of it; nothing for pieces. */
export function quantiteMesuree({ nom, qte, prix, poids, mesure }: RangeeVendue) {
  if (!mesure) return undefined;
  const piece = poids ?? 1;
  return {
    nom: poids ? nomSeul(nom) : nom,
    quantite: formaterQuantiteMesure(arrondiQuantite(piece * qte), mesure.unite),
    // A discount on the line lowers the price of each.
    prix: montantPese(mesure.prix, piece) === prix ? mesure.prix : Math.round(prix / piece),
  };
}

/** Of a row, as a counter shows it: what was weighed or cut goes whole, "12,5 m" at the first press. */
export const quantiteChoisie = (rangee: RangeeVendue, qte: number): string =>
  (qte > 0 && quantiteMesuree({ ...rangee, qte })?.quantite) || formaterNombre(qte);

/** "31,5 m² à 5 800 F"; `prix` is already formatted. */
export const quantiteAuPrix = (quantite: string, prix: string): string =>
  traduire("{quantite} à {prix}", { quantite, prix });

/** "2 × Savon", "Carrelage · 31,5 m²". */
export function quantiteEtNom(rangee: RangeeVendue): string {
  const mesuree = quantiteMesuree(rangee);
  return mesuree ? `${mesuree.nom} · ${mesuree.quantite}` : `${formaterNombre(rangee.qte)} × ${rangee.nom}`;
}

type Vendue = Pick<Ligne, "qte" | "poids" | "unite" | "mesure">;

/** Single pieces of a line, or what it weighs or measures. */
export const quantiteArticle = ({ qte, poids, unite }: Vendue): number =>
  arrondiQuantite(poids ?? qte * (unite?.quantite ?? 1));

/** What a quote sells by measure is one article, as at the counter, however many metres it has. */
export const nombreArticles = (lignes: readonly Pick<Ligne, "qte" | "poids" | "mesure">[]): number =>
  arrondiQuantite(sommeDe(lignes, ({ qte, poids, mesure }) => (mesure && !poids ? 1 : qte)));

/**
 * A line as lists of sales add it up: under the article's own name and in its own unit, whether it went by the pack, by
 * weight or by the piece. A mixer served with a bottle counts apart from the same drink sold by itself.
 */
export function articleCompte(
  ligne: Vendue & Pick<Ligne, "produitId" | "nom" | "diluant">,
  produits: readonly Produit[],
): ArticleCompte {
  const { produitId, nom, poids, unite, mesure, diluant } = ligne;
  const produit = indexerParId(produits).get(produitId);
  return {
    cle: diluant ? `${produitId}#` : produitId,
    nom: produit?.nom ?? (poids || unite ? nomSeul(nom) : nom),
    qte: quantiteArticle(ligne),
    // What a quote sells by measure has its price for one, and no weight.
    ...((poids || mesure) && { mesure: mesure?.unite ?? uniteMesure(produit ?? {}) }),
  };
}

export const texteQuantiteArticle = ({ qte, mesure }: Pick<ArticleCompte, "qte" | "mesure">): string =>
  mesure ? formaterQuantiteMesure(qte, mesure) : formaterNombre(qte);

/** For lists whose quantities are bare numbers. */
export const nomAvecMesure = ({ nom, mesure }: Pick<ArticleCompte, "nom" | "mesure">): string =>
  mesure ? `${nom} (${SIGNES_MESURES[mesure]})` : nom;
