/*
 * Shows the articles sold, grouped by category, with quantities and amounts. The table does the
 * grouping from the key and category functions given to it, and the amount column supplies the
 * sum. The subtitle compares the articles with the sales figure used elsewhere in the report, and
 * explains the gap when they differ.
 */
import { ShoppingBasket } from "lucide-react";
import { sommeChamp } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { texteQuantiteArticle } from "@/domain/catalogue/articleCompte";
import type { ArticleVendu } from "@/domain/reports/articlesVendus";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

const cle = (article: ArticleVendu) => article.cle;
const categorie = (article: ArticleVendu) => article.categorie;

/**
 * No cell needs anything beyond its article, so the columns are built once, when the module loads,
 * and keep the same reference at each render.
 */
const COLONNES: readonly Colonne<ArticleVendu>[] = [
  {
    cle: "article",
    titre: traduire("Article"),
    cellule: ({ nom, diluant }) => (
      <span className="flex flex-wrap items-center gap-x-2">
        {nom}
        {diluant && <Pastille>{traduire("Diluant compris")}</Pastille>}
      </span>
    ),
  },
  {
    cle: "quantite",
    titre: traduire("Quantité"),
    cellule: texteQuantiteArticle,
    droite: true,
    largeur: 7,
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    // A mixer served with a bottle shows "compris" in place of an amount.
    cellule: ({ total, diluant }) =>
      diluant ? <span className="text-encre-3">{traduire("compris")}</span> : <Montant valeur={total} />,
    droite: true,
    largeur: 9,
    carte: "valeur",
    // Adds up `total` for the articles it is given, including mixers, whose own amount is hidden
    // in the rows.
    total: (articles) => <Montant valeur={sommeChamp(articles, "total")} />,
  },
];

interface Proprietes {
  /**
   * Their totals are summed for the subtitle. With articles at 12 000 and `ventes` at 11 500, the
   * note about discounts and open sales appears; with equal figures it is left out.
   */
  articles: readonly ArticleVendu[];
  /** What the other figures tell of the sales. */
  ventes: number;
  /** Quantity of mixers served with bottles. */
  diluants: number;
}

/** What was sold, by category with its total. */
export const VentesParArticle = ({ articles, ventes, diluants }: Proprietes) => (
  <CadreCarte className="min-w-0 overflow-clip">
    <EnteteCarte
      icone={ShoppingBasket}
      titre={traduire("Récapitulatif des ventes")}
      sousTitre={joindre(
        traduire("Par article¦ventes"),
        sommeChamp(articles, "total") !== ventes &&
          traduire("avant remises, ventes encore ouvertes comprises"),
        diluants > 0 && traduirePluriel(diluants, "{n} diluant compris", "{n} diluants compris"),
      )}
    />
    <Tableau
      libelle={traduire("Récapitulatif des ventes")}
      colonnes={COLONNES}
      lignes={articles}
      cle={cle}
      groupe={categorie}
      vide={<EtatVide icone={ShoppingBasket} titre={traduire("Aucune vente")} />}
    />
  </CadreCarte>
);
