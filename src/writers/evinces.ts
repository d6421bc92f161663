import { ajoutsDepuis } from "@/core/data/ajouts";
import type { DocumentBase } from "@/core/data/documents/commun";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";

/**
 * What this device wrote under ids at which replication keeps another device's document: both were out of touch.
 * `avant`, `apres`: a list of the store before and after a change; `champ` tells the two documents apart.
 */
export function evinces<D extends DocumentBase>(
  avant: readonly D[],
  apres: readonly D[],
  champ: keyof D,
): readonly D[] {
  if (ajoutsDepuis(avant, apres)) return [];
  const gardes = indexerParId(apres);
  return avant.filter((document) => {
    const garde = gardes.get(document._id);
    return garde && garde[champ] !== document[champ] && document.appareil === nomAppareil();
  });
}
