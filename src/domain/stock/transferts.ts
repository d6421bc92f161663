import type { Collections } from "@/core/data/documents/collections";
import type { TransfertStock } from "@/core/data/documents/stock";
import { memoriserListes, trierParDate } from "@/core/data/listes";

/** By which the arrival of a transfer names it. */
export const cleTransfert = ({ _id }: Pick<TransfertStock, "_id">): string =>
  _id.slice("transfert_stock:".length);

/** What other establishments sent and nobody has received here, oldest first: a selector of the store. */
export const transfertsAttendus: (donnees: Collections) => readonly TransfertStock[] = memoriserListes(
  ({ transfertsStock, mouvements }) => {
    if (!transfertsStock.length) return transfertsStock;
    const recus = new Set(
      mouvements.flatMap(({ nature, transfertId }) => (nature === "arrivee" && transfertId) || []),
    );
    return trierParDate(transfertsStock.filter((transfert) => !recus.has(cleTransfert(transfert))));
  },
);
