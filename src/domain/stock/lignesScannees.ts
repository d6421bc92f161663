import type { Article } from "@/core/data/documents/catalogue";
import { arrondiQuantite } from "@/core/settings/nombres";

/** A line of a form that lists articles. */
interface Ligne {
  articleId: string;
  quantite?: number;
  /** The quantity counts packs. */
  parLot?: boolean;
}

/** The line with so many pieces more: in packs while they are whole. Devices are counted by their numbers. */
export function ajouterPieces<L extends Ligne>(ligne: L, article: Article | undefined, pieces: number): L {
  if (article?.serie) return ligne;
  const taille = (ligne.parLot && article?.conditionnement?.quantite) || 1;
  const total = arrondiQuantite((ligne.quantite ?? 0) * taille + pieces);
  const entiers = total % taille === 0;
  return { ...ligne, quantite: entiers ? total / taille : total, ...(taille > 1 && { parLot: entiers }) };
}
