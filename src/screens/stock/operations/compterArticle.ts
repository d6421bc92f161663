import type { LigneInventaire } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { dateLigneInventaire } from "@/core/data/listes";
import { jourLocal } from "@/core/settings/dates";
import { arrondiQuantite } from "@/core/settings/nombres";
import { lotsComptes } from "@/domain/stock/lotsEnStock";
import { type EtatStockArticle, stockCourant } from "@/domain/stock/niveaux";

export const niveauArticle = (articleId: string): EtatStockArticle | undefined =>
  stockCourant(donneesLocales.getState()).get(articleId);

export const ligneComptee = (etat: EtatStockArticle, compte: number, compteLe: string): LigneInventaire => ({
  articleId: etat.article._id,
  compte: arrondiQuantite(compte),
  theorique: etat.quantite,
  cout: etat.cout,
  coutMoyen: etat.coutMoyen,
  compteLe,
  lots: lotsComptes(etat, compte, donneesLocales.getState(), jourLocal(compteLe)),
});

/** What is found of an article now, beside its level of this moment: what is sold afterwards comes off the count. */
export function compterArticle(articleId: string, compte: number | undefined): LigneInventaire | undefined {
  const etat = niveauArticle(articleId);
  return etat && compte !== undefined ? ligneComptee(etat, compte, horodatage()) : undefined;
}

/**
 * A count that is about to be recorded. One that was typed too long ago to keep its own instant is brought up to this
 * moment by what has moved since.
 */
export function compteAJour(ligne: LigneInventaire): LigneInventaire {
  const creeLe = horodatage();
  if (dateLigneInventaire({ creeLe }, ligne) !== creeLe) return ligne;
  const { articleId, compte, theorique } = ligne;
  const niveau = niveauArticle(articleId)?.quantite ?? theorique;
  return compterArticle(articleId, compte + niveau - theorique) ?? ligne;
}
