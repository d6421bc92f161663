import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { indexer, indexerParId, memoriser } from "@/core/data/listes";

export const separateurCategorie = " › ";

type Categories = readonly Categorie[];

const parentDe = (categories: Categories, categorie: Categorie | undefined): Categorie | undefined =>
  categorie?.parentId ? indexerParId(categories).get(categorie.parentId) : undefined;

/** The two levels in the order of lists: each main category, followed by its own. */
export const arbreCategories = memoriser(
  (categories: Categories): readonly { categorie: Categorie; niveau: 0 | 1 }[] => {
    const filles = indexer(categories, "parentId");
    const principales = categories.filter((categorie) => !parentDe(categories, categorie));
    return principales.flatMap((categorie) => [
      { categorie, niveau: 0 as const },
      ...(filles.get(categorie._id) ?? []).map((fille) => ({ categorie: fille, niveau: 1 as const })),
    ]);
  },
);

/** "Boissons › Bières"; empty for an unknown category. */
export function cheminCategorie(categories: Categories, id: string): string {
  const categorie = indexerParId(categories).get(id);
  if (!categorie) return "";
  const parent = parentDe(categories, categorie);
  return parent ? parent.nom + separateurCategorie + categorie.nom : categorie.nom;
}

const LONGUEUR_FAMILLE = 40;

/** Family of a stock article sold in a category: the category's path, or its own name where that is too long. */
export function familleArticle(categories: Categories, id: string): string {
  const chemin = cheminCategorie(categories, id);
  const nom = indexerParId(categories).get(id)?.nom ?? "";
  return (chemin.length > LONGUEUR_FAMILLE ? nom : chemin).slice(0, LONGUEUR_FAMILLE);
}

/** The category itself when it is a main one. */
export const categoriePrincipale = (categories: Categories, id: string): string =>
  parentDe(categories, indexerParId(categories).get(id))?._id ?? id;

/** The categories that another one can go under: none while it has some of its own. */
export const parentsPossibles = (categories: Categories, id: string | undefined): Categories =>
  id && indexer(categories, "parentId").has(id)
    ? []
    : arbreCategories(categories).flatMap(({ categorie, niveau }) =>
        niveau === 0 && categorie._id !== id ? categorie : [],
      );

/** The categories that another one can merge into: its own have to find a place under it. */
export function ciblesFusion(categories: Categories, id: string): Categories {
  const aDesFilles = indexer(categories, "parentId").has(id);
  return arbreCategories(categories).flatMap(({ categorie, niveau }) =>
    categorie._id === id || categorie.parentId === id || (aDesFilles && niveau === 1) ? [] : categorie,
  );
}

export const dansCategorie = (categories: Categories, id: string, filtre: string): boolean =>
  id === filtre || indexerParId(categories).get(id)?.parentId === filtre;

/** Where an article is listed: under a category of the menu, or under its own family. */
export interface GroupeCategorie {
  cle: string;
  libelle: string;
  rang: number;
  categorieId?: string;
  principaleId?: string;
}

export const regroupementCategorie = memoriser((categories: Categories) => {
  const arbre = arbreCategories(categories);
  const groupes = new Map(
    arbre.map(({ categorie: { _id } }, rang): [string, GroupeCategorie] => [
      _id,
      {
        cle: `c:${_id}`,
        libelle: cheminCategorie(categories, _id),
        rang,
        categorieId: _id,
        principaleId: categoriePrincipale(categories, _id),
      },
    ]),
  );
  return (produit: Pick<Produit, "categorieId"> | undefined, famille: string): GroupeCategorie =>
    groupes.get(produit?.categorieId ?? "") ?? { cle: `f:${famille}`, libelle: famille, rang: arbre.length };
});

/** Whether a group passes a filter: `toutes`, its own key, or that of its main category. */
export const filtreCategorie = (groupe: GroupeCategorie, filtre: string): boolean =>
  filtre === "toutes" ||
  filtre === groupe.cle ||
  (groupe.principaleId !== undefined && filtre === `c:${groupe.principaleId}`);

/** The filter as long as a group passes it: its category may have been renamed, merged or emptied since. */
export const filtreEnVigueur = (groupes: Iterable<GroupeCategorie>, filtre: string): string =>
  [...groupes].some((groupe) => filtreCategorie(groupe, filtre)) ? filtre : "toutes";
