/*
 * Shows a stock level as a column of figures: the starting quantity, the signed changes since,
 * then the resulting level. That last figure is read from etat rather than added up here, so the
 * rows must follow the same signs as the calculation behind it.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { formaterNombre } from "@/core/settings/nombres";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { quantiteSignee } from "../log/journalStock";

/** How the level follows from the last count. */
export function CalculStock({ etat }: { etat: EtatStockArticle }) {
  const { article, reference, entrees, ventes, vides, pertes, sorties, quantite } = etat;
  const date = formaterDate(reference.date, { day: "numeric", month: "long" });
  // A returnable packaging grows with the empties that sales leave, whereas another article
  // shrinks with its sales. Starting from 30, with 24 received, 10 sold and 1 lost, the rows read
  // 24, -10 and -1 and lead to 43. The row for returns and transfers becomes false when nothing
  // went out, and the rendering skips it. Labels also serve as React keys, so they must differ
  // within a list.
  const rangees: readonly (readonly [string, number] | false)[] = article.consigne
    ? [
        [traduire("Vides laissés par les ventes"), vides],
        [traduire("Reçus et repris"), entrees],
        [traduire("Rendus ou emportés en consigne"), -sorties],
        [traduire("Casse et pertes"), -pertes],
      ]
    : [
        [traduire("Réceptions"), entrees],
        [traduire("Ventes"), -ventes],
        [traduire("Pertes"), -pertes],
        sorties !== 0 && [traduire("Retours au fournisseur et transferts"), -sorties],
      ];
  return (
    <dl className="chiffres">
      <LigneInfo
        libelle={
          reference.inventaire
            ? traduire("Compté le {date}", { date })
            : traduire("Création le {date}", { date })
        }
        valeur={formaterNombre(reference.quantite)}
      />
      {rangees.map(
        (rangee) =>
          rangee && <LigneInfo key={rangee[0]} libelle={rangee[0]} valeur={quantiteSignee(rangee[1])} />,
      )}
      <div className="mt-1 flex justify-between gap-4 border-t border-trait pt-2.5 font-semibold">
        <dt>{traduire("Stock théorique")}</dt>
        <dd>{quantiteAvecUnite(quantite, article.unite)}</dd>
      </div>
    </dl>
  );
}
