import type { LigneInventaire } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { arrondiQuantite } from "@/core/settings/nombres";
import { type EtatStockArticle, stockCourant } from "@/domain/stock/niveaux";

export const ligneComptee = (
  { article, quantite, cout, coutMoyen }: EtatStockArticle,
  compte: number,
  compteLe: string,
): LigneInventaire => ({
  articleId: article._id,
  compte: arrondiQuantite(compte),
  theorique: quantite,
  cout,
  coutMoyen,
  compteLe,
});

/** What is found of an article now, beside its level of this moment: what is sold afterwards comes off the count. */
export function compterArticle(articleId: string, compte: number | undefined): LigneInventaire | undefined {
  const etat = stockCourant(donneesLocales.getState()).get(articleId);
  return etat && compte !== undefined ? ligneComptee(etat, compte, horodatage()) : undefined;
}
