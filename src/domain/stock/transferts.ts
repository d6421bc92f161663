import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { TransfertStock } from "@/core/data/documents/stock";
import { memoriserListes, trierParDate } from "@/core/data/listes";

/** What other establishments sent and nobody has received here, oldest first: a selector of the store. */
export const transfertsAttendus: (donnees: Collections) => readonly TransfertStock[] = memoriserListes(
  ({ transfertsStock, mouvements }) => {
    if (!transfertsStock.length) return transfertsStock;
    const recus = new Set(
      mouvements.flatMap(({ nature, transfertId }) => (nature === "arrivee" && transfertId) || []),
    );
    return trierParDate(transfertsStock.filter(({ _id }) => !recus.has(cleId(_id))));
  },
);
