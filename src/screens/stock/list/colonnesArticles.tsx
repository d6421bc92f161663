/*
 * Defines the columns of the articles table and the cells they draw. `colonnesArticles` assembles
 * them from the rights and the view it is given: cost, margin and value need `couts`, and the
 * actions need `ajuster`. A row arrives already valued, with its article, state, product and uses;
 * the identity and level cells add the article's analysis, which they read through a hook. Most
 * columns separate what is shown from what is sorted, so that rounding and wording don't affect
 * the order.
 */
import { SlidersHorizontal } from "lucide-react";
import type { Article } from "@/core/data/documents/catalogue";
import { memoriser } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import { ETATS_STOCK, qualiteMarge } from "@/domain/stock/marges";
import { enConditionnements, uniteAccordee } from "@/domain/stock/unites";
import type { LigneValeur } from "@/domain/stock/valorisation";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import { classes } from "@/ui/theme/classes";
import { useAnalyseArticle } from "../analyseCourante";
import { JaugeStock } from "./JaugeStock";
import { type Classement, rapportAuSeuil } from "./listeArticles";

/** Articles come in their order: their rank sorts them without comparing texts again. */
const rangs = memoriser(
  (articles: readonly Article[], ordre: readonly number[]): ReadonlyMap<string, number> =>
    new Map(ordre.map((place, rang) => [articles[place]?._id ?? "", rang])),
);

interface Choix {
  articles: readonly Article[];
  /**
   * Positions in `articles`, in display order. The two must come from the same list, or ranks
   * would go to the wrong articles.
   */
  ordre: readonly number[];
  classer: Classement;
  /** The rows stand under the name of their category. */
  groupees: boolean;
  couts: boolean;
  /** Absent for who may not. */
  ajuster?: (articleId: string) => void;
}

/**
 * Columns that aren't allowed stand as `false` or `undefined` in the array, which keeps the order
 * readable in one place; the filter at the end removes them.
 */
export function colonnesArticles({
  articles,
  ordre,
  classer,
  groupees,
  couts,
  ajuster,
}: Choix): readonly Colonne<LigneValeur>[] {
  const colonnes: (Colonne<LigneValeur> | false | undefined)[] = [
    {
      cle: "article",
      titre: traduire("Article"),
      cellule: (ligne) => (
        <Identite ligne={ligne} groupe={classer(ligne.article).libelle} groupees={groupees} />
      ),
      // With `ordre` at `[2, 0, 1]`, `articles[2]` gets rank 0, `articles[0]` rank 1 and
      // `articles[1]` rank 2.
      tri: ({ article }) => rangs(articles, ordre).get(article._id),
    },
    {
      cle: "stock",
      titre: traduire("En stock"),
      cellule: (ligne) => <Niveau ligne={ligne} />,
      // Compares bare numbers whatever the unit: 500 grams rank above 3 kilos.
      tri: ({ etat }) => etat.quantite,
      droite: true,
      largeur: 10.5,
      carte: "valeur",
    },
    couts && {
      cle: "cout",
      titre: traduire("Coût unitaire"),
      // A cost of zero or less is shown as still to be filled in, not as free.
      cellule: ({ cout }) =>
        cout > 0 ? (
          <Montant valeur={Math.round(cout)} />
        ) : (
          <span className="text-alerte">{traduire("À renseigner")}</span>
        ),
      // A zero is handed over as `null`, in line with the cell, which treats it as no cost at all.
      tri: ({ cout }) => cout || null,
      droite: true,
      largeur: 8,
      carte: "absente",
    },
    {
      cle: "prix",
      titre: traduire("Prix de vente"),
      cellule: prixVente,
      // An article without a product has no price to sort by, even though its cell may say where
      // it is used.
      tri: ({ produit }) => produit?.prix,
      droite: true,
      largeur: 9.5,
      carte: "tableau",
    },
    couts && {
      cle: "marge",
      titre: traduire("Marge"),
      // `taux` is a fraction: 0.256 shows as 26 %. Red marks a loss or a rate judged `faible`.
      // Without a margin the cell stays empty.
      cellule: ({ marge }) =>
        marge && (
          <span className={marge.montant < 0 || qualiteMarge(marge.taux) === "faible" ? "text-danger" : ""}>
            {traduire("{n} %", { n: Math.round(marge.taux * 100) })}
          </span>
        ),
      // Sorts on the exact rate, so two rows that both show 26 % can still be told apart.
      tri: ({ marge }) => marge?.taux,
      droite: true,
      largeur: 6.5,
      carte: "tableau",
    },
    couts && {
      cle: "valeur",
      titre: traduire("Valeur"),
      montant: ({ etat }) => etat.valeur,
      largeur: 8.5,
      carte: "absente",
    },
    {
      cle: "statut",
      titre: traduire("Statut"),
      // An archived article shows that it is archived instead of its level, though the sort still
      // uses its ratio to the threshold.
      cellule: ({ etat, article }) =>
        article.actif ? <Statut etat={etat} /> : <Pastille>{traduire("Archivé")}</Pastille>,
      tri: rapportAuSeuil,
      largeur: 9,
      carte: "sousTitre",
    },
    ajuster && {
      cle: "actions",
      titre: traduire("Actions"),
      // An archived article gets no button, even for someone allowed to adjust.
      cellule: ({ article: { _id, nom, actif } }) =>
        actif && (
          <BoutonIcone
            icone={SlidersHorizontal}
            libelle={traduire("Ajuster le stock de {nom}", { nom })}
            onClick={() => ajuster(_id)}
          />
        ),
      largeur: 4,
      carte: "tableau",
    },
  ];
  return colonnes.filter((colonne) => !!colonne);
}

interface ProprietesIdentite extends Pick<Choix, "groupees"> {
  ligne: LigneValeur;
  groupe: string;
}

/**
 * A component rather than a plain function because it calls a hook for its own article. The
 * picture is the product's, or else the first found among the products that use the article. The
 * badge turns red for a recalled lot or one with a day or less left. The category name joins the
 * details when no heading above the rows gives it.
 */
function Identite({ ligne, groupe, groupees }: ProprietesIdentite) {
  const { article, produit, utilisations } = ligne;
  const { lot } = useAnalyseArticle(article._id);
  return (
    <IdentiteLigne
      image={
        <VignetteArticle
          nom={article.nom}
          photo={produit?.photo ?? utilisations.find(({ photo }) => photo)?.photo}
          teinteDe={produit?.categorieId ?? article.famille}
          categorie={groupe}
          className="size-8 rounded-lg"
        />
      }
      nom={article.nom}
      marques={
        lot && (
          <Pastille ton={lot.rappele || lot.jours <= 1 ? "danger" : "alerte"}>
            {formaterNombre(lot.quantite)} {echeance(lot)}
          </Pastille>
        )
      }
      detail={
        <>
          {/* A card has no column for it. */}
          {produit && <Montant valeur={produit.prix} className="hidden text-encre-2 in-data-carte:inline" />}
          <span className={classes(produit && "in-data-carte:hidden")}>
            {joindre(!groupees && groupe, produit?.marque, produit?.codeBarre)}
          </span>
        </>
      }
      eteinte={!article.actif}
    />
  );
}

/**
 * The order of the tests matters: a recall wins over any date, so a recalled lot that is also past
 * its date reads as recalled. Then -1 gives "périmé", 0 today's wording and 3 "à écouler sous 3
 * j". The text follows the quantity in the badge, hence the agreement with `quantite`.
 */
function echeance({
  quantite,
  jours,
  rappele,
}: {
  quantite: number;
  jours: number;
  rappele: boolean;
}): string {
  if (rappele) return traduirePluriel(quantite, "rappelé, à retirer", "rappelés, à retirer");
  if (jours < 0) return traduirePluriel(quantite, "périmé", "périmés");
  if (jours === 0) return traduire("à écouler aujourd'hui");
  return traduire("à écouler sous {n} j", { n: jours });
}

/**
 * `undefined` leaves the text in its inherited colour.
 */
const COULEURS_NIVEAU = {
  ok: undefined,
  bas: "text-alerte",
  epuise: "text-danger",
  aCompter: undefined,
} as const;

/**
 * A level still to be counted shows a dash, since its figure would mislead. The second line has
 * room for one fact: the packs if there are any, otherwise the days of sales left, in red from 3
 * days down.
 */
function Niveau({ ligne: { etat, article } }: { ligne: LigneValeur }) {
  const { couverture } = useAnalyseArticle(article._id);
  const lots = enConditionnements(etat.quantite, article.conditionnement);
  return (
    <>
      <span className={classes("font-semibold whitespace-nowrap", COULEURS_NIVEAU[etat.statut])}>
        {etat.statut === "aCompter" ? (
          "—"
        ) : (
          <>
            {formaterNombre(etat.quantite)}{" "}
            <span className="text-xs font-normal">{uniteAccordee(article.unite, etat.quantite)}</span>
          </>
        )}
      </span>
      {(lots || couverture !== null) && (
        <span
          className={classes(
            "block text-xs font-normal whitespace-nowrap",
            !lots && couverture !== null && couverture <= 3 ? "text-danger" : "text-encre-3",
          )}
        >
          {lots ?? joursDeVentes(couverture ?? 0)}
        </span>
      )}
    </>
  );
}

/**
 * Rounded down so as not to promise too much: 2.9 reads as 2 days, and 0.4 as less than one.
 */
const joursDeVentes = (couverture: number): string =>
  couverture < 1
    ? traduire("moins d’un jour de ventes")
    : traduirePluriel(Math.floor(couverture), "≈ {n} jour de ventes", "≈ {n} jours de ventes");

/**
 * Three cases: a product shows its price, an ingredient the number of products using it, and an
 * article with neither gives `false`, which React draws as nothing.
 */
function prixVente({ produit, utilisations }: LigneValeur) {
  if (produit) return <Montant valeur={produit.prix} />;
  return (
    utilisations.length > 0 && (
      <span className="text-xs text-encre-3">
        {traduirePluriel(utilisations.length, "Ingrédient · {n} produit", "Ingrédient · {n} produits")}
      </span>
    )
  );
}

/**
 * On a card, a status of `ok` is hidden so that the ones needing attention stand out. The gauge
 * and threshold disappear on narrow screens, leaving the badge.
 */
function Statut({ etat }: Pick<LigneValeur, "etat">) {
  const { libelle, ton } = ETATS_STOCK[etat.statut];
  return (
    <span
      className={classes(
        "inline-block max-w-full sm:min-w-28",
        etat.statut === "ok" && "in-data-carte:hidden",
      )}
    >
      <Pastille ton={ton} point className="h-4.5">
        {libelle}
      </Pastille>
      <span className="flex items-center gap-2 text-xs leading-4 whitespace-nowrap text-encre-3 max-sm:hidden">
        <JaugeStock etat={etat} className="min-w-6 flex-1" />
        {traduire("Seuil : {n}", { n: formaterNombre(etat.article.seuil) })}
      </span>
    </span>
  );
}
