import type { Article } from "@/core/data/documents/catalogue";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import type { FicheArticle } from "@/domain/catalogue/gestion/articles";
import { articleSaisi, type SaisieArticle } from "@/domain/stock/articleSaisi";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import type { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerArticleGestion } from "@/writers/catalogue/gestionCatalogue";
import { enregistrerStockInitial } from "@/writers/stock/inventaires";

/** What the forms of a stock article know besides what is typed. */
export interface ContexteArticle {
  /** The one that is changed. */
  article: Article | undefined;
  /** What the form showed first. */
  avant: SaisieArticle;
  ecrites: FichesEcrites;
  /** Of the try: what can be written only once takes its id from it. */
  cle: string;
}

/** What nobody changed in the form stays as it is stored, though another device may have changed it meanwhile. */
export async function ecrireArticle(
  saisie: SaisieArticle,
  { article, avant, ecrites }: ContexteArticle,
): Promise<FicheArticle & { _id: string }> {
  const decrire = (une: SaisieArticle) => articleSaisi(une, article, avant.cout);
  return ecrites.ecrire("articles", decrire(saisie), enregistrerArticleGestion, {
    avant: article && decrire(avant),
  });
}

/** The first count of a new article, when its quantity is known; gives it in words. */
export async function compterNouvelArticle(
  { _id: articleId, unite, cout }: FicheArticle & { _id: string },
  compte: number | undefined,
  { article, cle }: ContexteArticle,
): Promise<string | undefined> {
  if (article || compte === undefined) return undefined;
  await enregistrerStockInitial([{ articleId, compte, cout }], auteurCourant(), `inventaire:${cle}`);
  return traduire("{quantite} en stock", { quantite: quantiteAvecUnite(compte, unite) });
}

export async function enregistrerArticleStock(saisie: SaisieArticle, contexte: ContexteArticle) {
  const fiche = await ecrireArticle(saisie, contexte);
  return { fiche, enStock: await compterNouvelArticle(fiche, saisie.stock, contexte) };
}
