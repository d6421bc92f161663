import { useStore } from "zustand";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { codesDuProduit } from "@/domain/catalogue/codesBarres";
import { classementArticleStock, produitUnitaireDeArticle } from "@/domain/stock/marges";
import { SaisieChoix } from "@/ui/forms/SaisieProposee";

export const articlesActifs = memoriser((articles: readonly Article[]): readonly Article[] =>
  articles.filter(({ actif }) => actif),
);

/** One list for all the lines of a form. A reader finds an article by the code of what is sold of it. */
const propositionsArticles = memoriser(
  (
    articles: readonly Article[],
    produits: readonly Produit[],
    classer: ReturnType<typeof classementArticleStock>,
  ) =>
    articles.map((article) => {
      const produit = produitUnitaireDeArticle(article._id, produits);
      return {
        id: article._id,
        libelle: article.nom,
        detail: classer(article).libelle,
        codes: produit && codesDuProduit(produit).join(" "),
      };
    }),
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
