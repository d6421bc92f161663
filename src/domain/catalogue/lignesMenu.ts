/*
 * Lays the catalogue out as rows by category, lists its brands and filters the rows. A product
 * whose model is known has no row of its own: it stands among the variants of the model's row.
 * filtrerMenu takes the rows that lignesMenu made and keeps their order.
 */
import type { Categorie, Modele, Produit } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { indexer, indexerParId, memoriser } from "@/core/data/listes";
import { sansAccents } from "@/core/settings/textes";
import { arbreCategories, cheminCategorie, dansCategorie } from "./categories";
import { rechercheMedicament } from "./medicaments";

interface Place {
  cle: string;
  nom: string;
  categorie: Categorie;
  /** Path of the category. */
  rayon: string;
}

/** A row of the catalogue: a product, or a clothing model with the products that it is sold as. */
export type LigneMenu = Place &
  (
    | { produit: Produit; modele?: undefined; variantes?: undefined }
    | { produit?: undefined; modele: Modele; variantes: readonly Produit[] }
  );

const modeleDe = ({ variante }: Produit) => variante?.modeleId;

/** The whole catalogue in the order of its categories: the models of each, then its products. */
export const lignesMenu = memoriser(
  (
    categories: readonly Categorie[],
    produits: readonly Produit[],
    modeles: readonly Modele[],
  ): readonly LigneMenu[] => {
    const produitsRanges = indexer(produits, "categorieId");
    const modelesRanges = indexer(modeles, "categorieId");
    const connus = indexerParId(modeles);
    // Rows come from walking the categories, so a product or model whose category isn't in the
    // tree gets none.
    return arbreCategories(categories).flatMap(({ categorie }) => {
      const rayon = cheminCategorie(categories, categorie._id);
      const lignes: LigneMenu[] = [];
      for (const modele of modelesRanges.get(categorie._id) ?? []) {
        // Variants are taken from all products, whatever their own category. A model without any
        // still gets a row.
        const variantes = indexer(produits, modeleDe).get(modele._id) ?? [];
        lignes.push({ cle: modele._id, nom: modele.nom, categorie, rayon, modele, variantes });
      }
      for (const produit of produitsRanges.get(categorie._id) ?? [])
        if (!connus.has(modeleDe(produit) ?? ""))
          lignes.push({ cle: produit._id, nom: produit.nom, categorie, rayon, produit });
      return lignes;
    });
  },
);

/**
 * A blank brand becomes an empty array, which flatMap drops.
 */
export const marquesProduits = memoriser((produits: readonly Produit[]): readonly string[] =>
  [...new Set(produits.flatMap(({ marque }) => marque?.trim() || []))].sort(comparerFrancais),
);

export interface FiltreMenu {
  /** Empty for all. */
  categorieId: string;
  /**
   * Compared whole with the trimmed brand of the product, accents and capitals included.
   */
  marque: string;
  recherche: string;
}

export function filtrerMenu(
  lignes: readonly LigneMenu[],
  categories: readonly Categorie[],
  { categorieId, marque, recherche }: FiltreMenu,
): readonly LigneMenu[] {
  const cherche = sansAccents(recherche);
  // Without any filter the same array comes back, not a copy.
  if (!categorieId && !marque && !cherche) return lignes;
  const trouve = rechercheMedicament(recherche);
  return lignes.filter((ligne) => {
    if (categorieId && !dansCategorie(categories, ligne.categorie._id, categorieId)) return false;
    const { produit } = ligne;
    if (produit) return (!marque || produit.marque?.trim() === marque) && trouve(produit);
    // A model's row has no brand, so a brand filter leaves it out. With an empty search, includes
    // is true and the category alone decides.
    return !marque && (sansAccents(ligne.nom).includes(cherche) || ligne.variantes.some(trouve));
  });
}
