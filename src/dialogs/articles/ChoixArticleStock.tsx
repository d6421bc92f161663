import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { classementArticleStock } from "@/domain/stock/marges";
import { SaisieChoix } from "@/ui/forms/SaisieChoix";

export const articlesActifs = memoriser((articles: readonly Article[]): readonly Article[] =>
  articles.filter(({ actif }) => actif),
);

/** One list for all the lines of a form. */
const propositionsArticles = memoriser(
  (articles: readonly Article[], classer: ReturnType<typeof classementArticleStock>) =>
    articles.map((article) => ({
      id: article._id,
      libelle: article.nom,
      detail: classer(article).libelle,
    })),
);

interface Proprietes {
  /** Those to offer. Keep the same array. */
  articles: readonly Article[];
  valeur: string;
  onChange: (id: string) => void;
  libelle?: string;
  placeholder?: string;
}

export function ChoixArticleStock({
  articles,
  libelle = traduire("Article de stock"),
  placeholder = traduire("Choisir un article…"),
  ...reste
}: Proprietes) {
  const classer = useStore(donneesLocales, classementArticleStock);
  return (
    <SaisieChoix
      {...reste}
      aria-label={libelle}
      placeholder={placeholder}
      propositions={propositionsArticles(articles, classer)}
    />
  );
}
