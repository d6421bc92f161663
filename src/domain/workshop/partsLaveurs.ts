/*
 * Works out what is still owed to each washer, from the washes collected since an instant and the
 * expenses paid out to them since that same instant. A washer without a wash in that time has no
 * entry, even if money was paid out.
 */
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { grouper, sommeDe, sommeMontants } from "@/core/data/listes";
import type { EtatTravail } from "./travaux";

export interface PartLaveur {
  laveurId: string;
  lavages: number;
  total: number;
  part: number;
  verse: number;
  reste: number;
}

/** What those who washed since the beginning of the day earned by it. `pourcent`: their share of each wash. */
export function partsLaveurs(
  travaux: readonly EtatTravail[],
  mouvements: readonly MouvementCaisse[],
  depuis: string,
  pourcent: number,
): PartLaveur[] {
  const laves = travaux.filter(({ lavage, retireLe = "" }) => lavage && retireLe >= depuis);
  return [...grouper(laves, ({ technicienId }) => technicienId)].map(([laveurId, siens]) => {
    const total = sommeDe(siens, (travail) => travail.total);
    // Rounded once, on the sum: 3,000 at 30 percent gives 900.
    const part = Math.round((total * pourcent) / 100);
    const verse = sommeMontants(
      mouvements.filter(
        ({ intervenantId, nature, creeLe }) =>
          intervenantId === laveurId && nature === "depense" && creeLe >= depuis,
      ),
    );
    // Someone paid 1,000 for a share of 900 is owed 0, not −100.
    return { laveurId, lavages: siens.length, total, part, verse, reste: Math.max(0, part - verse) };
  });
}
