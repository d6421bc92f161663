/*
 * Lets a stock article be chosen from a list that also carries the barcodes of the products sold
 * from it. Products are turned into codes per article, then joined with the articles into
 * propositions. These steps are memoised on their arguments, so the lines of a form share one list
 * as long as they pass the same array.
 */
import { useStore } from "zustand";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { codesDuProduit, vendArticleSeul } from "@/domain/catalogue/codesBarres";
import { classementArticleStock } from "@/domain/stock/marges";
import { SaisieChoix } from "@/ui/forms/SaisieProposee";

/**
 * Memoised so that the filtered array stays the same between renders, as `articles` below
 * requires.
 */
export const articlesActifs = memoriser((articles: readonly Article[]): readonly Article[] =>
  articles.filter(({ actif }) => actif),
);

/** What a reader types for an article: the codes of what is sold of it. */
export const codesParArticle = memoriser((produits: readonly Produit[]): ReadonlyMap<string, string> => {
  const codes = new Map<string, string>();
  for (const produit of produits) {
    // Only the first ingredient is looked at, and the product counts only if `vendArticleSeul`
    // accepts it. A product without composition is skipped.
    const [ingredient] = produit.composition ?? [];
    if (!ingredient || !vendArticleSeul(produit)) continue;
    const { articleId } = ingredient;
    for (const code of codesDuProduit(produit)) {
      const connus = codes.get(articleId);
      // Codes add up in one text, separated by spaces: two products of the same article with "111"
      // and "222" give "111 222".
      codes.set(articleId, connus ? `${connus} ${code}` : code);
    }
  }
  return codes;
});

/** One list for all the lines of a form. */
const propositionsArticles = memoriser(
  (
    articles: readonly Article[],
    produits: readonly Produit[],
    classer: ReturnType<typeof classementArticleStock>,
  ) =>
    articles.map((article) => ({
      id: article._id,
      libelle: article.nom,
      detail: classer(article).libelle,
      codes: codesParArticle(produits).get(article._id),
    })),
);

interface Proprietes {
  /** Those to offer. Keep the same array. */
  articles: readonly Article[];
  valeur: string;
  onChange: (id: string) => void;
  libelle?: string;
  placeholder?: string;
  autoFocus?: boolean;
}

export function ChoixArticleStock({
  articles,
  libelle = traduire("Article de stock"),
  placeholder = traduire("Choisir un article…"),
  ...reste
}: Proprietes) {
  // The selector's result is a function, and part of what the list is memoised on.
  const classer = useStore(donneesLocales, classementArticleStock);
  const produits = useStore(donneesLocales, (donnees) => donnees.produits);
  return (
    <SaisieChoix
      {...reste}
      aria-label={libelle}
      placeholder={placeholder}
      propositions={propositionsArticles(articles, produits, classer)}
    />
  );
}
