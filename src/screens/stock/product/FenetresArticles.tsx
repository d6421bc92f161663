import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { EditeurArticleStock } from "@/dialogs/articles/EditeurArticleStock";
import type { SuiteFenetre } from "../fenetres";
import { FormulaireProduitStock } from "./FormulaireProduitStock";

interface Ouverture extends SuiteFenetre {
  articleId?: string;
  produitId?: string;
  categorieId?: string;
}

/** The forms of products and articles, with the ways that lead on from them. */
export const ProduitStock = ({ ouvrir, ...ouverture }: Ouverture) => (
  <FormulaireProduitStock
    {...ouverture}
    onAutreType={() => ouvrir({ genre: "nouvelArticle" })}
    onAjuster={(articleId) => ouvrir({ genre: "ajuster", articleId })}
    onReglages={(articleId) => ouvrir({ genre: "modifier", articleId })}
  />
);

export const NouvelArticle = ({ onFermer }: SuiteFenetre) => <EditeurArticleStock onFermer={onFermer} />;

export const NouvelEmballage = ({ onFermer }: SuiteFenetre) => (
  <EditeurArticleStock
    initiale={{ famille: traduire("Emballages"), unite: "bouteille", consigne: true }}
    onFermer={onFermer}
  />
);

export function ModifierArticle({ articleId = "", onFermer }: Ouverture) {
  const article = useStore(donneesLocales, ({ articles }) => indexerParId(articles).get(articleId));
  return article && <EditeurArticleStock article={article} onFermer={onFermer} />;
}
