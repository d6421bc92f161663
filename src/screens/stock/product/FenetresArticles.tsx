/*
 * Adapts the shared entry forms for products and articles to the windows of the stock screen.
 * Links that lead on from the product form become calls to ouvrir with the kind of window and,
 * where needed, the article's id.
 */
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { FenetreSaisieArticle } from "@/dialogs/articles/FenetreSaisieArticle";
import { FenetreSaisieProduitStock } from "@/dialogs/products/FenetreSaisieProduitStock";
import type { SuiteFenetre } from "../fenetres";

interface Ouverture extends SuiteFenetre {
  articleId?: string;
  produitId?: string;
  categorieId?: string;
}

/** The forms of products and articles, with the ways that lead on from them. */
export const FenetreProduitStock = ({ ouvrir, ...ouverture }: Ouverture) => (
  <FenetreSaisieProduitStock
    {...ouverture}
    onAutreType={() => ouvrir({ genre: "nouvelArticle" })}
    onAjuster={(articleId) => ouvrir({ genre: "ajuster", articleId })}
    onReglages={(articleId) => ouvrir({ genre: "modifier", articleId })}
  />
);

export const FenetreNouvelArticle = ({ onFermer }: SuiteFenetre) => (
  <FenetreSaisieArticle onFermer={onFermer} />
);

/**
 * These are starting values of a new article, not an article to modify, so they go in as initiale.
 */
export const FenetreNouvelEmballage = ({ onFermer }: SuiteFenetre) => (
  <FenetreSaisieArticle
    initiale={{ famille: traduire("Emballages"), unite: "bouteille", consigne: true }}
    onFermer={onFermer}
  />
);

/**
 * An id that matches no article draws nothing. The selector returns the article rather than the
 * index, so the store compares the document itself between updates.
 */
export function FenetreModifierArticle({ articleId = "", onFermer }: Ouverture) {
  const article = useStore(donneesLocales, ({ articles }) => indexerParId(articles).get(articleId));
  return article && <FenetreSaisieArticle article={article} onFermer={onFermer} />;
}
