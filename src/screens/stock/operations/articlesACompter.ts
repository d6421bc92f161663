import type { Collections } from "@/core/data/documents/collections";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { sansAccents } from "@/core/settings/textes";
import type { GroupeCategorie } from "@/domain/catalogue/categories";
import { classementArticleStock } from "@/domain/stock/marges";
import { type EtatStockArticle, stockCourant } from "@/domain/stock/niveaux";

export interface ArticleACompter {
  etat: EtatStockArticle;
  groupe: GroupeCategorie;
  /** What a search looks through. */
  texte: string;
}

/** The active articles as one walks along the shelves: by category, then by name as the store has them. */
export function articlesACompter(donnees: Collections): readonly ArticleACompter[] {
  const classer = classementArticleStock(donnees);
  return [...stockCourant(donnees).values()]
    .filter(({ article }) => article.actif)
    .map((etat) => ({ etat, groupe: classer(etat.article), texte: sansAccents(etat.article.nom) }))
    .sort(
      ({ groupe: a }, { groupe: b }) =>
        a.rang - b.rang || (a.cle === b.cle ? 0 : comparerFrancais(a.libelle, b.libelle)),
    );
}
