/*
 * Turns one ordered article into the line documents to store: a main line, then one sub-line for
 * each entry of `servis`. What they share comes from the context, and sub-lines take their id and
 * `parentId` from the main line, so that one has to be built first. Optional fields are written
 * only when they hold something.
 */
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { compositionMultipliee } from "@/domain/catalogue/options";

export interface ContexteEnvoi {
  commandeId: string;
  tableId: string;
  parId: IdPersonne;
  /** One instant for the whole send: lines that share it form one ticket at the station. */
  creeLe: string;
  /**
   * Called once per article, for the main line; the ids of sub-lines derive from its result.
   */
  idLigne: () => string;
}

/** Id of the line at a rank, from 0, under the id of what it belongs to. */
export const idLigneRang = <P extends string>(prefixe: P, rang: number): `${P}:${string}` =>
  `${prefixe}:${String(rang + 1).padStart(2, "0")}`;

/** The line of an article, followed by a sub-line for each product served with it. */
export function construireLignes(article: ArticleCommande, contexte: ContexteEnvoi): Ligne[] {
  const { idLigne, commandeId, tableId, parId, creeLe } = contexte;
  const communs = { type: "ligne", commandeId, tableId, parId, creeLe } as const;
  const { produitId, nom, prix, qte, station, poids, mesure, options, promoLot, series, garantie } = article;
  const { promotion, niveau, unite, intervenantId, forfait, autoriseParId, rattacheA, diluant } = article;
  // A note made of spaces alone becomes empty here, and the spread below then drops it.
  const note = article.note?.trim();
  const conso = compositionMultipliee(article.composition, poids ?? qte);
  const principale: Ligne = {
    ...communs,
    _id: idLigne(),
    produitId,
    nom,
    prix,
    qte,
    station,
    ...(note && { note }),
    ...(conso && { conso }),
    ...(poids && { poids }),
    ...(mesure && { mesure }),
    ...(options?.length && { options }),
    ...(article.formule && { formule: true }),
    ...(promotion && { promotion }),
    ...(promoLot?.length && { promoLot }),
    ...(niveau && { niveau }),
    ...(unite && { unite }),
    ...(intervenantId && { intervenantId }),
    ...(forfait && { forfait }),
    ...(series?.length && { series }),
    ...(garantie && { garantie }),
    ...(autoriseParId && { autoriseParId }),
    ...(rattacheA && { parentId: rattacheA }),
    ...(diluant && { diluant }),
  };
  const servies = (article.servis ?? []).map((servi, i): Ligne => {
    // A quantity given for the served product is a total, not multiplied by `qte`; without one it
    // follows the article, so 2 menus bring 2 of it.
    const quantite = servi.qte ?? qte;
    const consoServie = compositionMultipliee(servi.composition, quantite);
    return {
      ...communs,
      _id: idLigneRang(principale._id, i),
      produitId: servi.produitId,
      nom: servi.nom,
      prix: 0,
      qte: quantite,
      station: servi.station,
      ...(consoServie && { conso: consoServie }),
      parentId: principale._id,
      ...(servi.diluant && { diluant: servi.diluant }),
    };
  });
  return [principale, ...servies];
}
