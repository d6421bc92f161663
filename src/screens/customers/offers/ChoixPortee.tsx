/*
 * Lets a person choose what a promotion applies to: the whole menu, categories, or single
 * articles. The choice lives in the form passed in, with one field for the kind of scope and one
 * for each list, and the pickers write back to it. For articles, parRayon turns the products on
 * sale, narrowed by a search, into a flat run of headings and products that is displayed
 * progressively.
 */
import { useMemo, useState } from "react";
import type { Categorie, Produit, Promotion } from "@/core/data/documents/catalogue";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { arbreCategories, cheminCategorie } from "@/domain/catalogue/categories";
import { chercherProduits, produitsActifs } from "@/domain/catalogue/rayons";
import { porteeSaisie, type SaisiePromotion } from "@/domain/offers/saisiePromotion";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Onglets } from "@/ui/blocks/Onglets";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { Bascule, basculer, ChoixMultiples } from "@/ui/forms/ChoixMultiples";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useValeurs } from "@/ui/forms/useFormulaire";

interface Proprietes {
  de: Formulaire<SaisiePromotion>;
  /** As it is stored. */
  avant?: Promotion;
}

/** The whole menu, some of its categories, or some articles. */
export function ChoixPortee({ de, avant }: Proprietes) {
  const { categories } = useListes();
  // Selecting all the values redraws this component on any change in the form, which porteeSaisie
  // needs since it takes the whole input.
  const saisie = useValeurs(de, (valeurs) => valeurs);
  const { portee } = saisie;
  // A scope by articles can still include categories. They can't be edited in this tab, so they
  // are named in the help text instead of being left unseen.
  const ensemble = portee === "produits" ? porteeSaisie(saisie, avant).categories : [];
  // Changing tab writes only portee. The categories and articles already picked stay in the form,
  // and their counts still show on the tabs, so going back loses nothing. A count of 0 becomes
  // undefined to leave the tab without a number.
  return (
    <>
      <Champ libelle={traduire("Articles concernés")} groupe>
        <Onglets
          libelle={traduire("Articles concernés")}
          options={[
            { id: "carte", libelle: traduire("Tous les articles") },
            {
              id: "categories",
              libelle: traduire("Des catégories"),
              compte: saisie.categories.length || undefined,
            },
            {
              id: "produits",
              libelle: traduire("Des articles"),
              compte: saisie.produits.length || undefined,
            },
          ]}
          valeur={portee}
          onChange={(choisie) => de.changer({ portee: choisie })}
          className="w-full"
        />
      </Champ>
      {portee === "categories" && (
        <ChampDe de={de} nom="categories" libelle={traduire("Catégories")} groupe>
          {({ valeur, onChange }) => (
            <>
              <ChoixMultiples
                options={arbreCategories(categories).map(({ categorie: { _id } }) => ({
                  id: _id,
                  libelle: cheminCategorie(categories, _id),
                }))}
                valeur={valeur}
                onChange={onChange}
              />
              {categories.some(({ parentId }) => parentId && valeur.includes(parentId)) && (
                <p className="mt-2 text-xs leading-4.5 text-encre-3">
                  {traduire("Une catégorie choisie compte aussi ses sous-catégories.")}
                </p>
              )}
            </>
          )}
        </ChampDe>
      )}
      {portee === "produits" && (
        <ChampDe
          de={de}
          nom="produits"
          libelle={traduire("Articles")}
          aide={
            ensemble.length > 0 &&
            traduire("Avec les articles de : {categories}.", {
              categories: ensemble.map((id) => cheminCategorie(categories, id) || "?").join(", "),
            })
          }
          groupe
        >
          {({ valeur, onChange }) => (
            <ChoixArticles categories={categories} valeur={valeur} onChange={onChange} />
          )}
        </ChampDe>
      )}
    </>
  );
}

/**
 * Either a heading or a product. Declaring produit as undefined on the heading lets a test on
 * element.produit tell the two apart in the type checker as well.
 */
type Element = { titre: string; produit?: undefined } | { produit: Produit };

/** The articles on sale, each category under its name. */
function parRayon(produits: readonly Produit[], categories: readonly Categorie[]): Element[] {
  // Grouping once spares a pass over all products for each category.
  const parCategorie = indexer(produits, "categorieId");
  // The category tree sets the order of the headings. A category with no product of its own in the
  // given list adds nothing, so a search leaves no empty heading: with two matches in one
  // category, the result is one title and two products.
  return arbreCategories(categories).flatMap(({ categorie: { _id } }): Element[] => {
    const siens = parCategorie.get(_id);
    return siens
      ? [{ titre: cheminCategorie(categories, _id) }, ...siens.map((produit) => ({ produit }))]
      : [];
  });
}

/** As many as fit without a search. */
const PEU = 12;

interface ProprietesArticles {
  categories: readonly Categorie[];
  valeur: readonly string[];
  onChange: (valeur: readonly string[]) => void;
}

/**
 * Holds only the search text; the selection belongs to the form and changes through onChange.
 */
function ChoixArticles({ categories, valeur, onChange }: ProprietesArticles) {
  const actifs = produitsActifs(useListes().produits);
  const [recherche, setRecherche] = useState("");
  // Trimmed, so typing only spaces counts as no search and keeps the full list.
  const texte = recherche.trim();
  // The trimmed text is the dependency, so a trailing space doesn't rebuild the list.
  const elements = useMemo(
    () => parRayon(texte ? chercherProduits(actifs, texte) : actifs, categories),
    [actifs, categories, texte],
  );
  // Only debut is drawn as entries, and suite is placed after them in the same list. The message
  // for no result tests elements, the full list, not the part drawn.
  const { debut, suite } = useListeProgressive(elements);
  // A set makes each check quick while drawing. Toggling starts from valeur itself, so articles
  // picked earlier but hidden by the search are still part of what is passed on.
  const choisis = new Set(valeur);
  return (
    <div className="flex flex-col gap-2">
      {actifs.length > PEU && (
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Rechercher un article")}
          onTouche={(evenement) => {
            // It only narrows the list down.
            if (evenement.key === "Enter") evenement.preventDefault();
          }}
        />
      )}
      <ul className="flex max-h-80 flex-wrap gap-2 overflow-y-auto rounded-xl border border-trait p-3">
        {debut.map((element) =>
          element.produit ? (
            <li key={element.produit._id} className="min-w-0">
              <Bascule
                choisie={choisis.has(element.produit._id)}
                onClick={() => onChange(basculer(valeur, element.produit._id))}
              >
                {element.produit.nom}
              </Bascule>
            </li>
          ) : (
            <li key={element.titre} className="mt-2 basis-full text-xs font-semibold text-encre-2 first:mt-0">
              {element.titre}
            </li>
          ),
        )}
        {suite}
        {elements.length === 0 && (
          <li className="text-petit text-encre-3">{traduire("Aucun article trouvé")}</li>
        )}
      </ul>
    </div>
  );
}
