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
    const variantes = indexer(produits, modeleDe);
    const modelesConnus = indexerParId(modeles);
    return arbreCategories(categories).flatMap(({ categorie }): LigneMenu[] => {
      const rayon = cheminCategorie(categories, categorie._id);
      const placer = ({ _id, nom }: Modele | Produit): Place => ({ cle: _id, nom, categorie, rayon });
      return [
        ...(modelesRanges.get(categorie._id) ?? []).map((modele) => ({
          ...placer(modele),
          modele,
          variantes: variantes.get(modele._id) ?? [],
        })),
        ...(produitsRanges.get(categorie._id) ?? [])
          .filter((produit) => !modelesConnus.has(modeleDe(produit) ?? ""))
          .map((produit) => ({ ...placer(produit), produit })),
      ];
    });
  },
);

export const marquesProduits = memoriser((produits: readonly Produit[]): readonly string[] =>
  [...new Set(produits.flatMap(({ marque }) => marque?.trim() || []))].sort(comparerFrancais),
);

export interface FiltreMenu {
  /** Empty for all. */
  categorieId: string;
  marque: string;
  recherche: string;
}

export function filtrerMenu(
  lignes: readonly LigneMenu[],
  categories: readonly Categorie[],
  { categorieId, marque, recherche }: FiltreMenu,
): readonly LigneMenu[] {
  const cherche = sansAccents(recherche);
  if (!categorieId && !marque && !cherche) return lignes;
  return lignes.filter((ligne) => {
    if (categorieId && !dansCategorie(categories, ligne.categorie._id, categorieId)) return false;
    const { produit } = ligne;
    if (produit)
      return (!marque || produit.marque?.trim() === marque) && rechercheMedicament(produit, recherche);
    return (
      !marque &&
      (sansAccents(ligne.nom).includes(cherche) ||
        ligne.variantes.some((variante) => rechercheMedicament(variante, recherche)))
    );
  });
}
