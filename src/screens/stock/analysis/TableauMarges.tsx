/*
 * Shows what each followed product earned, as a table of quantity, revenue, cost and margin. The
 * rows come ready made; the work here is to describe the columns, and to hide what depends on a
 * cost that is not known. The tax setting changes the wording of the revenue column and of the
 * subtitle, not the amounts.
 */
import { Coins } from "lucide-react";
import { useMemo } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import type { MargeProduit } from "@/domain/stock/couts";
import { seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { BarreProportion } from "@/ui/charts/Repartitions";
import type { Colonne } from "@/ui/table/colonnes";
import { TableauReplie } from "@/ui/table/TableauReplie";
import { pourcentAnalyse } from "./presenterRecommandation";

/**
 * Declared outside the component, so the table receives the same function at each render.
 */
const cle = ({ produit }: MargeProduit) => produit._id;

export function TableauMarges({ marges }: { marges: readonly MargeProduit[] }) {
  const { tva } = useReglagesCourants().fiscalite;
  // Rebuilt when the rows or the tax setting change, because the bars are scaled on the rows and a
  // title depends on the tax.
  const colonnes = useMemo((): readonly Colonne<MargeProduit>[] => {
    // The longest bar stands for the largest margin in absolute value. With margins of 500 and
    // -2000 the scale is 2000, so the first fills 500 / 2000, a quarter. Starting from 1 avoids a
    // division by zero when there are no rows or each margin is 0.
    const plusGrande = marges.reduce((max, { marge }) => Math.max(max, Math.abs(marge)), 1);
    return [
      { cle: "produit", titre: traduire("Produit"), cellule: ({ produit }) => produit.nom },
      {
        cle: "vendus",
        titre: traduire("Vendus"),
        cellule: ({ qte }) => formaterNombre(qte),
        // Sorts on the number, since the cell holds formatted text.
        tri: ({ qte }) => qte,
        droite: true,
        largeur: 7,
      },
      {
        cle: "ca",
        titre: tva ? traduire("Chiffre d'affaires HT") : traduire("Chiffre d'affaires"),
        montant: ({ ca }) => ca,
        largeur: 11,
      },
      {
        cle: "cout",
        titre: traduire("Coût"),
        // An unknown cost is passed as null, so the raw `cout` does not pass for a real amount.
        montant: ({ cout, coutConnu }) => (coutConnu ? cout : null),
        largeur: 8,
      },
      {
        cle: "marge",
        titre: traduire("Marge"),
        // `marge` is the whole row here, not the amount. An unknown cost gives `false`, which
        // leaves the cell empty.
        cellule: (marge) => marge.coutConnu && <Marge {...marge} />,
        // Follows the cell: where no margin is shown, the sort gets null and not a figure that
        // nobody can see.
        tri: ({ marge, coutConnu }) => (coutConnu ? marge : null),
        droite: true,
        largeur: 8,
        carte: "valeur",
      },
      {
        cle: "part",
        titre: traduire("Part"),
        // A loss or a zero margin has no bar, as a part of the whole cannot be negative; a loss
        // still counts in the scale.
        cellule: ({ marge, coutConnu }) =>
          coutConnu && marge > 0 && <BarreProportion part={marge / plusGrande} />,
        largeur: 8,
        carte: "absente",
      },
    ];
  }, [marges, tva]);
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={Coins}
        titre={traduire("Marges des produits")}
        sousTitre={
          tva
            ? traduire(
                "Chiffre d'affaires hors taxe des produits suivis moins leur coût de revient, au coût moyen d'achat",
              )
            : traduire(
                "Chiffre d'affaires des produits suivis moins leur coût de revient, au coût moyen d'achat",
              )
        }
      />
      <TableauReplie
        libelle={traduire("Marges des produits")}
        colonnes={colonnes}
        lignes={marges}
        cle={cle}
        deplier={traduire("Afficher les {n} produits", { n: marges.length })}
        vide={
          <EtatVide
            icone={Coins}
            titre={traduire("Aucune vente de produit suivi")}
            description={traduire(
              "Les marges apparaissent dès que des produits suivis en stock sont vendus.",
            )}
          />
        }
      />
    </CadreCarte>
  );
}

/**
 * Amount and rate are coloured by separate tests: a margin of 100 is not a loss, yet its rate
 * turns to the alert colour if it lies under `margeFaible`.
 */
function Marge({ marge, taux }: MargeProduit) {
  return (
    <>
      <Montant valeur={marge} className={marge < 0 ? "text-danger" : undefined} />
      <span
        className={`block text-xs font-normal ${taux < seuilsAnalyseStock.margeFaible ? "text-alerte" : "text-encre-3"}`}
      >
        {pourcentAnalyse(taux)}
      </span>
    </>
  );
}
