import type { Balle, FinBalle } from "@/core/data/documents/stock";
import { indexer, plusRecent } from "@/core/data/listes";

/** The bale of second-hand clothing whose pieces a category sells now: its newest one without a closing. */
export const balleOuverte = (
  balles: readonly Balle[],
  finsBalles: readonly FinBalle[],
  categorieId: string,
): Balle | undefined => {
  const fermees = indexer(finsBalles, "balleId");
  return plusRecent(
    (indexer(balles, "categorieId").get(categorieId) ?? []).filter(({ _id }) => !fermees.has(_id)),
  );
};
