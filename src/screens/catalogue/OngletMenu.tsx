/*
 * Shows the articles for sale as a searchable table grouped by `rayon`, with its tools, filters
 * and windows. The filter state feeds a deferred copy, from which the rows are computed, while one
 * `fenetre` state, set by the tools, the rows and the empty view alike, decides which window is
 * open. When no row is left, the message depends on whether any product or model exists at all: a
 * search without result suggests changing it, an empty catalogue shows how to begin.
 */
import { BookOpen, SearchX, Tags } from "lucide-react";
import { useCallback, useDeferredValue, useEffect, useMemo, useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { preparerRecherche } from "@/dialogs/articles/preparerRecherche";
import { OptionsCategories } from "@/dialogs/categories/OptionsCategories";
import {
  type FiltreMenu,
  filtrerMenu,
  type LigneMenu,
  lignesMenu,
  marquesProduits,
} from "@/domain/catalogue/lignesMenu";
import { PremieresActions } from "@/ui/blocks/ActionsPage";
import { auRepos } from "@/ui/blocks/apresAffichage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { Tableau } from "@/ui/table/Tableau";
import { colonnesMenu } from "./colonnesMenu";
import { FENETRES, type FenetreMenu } from "./fenetres";
import { ajoutsGroupes, nouvelArticle, OutilsMenu } from "./OutilsMenu";

/**
 * Defined outside the component, like `rayonLigne`, so the table gets the same functions at each
 * render.
 */
const cleLigne = ({ cle }: LigneMenu) => cle;
const rayonLigne = ({ rayon }: LigneMenu) => rayon;

/** Its code comes while another tab is open: the list of thousands of articles is then ready before this one opens. */
export const preparerMenu = (): unknown =>
  auRepos(() => {
    // Read inside the callback, so the work is done on the data as it stands when the page is
    // idle, not when it was scheduled.
    const { categories, produits, modeles } = donneesLocales.getState();
    // The results are dropped on purpose: these are the computations the tab asks for when it
    // opens, done ahead with the store's own lists.
    lignesMenu(categories, produits, modeles);
    marquesProduits(produits);
  });

/** What the address may ask for: the window opens with the list. */
const DEPARTS: Readonly<Record<string, FenetreMenu | undefined>> = {
  article: { genre: "produit", produit: {} },
  modele: { genre: "modele" },
  importer: { genre: "importer" },
};

interface Proprietes {
  /**
   * A key of `DEPARTS`, such as "article" for a blank new article. A word that isn't listed there
   * opens no window.
   */
  demarrer?: string;
}

/** All that the establishment sells, by category, and the way to change it. */
export function OngletMenu({ demarrer = "" }: Proprietes) {
  const { categories, produits, modeles } = useListes();
  const { modules } = useReglagesCourants();
  // An effect, so the preparation starts after the first display and doesn't hold it up.
  useEffect(preparerRecherche, []);
  const [filtre, setFiltre] = useState<FiltreMenu>({ categorieId: "", marque: "", recherche: "" });
  // `demarrer` counts at the first render only: closing the window doesn't bring it back, and a
  // later change of the property doesn't open another.
  const [fenetre, setFenetre] = useState(DEPARTS[demarrer]);
  // Keys show at once, however long the list takes to follow.
  const applique = useDeferredValue(filtre);
  // Depends on `applique`, not `filtre`: while a key has just been typed, the former rows are
  // reused and the costly filtering waits for the deferred render.
  const lignes = useMemo(
    () => filtrerMenu(lignesMenu(categories, produits, modeles), categories, applique),
    [categories, produits, modeles, applique],
  );
  // A row holds either a product or a model, and the one it holds decides the editor. The empty
  // dependency list keeps this function stable, which `colonnes` relies on.
  const ouvrir = useCallback(
    ({ produit, modele }: LigneMenu) =>
      setFenetre(produit ? { genre: "produit", produit } : { genre: "modele", modele }),
    [],
  );
  // Rebuilt only when the modules change, since `ouvrir` stays the same.
  const colonnes = useMemo(() => colonnesMenu(modules, ouvrir), [modules, ouvrir]);

  return (
    <CadreCarte className="overflow-clip">
      <Tableau
        libelle={traduire("Articles")}
        outils={{
          recherche: {
            valeur: filtre.recherche,
            // Spreads the current filter, so typing keeps the chosen category and brand.
            onChange: (recherche) => setFiltre({ ...filtre, recherche }),
            placeholder: traduire("Rechercher un article"),
          },
          filtre: !!(filtre.categorieId || filtre.marque),
          filtres: <Filtres filtre={filtre} onChange={setFiltre} />,
          actions: <OutilsMenu categorieId={filtre.categorieId} onOuvrir={setFenetre} />,
        }}
        colonnes={colonnes}
        lignes={lignes}
        cle={cleLigne}
        groupe={rayonLigne}
        onOuvrir={ouvrir}
        vide={
          produits.length || modeles.length ? (
            <EtatVide
              icone={SearchX}
              titre={traduire("Aucun article trouvé")}
              description={traduire("Modifiez la recherche ou la catégorie.")}
            />
          ) : (
            <MenuVide onOuvrir={setFenetre} />
          )
        }
      />
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={setFenetre} />
    </CadreCarte>
  );
}

/** Nothing is sold yet: the ways to begin. */
function MenuVide({ onOuvrir }: { onOuvrir: (fenetre: FenetreMenu) => void }) {
  const { secteur, modules } = useReglagesCourants();
  const { categories } = useListes();
  const ajouts = ajoutsGroupes(secteur, onOuvrir);
  // With a category already there, or outside the restaurant module, an article can be entered
  // right away. Only a restaurant without categories is led to create one first, and it still gets
  // the grouped ways in.
  if (categories.length || !modules.includes("restauration"))
    return (
      <EtatVide
        icone={BookOpen}
        titre={traduire("Aucun article à vendre pour l’instant")}
        description={traduire("Entrez-les un par un avec leur prix, ou tous à la fois depuis un fichier.")}
        action={<PremieresActions actions={[nouvelArticle(onOuvrir), ...ajouts]} />}
      />
    );
  const creer = () => onOuvrir({ genre: "categories" });
  return (
    <EtatVide
      icone={BookOpen}
      titre={traduire("Commencez par créer une catégorie")}
      description={traduire(
        "Les articles du menu sont rangés par catégorie, par exemple « Bières », « Cocktails » ou « Grillades ».",
      )}
      action={
        <PremieresActions
          actions={[{ libelle: traduire("Créer une catégorie"), icone: Tags, agir: creer }, ...ajouts]}
        />
      }
    />
  );
}

interface ProprietesFiltres {
  filtre: FiltreMenu;
  onChange: (filtre: FiltreMenu) => void;
}

function Filtres({ filtre, onChange }: ProprietesFiltres) {
  // Taken from all products and not from the filtered rows, so choosing one brand leaves the
  // others on offer. Without any brand the second list isn't shown.
  const marques = marquesProduits(useListes().produits);
  return (
    <>
      <ListeDeroulante
        aria-label={traduire("Catégorie")}
        value={filtre.categorieId}
        onChange={({ target }) => onChange({ ...filtre, categorieId: target.value })}
      >
        <option value="">{traduire("Toutes les catégories")}</option>
        <OptionsCategories />
      </ListeDeroulante>
      {marques.length > 0 && (
        <ListeDeroulante
          aria-label={traduire("Marque")}
          value={filtre.marque}
          onChange={({ target }) => onChange({ ...filtre, marque: target.value })}
        >
          <option value="">{traduire("Toutes les marques")}</option>
          {marques.map((marque) => (
            <option key={marque}>{marque}</option>
          ))}
        </ListeDeroulante>
      )}
    </>
  );
}
