/*
 * Shows how fast each article leaves the stock and how long the rest will last, the most urgent
 * first. The analyses feed two memoised results: the rows sorted by days of stock, and the ABC
 * class of each article, looked up by id when its cell is drawn. Cells return `false` or null
 * where there is nothing to say, which leaves them blank. Opening a row passes the article's id to
 * the caller.
 */
import { RefreshCw } from "lucide-react";
import { useMemo } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import type { AnalyseArticle, Rotation } from "@/domain/stock/rotation";
import { quantiteEnStock } from "@/domain/stock/unites";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { TableauReplie } from "@/ui/table/TableauReplie";
import type { Ton } from "@/ui/theme/classes";
import { TONS_ABC } from "./CartesVentes";
import { dateAnalyseStock, texteCouverture } from "./presenterRecommandation";
import { classerVentes } from "./syntheses";

/**
 * One entry for each `Rotation`, so a cell can look up its label and tone without a fallback.
 */
const VITESSES_ROTATION: Readonly<Record<Rotation, { libelle: string; ton: Ton }>> = {
  rapide: { libelle: traduire("Rapide"), ton: "succes" },
  normale: { libelle: traduire("Normale"), ton: "info" },
  lente: { libelle: traduire("Lente"), ton: "alerte" },
  dormant: { libelle: traduire("Dormant"), ton: "danger" },
  sans_historique: { libelle: traduire("Sans historique"), ton: "neutre" },
};

/**
 * The article's id serves as row key, as key in the class map and as the argument of `onOuvrir`.
 */
const cle = ({ etat }: AnalyseArticle) => etat.article._id;

/**
 * With stock left, gives the expected date, if there is one. At zero or below, says that the
 * article has run out, but only if it was still going out: one that nobody takes leaves the cell
 * blank.
 */
function rupturePrevue({ rupture, sortiesJour, etat }: AnalyseArticle) {
  if (etat.quantite > 0) return rupture && dateAnalyseStock(rupture);
  return sortiesJour > TOLERANCE_QUANTITE && traduire("Épuisé");
}

interface Proprietes {
  analyses: readonly AnalyseArticle[];
  onOuvrir: (articleId: string) => void;
}

export function TableauRotation({ analyses, onOuvrir }: Proprietes) {
  const { classes } = useMemo(() => classerVentes(analyses), [analyses]);
  const triees = useMemo(() => {
    // Articles without a coverage go last. `Number.MAX_VALUE` is used because two of them then
    // differ by 0, whereas infinity minus infinity is NaN, which is no order.
    const jours = ({ couverture }: AnalyseArticle) => couverture ?? Number.MAX_VALUE;
    // Sorts a copy, since `sort` works in place and the array belongs to the caller.
    return [...analyses].sort((a, b) => jours(a) - jours(b));
  }, [analyses]);
  const colonnes = useMemo(
    (): readonly Colonne<AnalyseArticle>[] => [
      {
        cle: "article",
        titre: traduire("Article"),
        cellule: ({ etat }) => (
          <>
            {etat.article.nom}
            <span className="block text-xs font-normal text-encre-3">
              {traduire("{quantite} en stock", { quantite: quantiteEnStock(etat) })}
            </span>
          </>
        ),
      },
      {
        cle: "sorties",
        titre: traduire("Sorties / jour"),
        // Rounded to one decimal: 1.96 becomes 19.6, then 20, then 2. Without outflow the cell
        // stays blank.
        cellule: ({ sortiesJour }) => sortiesJour > 0 && formaterNombre(Math.round(sortiesJour * 10) / 10),
        droite: true,
        largeur: 8,
      },
      {
        cle: "couverture",
        titre: traduire("Jours de stock"),
        // The null test must come first: JavaScript reads null as 0 in `<=`, so an article without
        // a coverage would otherwise turn red. Three days exactly still count as urgent.
        cellule: ({ couverture }) => (
          <span className={couverture !== null && couverture <= 3 ? "font-semibold text-danger" : undefined}>
            {texteCouverture(couverture)}
          </span>
        ),
        droite: true,
        largeur: 9,
        carte: "valeur",
      },
      { cle: "rupture", titre: traduire("Rupture prévue"), cellule: rupturePrevue, largeur: 9 },
      {
        cle: "rotation",
        titre: traduire("Rotation"),
        cellule: ({ rotation }) => {
          const { libelle, ton } = VITESSES_ROTATION[rotation];
          return <Pastille ton={ton}>{libelle}</Pastille>;
        },
        largeur: 9,
        carte: "sousTitre",
      },
      {
        cle: "classe",
        titre: traduire("Classe"),
        // An article that the ranking does not hold falls into class C, in line with the note on
        // the ABC card.
        cellule: (analyse) => {
          const classe = classes.get(cle(analyse)) ?? "C";
          return <Pastille ton={TONS_ABC[classe]}>{classe}</Pastille>;
        },
        largeur: 5,
        carte: "sousTitre",
      },
    ],
    [classes],
  );
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={RefreshCw}
        titre={traduire("Rotation du stock")}
        aide={traduire("Rythme des sorties et jours de stock restants, des plus urgents aux plus lents")}
      />
      <TableauReplie
        libelle={traduire("Rotation du stock")}
        colonnes={colonnes}
        lignes={triees}
        cle={cle}
        onOuvrir={(analyse) => onOuvrir(cle(analyse))}
        deplier={traduire("Afficher les {n} articles", { n: triees.length })}
        vide={null}
      />
    </CadreCarte>
  );
}
