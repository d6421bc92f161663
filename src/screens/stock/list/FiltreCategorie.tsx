/*
 * Draws the category drop-down above the stock list, offering just the groups that the given
 * articles fall into. The groups are split into product categories and families, each becoming an
 * option whose prefixed key goes to `onChange`. The chosen value is held by the parent.
 */
import { useMemo } from "react";
import { useStore } from "zustand";
import type { Categorie } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { arbreCategories, cheminCategorie, type GroupeCategorie } from "@/domain/catalogue/categories";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";

interface Option {
  cle: string;
  libelle: string;
}

/** What some articles can be narrowed down to: categories that hold one, themselves or below them, and families. */
function filtresCategoriesFamilles(
  categories: readonly Categorie[],
  groupes: Iterable<GroupeCategorie>,
): { categories: Option[]; familles: Option[] } {
  // Admits `undefined` because a group's `principaleId` may be missing; the lookup below uses real
  // category ids.
  const presentes = new Set<string | undefined>();
  const familles = new Set<string>();
  // Adding `principaleId` too keeps a parent category on offer when its articles all sit in a
  // subcategory. A group without `categorieId` counts as a family, known by its label.
  for (const { categorieId, principaleId, libelle } of groupes)
    if (categorieId) presentes.add(categorieId).add(principaleId);
    else familles.add(libelle);
  // The prefixes keep the two kinds apart: a family whose label equals a category's id still gets
  // a different key.
  return {
    categories: arbreCategories(categories)
      .filter(({ categorie }) => presentes.has(categorie._id))
      .map(({ categorie: { _id } }) => ({ cle: `c:${_id}`, libelle: cheminCategorie(categories, _id) })),
    familles: [...familles]
      .sort(comparerFrancais)
      .map((famille) => ({ cle: `f:${famille}`, libelle: famille })),
  };
}

interface Proprietes {
  /** `toutes` or the key of a group. */
  valeur: string;
  onChange: (cle: string) => void;
  /**
   * Pass the same object between renders: a new one makes the options be computed again.
   */
  groupes: Iterable<GroupeCategorie>;
  className?: string;
}

/** Nothing shows when there is nothing to choose between. */
export function FiltreCategorie({ valeur, onChange, groupes, className }: Proprietes) {
  const liste = useStore(donneesLocales, (donnees) => donnees.categories);
  const { categories, familles } = useMemo(() => filtresCategoriesFamilles(liste, groupes), [liste, groupes]);
  // A lone group would narrow nothing down beside `toutes`. This return must stay below the hooks,
  // which React needs to run on each render.
  if (categories.length + familles.length < 2) return null;
  const options = (titre: string, choix: readonly Option[]) =>
    choix.length > 0 && (
      <optgroup label={titre}>
        {choix.map(({ cle, libelle }) => (
          <option key={cle} value={cle}>
            {libelle}
          </option>
        ))}
      </optgroup>
    );
  return (
    <ListeDeroulante
      aria-label={traduire("Catégorie")}
      value={valeur}
      onChange={({ target }) => onChange(target.value)}
      className={className}
    >
      <option value="toutes">{traduire("Toutes les catégories")}</option>
      {options(traduire("Produits vendus"), categories)}
      {options(traduire("Ingrédients et fournitures"), familles)}
    </ListeDeroulante>
  );
}
