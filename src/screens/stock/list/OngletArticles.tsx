/*
 * Shows the articles tab of the stock screen: alerts and figures on top, then one table with its
 * search, filters and add menu. The local lists are turned into stock states, valued, then split
 * into followed, to reorder and archived rows. The filter picks one of these lists, and the search
 * and category narrow it. The view (`vue`) belongs to the parent: changes go out through `onVue`
 * as the fields that change, and windows open through `ouvrir`. Products not followed take another
 * path, to a table of their own.
 */
import { ListPlus, PackageCheck, PackagePlus, Plus, Upload } from "lucide-react";
import { useCallback, useDeferredValue, useEffect, useMemo } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { preparerRecherche } from "@/dialogs/articles/preparerRecherche";
import { filtreEnVigueur } from "@/domain/catalogue/categories";
import { classementArticleStock, ordreArticles } from "@/domain/stock/marges";
import { stockCourant } from "@/domain/stock/niveaux";
import { type LigneValeur, valeurStock, valoriserStock } from "@/domain/stock/valorisation";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { auRepos } from "@/ui/blocks/apresAffichage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { type Onglet, Onglets } from "@/ui/blocks/Onglets";
import type { Tri } from "@/ui/table/arranger";
import type { Outils } from "@/ui/table/OutilsTableau";
import { Tableau } from "@/ui/table/Tableau";
import { AvisStock } from "../AvisStock";
import { ChiffresStock } from "../ChiffresStock";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { AucunArticle } from "./AucunArticle";
import { colonnesArticles } from "./colonnesArticles";
import { FiltreCategorie } from "./FiltreCategorie";
import { chercherArticles, estSuivi, nomCherche, produitsNonSuivis, ranger, repartir } from "./listeArticles";
import { ProduitsNonSuivis } from "./ProduitsNonSuivis";

export type FiltreArticles = "tous" | "alerte" | "nonsuivis" | "archives";

/** What the list shows. */
export interface VueArticles {
  /**
   * A wish rather than a fact: the tab falls back to `tous` while this filter isn't on offer.
   */
  filtre: FiltreArticles;
  /** `toutes` or the key of a group. */
  categorie: string;
  recherche: string;
  /** By category without one. */
  tri?: Tri;
}

const cle = ({ article }: LigneValeur) => article._id;

export function OngletArticles({ vue, onVue, ouvrir }: ProprietesOnglet) {
  const role = useRole();
  const taux = tauxTva(useReglagesCourants());
  const { tri } = vue;
  const donnees = useListes();
  const { articles, categories, produits } = donnees;
  const etats = stockCourant(donnees);
  const classer = classementArticleStock(donnees);
  const ordre = ordreArticles(donnees);
  // Depends on neither the filter, the category nor the search, so a change of view doesn't by
  // itself value the stock again.
  const { suivies, aCommander, archivees } = useMemo(
    () => repartir(ranger(valoriserStock(etats.values(), produits, taux), donnees, classer)),
    [etats, produits, taux, donnees, classer],
  );
  const nonSuivis = produitsNonSuivis(produits);
  // What stands above the list isn't drawn again at each key of a search.
  const filtrer = useCallback(
    (choisi: FiltreArticles) => {
      // Choosing `alerte` sorts by status, and leaving it drops that sort. From a sort by `prix`,
      // going to `alerte` and back to `tous` ends with no sort, hence grouped by category. A
      // different sort picked while in `alerte` is kept on leaving.
      const urgences = { cle: "statut" };
      const sansUrgences = tri?.cle === urgences.cle ? undefined : tri;
      // `tri` is passed even when `undefined`, since that is what clears the sort. The search and
      // the category are left out and so aren't touched here.
      onVue({ filtre: choisi, tri: choisi === "alerte" ? urgences : sansUrgences });
    },
    [tri, onVue],
  );
  const voirAlertes = useCallback(() => filtrer("alerte"), [filtrer]);
  useEffect(preparerRecherche, []);
  // Goes over the names ahead of the first search, through `auRepos` so as not to hold up the
  // display. `void` makes the effect return nothing: React would take a returned value for a
  // cleanup function.
  useEffect(() => void auRepos(() => articles.forEach(nomCherche)), [articles]);
  const gere = aDroit(role, "admin");
  const couts = voitCouts(role);
  // Either right is enough. With neither, `ajuster` is passed as `undefined` and the actions
  // column is left out.
  const ajuste = aDroit(role, "stock.mouvement") || aDroit(role, "stock.inventaire");

  // Rows are grouped exactly when no sort is chosen, so `groupees` and `groupe` below must both
  // follow `tri`; otherwise the category would be shown twice or not at all.
  const colonnes = useMemo(
    () =>
      colonnesArticles({
        articles,
        ordre,
        classer,
        groupees: !tri,
        couts,
        ajuster: ajuste ? (articleId) => ouvrir({ genre: "ajuster", articleId }) : undefined,
      }),
    [articles, ordre, classer, tri, couts, ajuste, ouvrir],
  );
  // Taken from the articles that pass `estSuivi`, not from the rows on display, so neither the
  // search nor the chosen filter shortens the list of categories.
  const groupes = useMemo(() => new Set(articles.filter(estSuivi).map(classer)), [articles, classer]);
  // Use this value below rather than `vue.categorie`, which may name a group that isn't among the
  // current ones.
  const categorie = filtreEnVigueur(groupes, vue.categorie);
  // These two stay on offer even with a count of zero. The next two appear when they have
  // something to show, and `nonsuivis` also needs the `admin` right.
  const filtres: Onglet<FiltreArticles>[] = [
    { id: "tous", libelle: traduire("Tous"), compte: suivies.length },
    { id: "alerte", libelle: traduire("À réapprovisionner"), compte: aCommander.length },
  ];
  if (gere && nonSuivis.length > 0)
    filtres.push({ id: "nonsuivis", libelle: traduire("Non suivis"), compte: nonSuivis.length });
  if (archivees.length > 0)
    filtres.push({ id: "archives", libelle: traduire("Archivés"), compte: archivees.length });
  // A filter ends with the last of its articles.
  const filtre = filtres.find(({ id }) => id === vue.filtre)?.id ?? "tous";
  // Under `nonsuivis` this falls to `suivies`, but the table that would use it isn't drawn.
  const rangees = filtre === "archives" ? archivees : filtre === "alerte" ? aCommander : suivies;
  // Keys show at once, however long the list.
  const recherche = useDeferredValue(vue.recherche);
  // Works from the deferred text, so these rows may lag a moment behind the search field.
  const lignes = useMemo(
    () => chercherArticles(rangees, recherche, categorie, classer),
    [rangees, recherche, categorie, classer],
  );
  // `undefined` under a chosen sort: that order mixes categories, so headings would repeat.
  const groupe = useMemo(
    () => (tri ? undefined : ({ article }: LigneValeur) => classer(article).libelle),
    [tri, classer],
  );

  // The search field takes `vue.recherche`, not the deferred text, or typed letters would appear
  // late. The category choice is left out under `nonsuivis`, where the table isn't given a chosen
  // category.
  const outils: Outils = {
    recherche: {
      valeur: vue.recherche,
      onChange: (texte) => onVue({ recherche: texte }),
      placeholder: traduire("Nom, marque ou code-barres"),
    },
    filtre: filtre !== "tous" || categorie !== "toutes",
    filtres: (
      <>
        {filtre !== "nonsuivis" && (
          <FiltreCategorie
            valeur={categorie}
            onChange={(choisie) => onVue({ categorie: choisie })}
            groupes={groupes}
          />
        )}
        <Onglets
          libelle={traduire("Articles affichés")}
          valeur={filtre}
          onChange={filtrer}
          options={filtres}
        />
      </>
    ),
    actions: gere && (
      <MenuActions libelle={traduire("Autres ajouts")} icone={Plus} actions={autresAjouts(ouvrir)} />
    ),
  };

  // An empty table has two messages. "Rien à réapprovisionner" needs the `alerte` filter, a blank
  // search and an empty `aCommander`; if a category alone hides the rows, `AucunArticle` shows
  // instead, as there are still articles to reorder.
  return (
    <>
      <AvisStock role={role} aCommander={aCommander} onVoir={voirAlertes} ouvrir={ouvrir} />
      <ChiffresStock
        role={role}
        valeur={valeurStock(etats, debutGarde())}
        lignes={suivies}
        classer={classer}
        taux={taux}
        onVoir={voirAlertes}
      />
      <CadreCarte className="min-w-0 overflow-clip">
        {filtre === "nonsuivis" ? (
          <ProduitsNonSuivis
            produits={nonSuivis}
            categories={categories}
            recherche={recherche}
            outils={outils}
            onSuivre={(produitId) => ouvrir({ genre: "produit", produitId })}
          />
        ) : (
          <Tableau
            libelle={traduire("Articles")}
            outils={outils}
            colonnes={colonnes}
            lignes={lignes}
            cle={cle}
            groupe={groupe}
            tri={tri}
            onTri={(suivant) => onVue({ tri: suivant })}
            onOuvrir={({ article }) => ouvrir({ genre: "fiche", articleId: article._id })}
            vide={
              filtre === "alerte" && !recherche.trim() && !aCommander.length ? (
                <EtatVide
                  icone={PackageCheck}
                  titre={traduire("Rien à réapprovisionner")}
                  description={traduire("Tous les articles sont au-dessus de leur seuil d’alerte.")}
                />
              ) : (
                <AucunArticle />
              )
            }
          />
        )}
      </CadreCarte>
    </>
  );
}

/** Other ways to fill the stock, for who manages it. */
const autresAjouts = (ouvrir: ProprietesOnglet["ouvrir"]): ActionMenu[] => [
  {
    libelle: traduire("Suivre des produits existants"),
    icone: ListPlus,
    agir: () => ouvrir({ genre: "suivre" }),
  },
  { libelle: traduire("Importer"), icone: Upload, agir: () => ouvrir({ genre: "importer" }) },
  {
    libelle: traduire("Article de stock"),
    icone: PackagePlus,
    aide: traduire("Ingrédient, fourniture, emballage : compté en stock sans être vendu tel quel"),
    agir: () => ouvrir({ genre: "nouvelArticle" }),
  },
];
