/*
 * Draws two cards about declared losses: their value split by reason, and the articles that lost
 * the most. The first reads the totals of the synthesis, the second ranks the article analyses
 * through `plusPerdus`. They share one empty message, and a click on an article only passes its id
 * up to the caller.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import type { SyntheseStock } from "@/domain/stock/couts";
import type { AnalyseArticle } from "@/domain/stock/rotation";
import { MOTIFS_PERTE, quantiteAvecUnite } from "@/domain/stock/unites";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { couleurSerie } from "@/ui/charts/echelleAxe";
import { BarreRepartition } from "@/ui/charts/Repartitions";
import { pourcentAnalyse } from "./presenterRecommandation";
import { plusPerdus } from "./syntheses";

const AucunePerte = () => <TexteVide>{traduire("Aucune perte déclarée sur la période.")}</TexteVide>;

/**
 * The bar is drawn from the reasons, but the empty message depends on the total `pertes`, so both
 * figures must come from the same synthesis.
 */
export function PertesParMotif({ synthese: { pertes, pertesParMotif } }: { synthese: SyntheseStock }) {
  const titre = traduire("Pertes par motif");
  // The order comes from `MOTIFS_PERTE`, not from the values. Colours are given by rank before the
  // empty reasons are filtered out, so a reason keeps its colour whatever the others hold: if only
  // the first and third have losses, they take `couleurSerie(0)` and `couleurSerie(2)`. A reason
  // missing from the map counts as 0 and is dropped.
  const segments = (Object.keys(MOTIFS_PERTE) as (keyof typeof MOTIFS_PERTE)[])
    .map((motif, rang) => ({
      cle: motif,
      libelle: MOTIFS_PERTE[motif],
      valeur: pertesParMotif.get(motif) ?? 0,
      couleur: couleurSerie(rang),
    }))
    .filter(({ valeur }) => valeur > 0);
  return (
    <CadreCarte className="min-w-0">
      <EnteteCarte titre={titre} sousTitre={traduire("Valeur au dernier prix d'achat")} />
      {pertes === 0 ? (
        <AucunePerte />
      ) : (
        <div className="p-4">
          <BarreRepartition segments={segments} format={formaterMontant} libelle={titre} />
        </div>
      )}
    </CadreCarte>
  );
}

interface ProprietesPerdus {
  analyses: readonly AnalyseArticle[];
  onOuvrir: (articleId: string) => void;
}

/**
 * The rate under each name is the lost share of what left the stock, sales and losses together: 2
 * lost and 18 sold give 2 / 20, so 0.1 goes to `pourcentAnalyse`. It compares quantities, while
 * the amount at the end of the row is the `valeur` that `plusPerdus` returns.
 */
export function ArticlesPerdus({ analyses, onOuvrir }: ProprietesPerdus) {
  const perdus = plusPerdus(analyses);
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte titre={traduire("Articles les plus perdus")} />
      {perdus.length === 0 ? (
        <AucunePerte />
      ) : (
        <ul className="divide-y divide-trait">
          {perdus.map(({ analyse: { etat, pertes, ventes }, valeur }) => (
            <li key={etat.article._id}>
              <button
                type="button"
                onClick={() => onOuvrir(etat.article._id)}
                className="flex min-h-11 w-full items-center gap-4 px-4 py-2 text-left -outline-offset-2 hover:bg-surface-2"
              >
                <span className="min-w-0 flex-1">
                  <span className="block font-medium wrap-anywhere">{etat.article.nom}</span>
                  <span className="block text-xs text-encre-3">
                    {joindre(
                      quantiteAvecUnite(pertes, etat.article.unite),
                      traduire("{taux} des sorties", { taux: pourcentAnalyse(pertes / (ventes + pertes)) }),
                    )}
                  </span>
                </span>
                <Montant valeur={valeur} className="font-semibold" />
              </button>
            </li>
          ))}
        </ul>
      )}
    </CadreCarte>
  );
}
