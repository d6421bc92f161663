/*
 * Draws one line of a purchase and the column titles that stand above such lines. The parent owns
 * the line: the fields report changes through onArticle and changer, and the parent passes back
 * the line with lue, its quantity and total. The price is typed for the unit or the pack in use
 * but stored in cout for one unit, so it is converted in both directions. Titles and lines take
 * their widths from the same colonnes, which keeps them aligned.
 */
import { Trash2 } from "lucide-react";
import { type ReactNode, useMemo } from "react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { articlesActifs, ChoixArticleStock } from "@/dialogs/articles/ChoixArticleStock";
import { type LigneAchat, prixAffiche, unitesParPrix } from "@/domain/purchasing/lignesAchat";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";

/** On a wide screen a line is one row of a table, whose columns are these; else its fields stand two by two. */
const colonnes = (couts: boolean) =>
  classes(
    "grid grid-cols-2 gap-2 lg:items-center",
    couts
      ? "lg:grid-cols-[minmax(0,1fr)_6rem_9.5rem_9rem_7rem_2.5rem]"
      : "lg:grid-cols-[minmax(0,1fr)_7rem_10rem_9rem_2.5rem]",
  );

/**
 * With costs there are five titles for six columns, without them four for five: the last column
 * belongs to the button that removes the line. A new column has to be added to colonnes, here and
 * in ChampsAchat alike.
 */
export const TitresAchat = ({ couts, prix }: { couts: boolean; prix: string }) => (
  <div aria-hidden="true" className={classes(colonnes(couts), "pb-2 text-xs text-encre-3 max-lg:hidden")}>
    <span>{traduire("Article")}</span>
    <span>{traduire("Quantité")}</span>
    <span>{traduire("Par¦unité")}</span>
    {couts && <span>{prix}</span>}
    <span className="text-right">{traduire("Total")}</span>
  </div>
);

/** Those in use, and the one that a line names although it was archived since. */
function useArticlesOfferts(nomme: Article | undefined): readonly Article[] {
  // Zustand compares results by identity, so articlesActifs needs to return the same array as long
  // as articles is the same; a new array each time would count as a change.
  const actifs = useStore(donneesLocales, ({ articles }) => articlesActifs(articles));
  // Without the archived article, the choice would have no entry for the id that the line holds.
  // An active one is in the list already and isn't added again.
  return useMemo(() => (nomme && !nomme.actif ? [...actifs, nomme] : actifs), [actifs, nomme]);
}

interface Proprietes {
  ligne: LigneAchat;
  article: Article | undefined;
  /**
   * When false, the price field and its title are left out, and the last cell shows the quantity
   * instead of an amount.
   */
  couts: boolean;
  /** What the line comes to, once it can be read. */
  lue: { quantite: number; total: number } | undefined;
  libelleQuantite: string;
  /** In place of the field: what is counted otherwise. */
  quantite?: ReactNode;
  /** Under the article. */
  detail?: ReactNode;
  onArticle: (articleId: string) => void;
  changer: (changement: Partial<LigneAchat>) => void;
  /** None for the only line. */
  onRetirer?: () => void;
}

/** The fields that an order and a delivery have in common: what, how much, at which price. */
export function ChampsAchat({
  ligne,
  article,
  couts,
  lue,
  libelleQuantite,
  quantite,
  detail,
  onArticle,
  changer,
  onRetirer,
}: Proprietes) {
  const articles = useArticlesOfferts(article);
  // The number of units that one typed price covers. If it is 12, a price of 6000 is stored as a
  // cout of 500. A price of 0 becomes undefined, which means no price given, not goods for free.
  const unites = unitesParPrix(ligne, article);
  // The total cell shows an amount only if costs are visible and the total is above 0, else the
  // quantity with its unit, and a dash while the line can't be read or has no article. The remove
  // button is drawn twice, and the classes show one at a time: within the total cell on narrow
  // screens, in a column of its own on wide ones.
  return (
    <div className={colonnes(couts)}>
      <div className="max-lg:col-span-2">
        <ChoixArticleStock articles={articles} valeur={ligne.articleId} onChange={onArticle} />
        {detail && <p className="mt-1 text-xs text-encre-3">{detail}</p>}
      </div>
      {quantite ?? (
        <SaisieDecimale
          aria-label={libelleQuantite}
          placeholder={traduire("Quantité")}
          valeur={ligne.quantite}
          onChange={(saisie) => changer({ quantite: saisie })}
        />
      )}
      <ChoixUnite article={article} parLot={ligne.parLot} onChange={(parLot) => changer({ parLot })} />
      {couts && (
        <SaisieSomme
          aria-label={traduire("Prix d’achat de {nom}", { nom: article?.nom ?? "" })}
          placeholder={traduire("Prix")}
          valeur={prixAffiche(ligne, article)}
          onChange={(prix) => changer({ cout: prix / unites || undefined })}
        />
      )}
      <div
        className={classes(
          "chiffres flex items-center justify-end text-petit font-semibold",
          !couts && "max-lg:col-span-2",
        )}
      >
        {lue && article
          ? couts && lue.total > 0
            ? formaterMontant(lue.total)
            : quantiteAvecUnite(lue.quantite, article.unite)
          : "—"}
        <BoutonRetirer onRetirer={onRetirer} className="lg:hidden" />
      </div>
      <BoutonRetirer onRetirer={onRetirer} className="max-lg:hidden" />
    </div>
  );
}

/**
 * Without onRetirer the button is disabled but keeps its place, so the columns of a single line
 * don't shift.
 */
const BoutonRetirer = ({ onRetirer, className }: Pick<Proprietes, "onRetirer"> & { className: string }) => (
  <BoutonIcone
    icone={Trash2}
    libelle={traduire("Retirer la ligne")}
    disabled={!onRetirer}
    onClick={onRetirer}
    className={className}
  />
);

interface ProprietesUnite {
  article: Article | undefined;
  parLot: boolean;
  /**
   * Passes true for packs and false for units. ChampsAchat hands on parLot alone, without
   * converting the quantity typed so far.
   */
  onChange: (parLot: boolean) => void;
}

/** Units, or the packs that the article is bought by. */
function ChoixUnite({ article, parLot, onChange }: ProprietesUnite) {
  // The empty object lets this work before an article is chosen; the pack option is then left out
  // and the list disabled. An article with a serie can't switch either, even if it has a pack.
  const { conditionnement } = article ?? {};
  return (
    <ListeDeroulante
      aria-label={traduire("Unité de la quantité")}
      disabled={!conditionnement || !!article?.serie}
      value={parLot ? "lot" : "unite"}
      onChange={({ target }) => onChange(target.value === "lot")}
    >
      <option value="unite">{article ? uniteAccordee(article.unite, 2) : traduire("unités")}</option>
      {conditionnement && (
        <option value="lot">
          {traduire("{lot} de {n}", {
            lot: uniteAccordee(conditionnement.nom, 2),
            n: conditionnement.quantite,
          })}
        </option>
      )}
    </ListeDeroulante>
  );
}
