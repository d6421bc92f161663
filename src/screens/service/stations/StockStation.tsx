/*
 * Shows the products of a station, or of the whole menu, with what is left of each, and lets
 * members with the right take one off sale. On each render stockStation builds the lines from the
 * local lists; they are then narrowed by category, by stock level and by search text before
 * reaching the grid. Category, level and search are local state, whereas stock and availability
 * come from the data. A switch therefore writes first, then has the local data read again, and the
 * new level comes back down through the lines. The availability page for waiters is the same
 * component without a station, sorted by urgency and without ingredients.
 */
import { PackageOpen, SearchX } from "lucide-react";
import { useState } from "react";
import { aDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { GrilleArticles } from "@/dialogs/articles/GrilleArticles";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import {
  correspondStock,
  ingredientsDe,
  type LigneStockStation,
  type NiveauStock,
  niveauxStock,
  stockStation,
  type TriStock,
} from "@/domain/service/stockStation";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { stockCourant } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte, EntetePage } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { Interrupteur } from "@/ui/forms/Interrupteur";
import { Puce } from "@/ui/forms/Puce";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useEcriture } from "@/ui/forms/useEcriture";
import { BoutonFiltres } from "@/ui/table/OutilsTableau";
import { classes } from "@/ui/theme/classes";
import { useEcranEtroit } from "@/ui/theme/ecranLarge";
import { signalerRupture } from "@/writers/orders/commandes";

/**
 * Shares its type with the category ids, being both a tab id and the initial choice, so no
 * category may have this value as its id.
 */
const TOUTES = "toutes";

type Filtre = "tous" | "alerte" | "rupture";

/**
 * Undefined stands for no restriction: the optional call then yields undefined and the callers
 * fall back to true. A product in "rupture" is not counted under "alerte", so the two filters
 * never overlap.
 */
const FILTRES: Readonly<Record<Filtre, readonly NiveauStock[] | undefined>> = {
  tous: undefined,
  alerte: ["bas", "epuise"],
  rupture: ["rupture"],
};

/**
 * Grouping key of a line. It has to match the _id of a category, since the tabs look their counts
 * up by that id.
 */
const parPrincipale = ({ principaleId }: LigneStockStation) => principaleId;

interface Proprietes {
  /** The whole menu without one. */
  station?: string;
  /**
   * Order of the lines, by category unless the caller asks otherwise.
   */
  tri?: TriStock;
  /**
   * False leaves out the card of ingredients and supplies.
   */
  ingredients?: boolean;
}

/** What is left to sell, with a switch to take a product off the menu. */
export function StockStation({ station, tri = "categorie", ingredients = true }: Proprietes) {
  const donnees = useListes();
  // What was last clicked, which may no longer have any lines; read principale for the category
  // really in force.
  const [choisie, setChoisie] = useState(TOUTES);
  const [filtre, setFiltre] = useState<Filtre>("tous");
  const [recherche, setRecherche] = useState("");
  // The scrolling ancestor is held in state and not in a ref, so that finding it after mounting
  // renders the grid again with it. It is null on the first render.
  const [defilant, setDefilant] = useState<HTMLElement | null>(null);

  const etroit = useEcranEtroit();
  const complet = usePasseComplet();
  const vue = stockStation(donnees, { station, tri, ingredients, complet });
  const parCategorie = indexer(vue.lignes, parPrincipale);
  // Falls back to all categories when the chosen one has no line left, for example after its last
  // product moved elsewhere. The choice itself stays in state, so the tab is selected again if
  // lines return.
  const principale = parCategorie.has(choisie) ? choisie : TOUTES;
  // The map has no entry for TOUTES, so the lookup gives undefined and all the lines are used.
  const siennes = parCategorie.get(principale) ?? vue.lignes;
  // Counts within the category but ignores the search and the active level, so the numbers hold
  // still while someone types. With 10 lines, of which 2 "bas", 1 "epuise" and 1 "rupture", the
  // chips read 10, 3 and 1.
  const compter = (voulu: Filtre) =>
    siennes.filter(({ niveau }) => FILTRES[voulu]?.includes(niveau) ?? true).length;
  // The const assertion keeps each id a literal; widened to string, it could not be passed to
  // setFiltre or compter.
  const filtres = [
    ["tous", traduire("Tous")],
    ["alerte", traduire("Stock bas ou épuisé")],
    ["rupture", traduire("En rupture")],
  ] as const;
  const trouvees = siennes.filter(
    (ligne) => (FILTRES[filtre]?.includes(ligne.niveau) ?? true) && correspondStock(ligne, recherche),
  );
  // For all categories the list of the view is used as it is. For a single one it is worked out
  // again from that category's lines, whatever the search or level. The test on an empty list
  // comes first so that a view without ingredients does not gain some when a tab is chosen.
  const consommes =
    principale === TOUTES || !vue.ingredients.length
      ? vue.ingredients
      : ingredientsDe(siennes, stockCourant(donnees));

  // This early return has to stay below the hooks, which React needs in the same order on every
  // render. Only a station gets the hint about categories, as an empty menu has another cause.
  if (!vue.lignes.length)
    return station === undefined ? (
      <EtatVide icone={PackageOpen} titre={traduire("Aucun produit à la carte")} />
    ) : (
      <EtatVide
        icone={PackageOpen}
        titre={traduire("Aucun produit préparé à ce poste")}
        description={traduire(
          "Les produits des catégories préparées ici s’affichent avec leur stock (Gestion › Catégories).",
        )}
      />
    );
  // With a single category the tabs would offer the same lines twice, so they appear from two on.
  // They follow the order of the category list, not that of the stock lines.
  const categories = parCategorie.size > 1 && (
    <Onglets
      className="max-sm:flex-wrap"
      libelle={traduire("Catégories")}
      valeur={principale}
      onChange={setChoisie}
      options={[
        { id: TOUTES, libelle: traduire("Toutes les catégories"), compte: vue.lignes.length },
        ...donnees.categories.flatMap(({ _id, nom }) => {
          // Undefined for a category without lines here, which flatMap then drops by way of the
          // empty array.
          const compte = parCategorie.get(_id)?.length;
          return compte ? { id: _id, libelle: nom, compte } : [];
        }),
      ]}
    />
  );
  // Built once and placed either beside the search field or, on a narrow screen, behind the filter
  // button together with the tabs.
  const niveaux = (
    <div role="group" aria-label={traduire("Filtre")} className="flex flex-wrap gap-2">
      {filtres.map(([id, libelle]) => (
        <Puce key={id} choisie={filtre === id} onClick={() => setFiltre(id)}>
          {libelle}
          <Compte nombre={compter(id)} alerte={id !== "tous"} />
        </Puce>
      ))}
    </div>
  );
  // The grid scrolls with the page, so the nearest enclosing main element is looked up from here;
  // without one the state stays null.
  return (
    <div ref={(element) => setDefilant(element?.closest("main") ?? null)} className="flex flex-col gap-3">
      {!etroit && categories}
      <div className="flex gap-2.5 sm:flex-wrap">
        {!etroit && niveaux}
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Rechercher un produit")}
          className="min-w-0 flex-1 sm:basis-56"
        />
        {etroit && (
          <BoutonFiltres filtre={filtre !== "tous" || principale !== TOUTES}>
            {categories}
            {niveaux}
          </BoutonFiltres>
        )}
      </div>
      {trouvees.length > 0 ? (
        <GrilleArticles
          nombre={trouvees.length}
          defilant={defilant}
          className="scroll-mt-24"
          carte={(rang) => {
            // The grid asks by rank, and a rank past the end of a list that has just shrunk gives
            // undefined, hence the guard.
            const ligne = trouvees[rang];
            return ligne && <CarteStock key={ligne.produit._id} ligne={ligne} />;
          }}
        />
      ) : (
        <EtatVide icone={SearchX} titre={traduire("Aucun produit ne correspond")} />
      )}
      {consommes.length > 0 && <Ingredients etats={consommes} />}
    </div>
  );
}

/**
 * Turns red only for an alert count above zero, so a level with nothing in it does not draw the
 * eye.
 */
const Compte = ({ nombre, alerte }: { nombre: number; alerte?: boolean }) => (
  <span className={classes("chiffres text-xs font-semibold", alerte && nombre > 0 && "text-danger")}>
    {nombre}
  </span>
);

/**
 * Serves both the product cards and the ingredient rows, whose statuses use the same names.
 */
const TEXTES: Readonly<Record<NiveauStock, string>> = {
  epuise: "text-danger",
  rupture: "text-danger",
  bas: "text-alerte",
  ok: "",
  attendu: "text-encre-3",
  aCompter: "text-encre-3",
  nonSuivi: "text-encre-3",
};
/**
 * Only levels that call for action get a coloured border; the others have no entry and add no
 * class.
 */
const BORDS: Partial<Record<NiveauStock, string>> = {
  epuise: "border-danger/60",
  rupture: "border-danger/60",
  bas: "border-alerte/60",
};

/**
 * Keeps no state of its own: the switch reflects the level in the line, so it settles once the
 * data has been read again.
 */
function CarteStock({ ligne }: { ligne: LigneStockStation }) {
  const { produit, categorie, reste, niveau, jauge } = ligne;
  const membre = useUtilisateur();
  const { libelle, ton, barre } = niveauxStock[niveau];
  const { ecrire } = useEcriture();
  // The switch says "on sale" while the writer expects "out", hence the negation: switching off
  // passes true. Without a signed-in member nothing is written.
  const basculer = (enVente: boolean) =>
    membre &&
    ecrire(async () => {
      // The write is awaited before the data is read again; the other way round, the card would
      // keep its former level. If the write throws, the reading is skipped.
      await signalerRupture(produit._id, !enVente, membre._id);
      await relireDonnees();
    });
  // A missing remainder shows a dash, and a missing gauge no bar at all. The gauge is a fraction:
  // 0.5 gives a width of 50%, while 0.01 and 0 both give 4%, so a sliver stays visible. A product
  // that is "epuise" still has its switch on, because only "rupture" turns it off.
  return (
    <CadreCarte className={classes("flex min-w-0 flex-col gap-2 p-3", BORDS[niveau])}>
      <div className="flex items-start gap-2.5">
        <VignetteArticle
          nom={produit.nom}
          photo={produit.photo}
          teinteDe={produit.categorieId}
          categorie={categorie}
        />
        <div className="min-w-0 flex-1">
          <p className="line-clamp-2 text-titre leading-5 font-semibold wrap-anywhere max-sm:line-clamp-3 max-sm:text-petit">
            {produit.nom}
          </p>
          <p className="truncate text-xs leading-4.5 text-encre-3">{categorie}</p>
        </div>
      </div>
      <p className={classes("chiffres mt-auto text-titre leading-5 font-semibold", TEXTES[niveau])}>
        {reste ?? "—"}
      </p>
      {jauge !== undefined && (
        <span aria-hidden="true" className="h-1.5 overflow-hidden rounded-full bg-surface-3">
          <span
            className={classes("block h-full rounded-full", barre)}
            style={{ width: `${Math.max(4, jauge * 100)}%` }}
          />
        </span>
      )}
      <div>
        <Pastille ton={ton}>{libelle}</Pastille>
      </div>
      {aDroit(membre?.role, "produit.rupture") && (
        <div className="flex items-center justify-between gap-2 border-t border-trait pt-2 text-petit text-encre-2">
          {traduire("En vente")}
          <Interrupteur
            actif={niveau !== "rupture"}
            onChange={basculer}
            libelle={traduire("{nom} disponible", { nom: produit.nom })}
          />
        </div>
      )}
    </CadreCarte>
  );
}

/**
 * An article still to be counted shows a dash instead of a figure nobody has checked. A negative
 * quantity is shown as 0, so -3 reads as none left while the status beside it still tells the
 * level.
 */
const Ingredients = ({ etats }: { etats: readonly EtatStockArticle[] }) => (
  <CadreCarte>
    <EnteteCarte
      icone={PackageOpen}
      titre={traduire("Ingrédients et fournitures")}
      sousTitre={traduire("Ce que consomment les produits préparés ici")}
    />
    <ul className="px-4">
      {etats.map(({ article, quantite, statut }) => (
        <li
          key={article._id}
          className="flex flex-wrap items-center gap-x-3 gap-y-1 border-trait py-2.5 text-sm not-first:border-t"
        >
          <span className="min-w-32 flex-1 font-medium wrap-anywhere">{article.nom}</span>
          <span className={classes("chiffres font-semibold", TEXTES[statut])}>
            {statut === "aCompter" ? "—" : quantiteAvecUnite(Math.max(0, quantite), article.unite)}
          </span>
          <Pastille ton={niveauxStock[statut].ton}>{niveauxStock[statut].libelle}</Pastille>
        </li>
      ))}
    </ul>
  </CadreCarte>
);

/** What waiters can offer. */
export const PageDisponibilites = () => (
  <div className="flex flex-col gap-4 p-4 sm:p-5 lg:px-6">
    <EntetePage
      titre={traduire("Disponibilités")}
      sousTitre={traduire(
        "Ce qui reste à proposer aux clients : ce qui finit ou est épuisé apparaît d’abord.",
      )}
    />
    <StockStation tri="urgence" ingredients={false} />
  </div>
);
