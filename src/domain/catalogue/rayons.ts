import type { Categorie, Modele, Produit } from "@/core/data/documents/catalogue";
import { grouper, indexer, memoriser } from "@/core/data/listes";
import { categoriePrincipale } from "./categories";
import { rechercheMedicament } from "./medicaments";
import { regrouperParModele } from "./variantes";

/** Articles on sale, in the order of their names. */
export const produitsActifs = memoriser((produits: readonly Produit[]): readonly Produit[] =>
  produits.filter(({ actif }) => actif),
);

/** A category with articles on sale, as a sale grid offers it. */
export interface Rayon {
  categorie: Categorie;
  /** Cards that it shows: the variants of a clothing model make one. */
  compte: number;
  /** Its own categories that hold articles directly. */
  sousRayons: readonly Categorie[];
}

const regrouperParPrincipale = memoriser((actifs: readonly Produit[], categories: readonly Categorie[]) =>
  grouper(actifs, ({ categorieId }) => categoriePrincipale(categories, categorieId)),
);

export const rayonsVente = memoriser(
  (
    actifs: readonly Produit[],
    categories: readonly Categorie[],
    modeles: readonly Modele[],
  ): readonly Rayon[] => {
    const groupes = regrouperParPrincipale(actifs, categories);
    const directs = indexer(actifs, "categorieId");
    const filles = indexer(categories, "parentId");
    return categories.flatMap((categorie) => {
      // Its own articles count with its parent's; a parent that was removed counts no more.
      const principale = categoriePrincipale(categories, categorie._id) === categorie._id;
      const produits = principale ? groupes.get(categorie._id) : undefined;
      if (!produits) return [];
      return {
        categorie,
        compte: regrouperParModele(produits, modeles).length,
        sousRayons: (filles.get(categorie._id) ?? []).filter(({ _id }) => directs.has(_id)),
      };
    });
  },
);

const AUCUN: readonly Produit[] = [];

/** Articles of a category with those of its own categories. */
export const produitsRayon = (
  actifs: readonly Produit[],
  categories: readonly Categorie[],
  categorieId: string,
): readonly Produit[] => regrouperParPrincipale(actifs, categories).get(categorieId) ?? AUCUN;

/** What a search finds; a text typed further is looked for among what was found before. */
function suivreRecherche() {
  let derniere: { actifs: readonly Produit[]; texte: string; trouves: readonly Produit[] } | undefined;
  return (actifs: readonly Produit[], texte: string): readonly Produit[] => {
    if (derniere?.actifs === actifs && derniere.texte === texte) return derniere.trouves;
    // A whole barcode finds what the texts before it did not.
    const suite =
      derniere?.actifs === actifs &&
      texte.startsWith(derniere.texte) &&
      !indexer(actifs, "codeBarre").has(texte.trim());
    const parmi = suite ? (derniere?.trouves ?? actifs) : actifs;
    derniere = { actifs, texte, trouves: parmi.filter(rechercheMedicament(texte)) };
    return derniere.trouves;
  };
}

export const chercherProduits = suivreRecherche();
