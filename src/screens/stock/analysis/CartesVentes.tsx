/*
 * Draws two cards about what the followed articles sold: their ABC classes and their split by
 * category. Both start from the same article analyses, and the figures are worked out in
 * `syntheses`; here they only become rows, percentages and coloured segments. When that work
 * yields no part or no segment, each card shows the same message instead of an empty chart.
 */
import { useMemo } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { classementArticleStock } from "@/domain/stock/marges";
import type { AnalyseArticle } from "@/domain/stock/rotation";
import { type ClasseABC, SEUILS_ABC } from "@/domain/stock/seuilsAnalyse";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { couleurSerie } from "@/ui/charts/echelleAxe";
import { BarreRepartition } from "@/ui/charts/Repartitions";
import { pourcentAnalyse } from "./presenterRecommandation";
import { classerVentes, ventesParCategorie } from "./syntheses";

/**
 * `satisfies` makes the compiler demand a tone for each class, while `as const` keeps the exact
 * tone names that `Pastille` receives. The rotation table uses these tones too, so a class looks
 * the same in both places.
 */
export const TONS_ABC = { A: "laiton", B: "info", C: "neutre" } as const satisfies Record<ClasseABC, string>;

/**
 * Translated once, when the module loads, and then looked up by class for each row.
 */
const CONSEILS: Readonly<Record<ClasseABC, string>> = {
  A: traduire("Peu d’articles, l’essentiel de la valeur : à compter souvent et à ne jamais laisser manquer."),
  B: traduire("Un suivi régulier suffit : commandes au rythme des ventes."),
  C: traduire("Beaucoup d’articles, peu de valeur : petites quantités, commandes groupées."),
};

const AucuneVente = () => <TexteVide>{traduire("Aucune vente d’article suivi sur la période.")}</TexteVide>;

interface Proprietes {
  analyses: readonly AnalyseArticle[];
}

/**
 * Each row gives two shares that are easy to confuse: `valeur` is the class's part of the sales,
 * whereas `articles / analyses.length` is its part of the articles. With 20 analyses, a class of 5
 * articles shows 5 / 20, a quarter, whatever it sold. The division is reached only when there are
 * parts to draw.
 */
export function CarteClasses({ analyses }: Proprietes) {
  // Memoised on the array itself, so the ranking is redone when the caller passes another array.
  const { parts } = useMemo(() => classerVentes(analyses), [analyses]);
  return (
    <CadreCarte className="min-w-0">
      <EnteteCarte
        titre={traduire("Classement ABC")}
        aide={traduire("Les articles selon leur poids dans les ventes, au coût d’achat")}
      />
      {parts.length === 0 ? (
        <AucuneVente />
      ) : (
        <>
          <ul className="divide-y divide-trait">
            {parts.map(({ classe, valeur, articles }) => (
              <li key={classe} className="px-4 py-3">
                <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
                  <Pastille ton={TONS_ABC[classe]}>{traduire("Classe {classe}", { classe })}</Pastille>
                  <span className="chiffres font-medium">
                    {traduire("{part} des ventes", { part: pourcentAnalyse(valeur) })}
                  </span>
                  <span className="chiffres text-xs text-encre-3">
                    {joindre(compterArticles(articles), pourcentAnalyse(articles / analyses.length))}
                  </span>
                </div>
                <p className="mt-1 text-xs leading-4.5 text-encre-3">{CONSEILS[classe]}</p>
              </li>
            ))}
          </ul>
          <p className="border-t border-trait px-4 py-3 text-xs text-encre-3">
            {traduire(
              "A : jusqu’à {a} de la valeur cumulée, B : jusqu’à {b}, C : le reste et les articles sans vente.",
              { a: pourcentAnalyse(SEUILS_ABC.a), b: pourcentAnalyse(SEUILS_ABC.b) },
            )}
          </p>
        </>
      )}
    </CadreCarte>
  );
}

/**
 * Needs the lists as well as the analyses, since the categories and the classification of the
 * articles come from there.
 */
export function CarteVentes({ analyses }: Proprietes) {
  const donnees = useListes();
  const titre = traduire("Ventes par catégorie");
  // The category name is both key and label of its segment. Colours follow the rank in the result,
  // so a category can change colour when the period changes the order.
  const segments = ventesParCategorie(analyses, donnees.categories, classementArticleStock(donnees)).map(
    ({ nom, valeur }, rang) => ({ cle: nom, libelle: nom, valeur, couleur: couleurSerie(rang) }),
  );
  return (
    <CadreCarte className="min-w-0">
      <EnteteCarte titre={titre} sousTitre={traduire("Articles suivis, au dernier prix d'achat")} />
      {segments.length === 0 ? (
        <AucuneVente />
      ) : (
        <div className="p-4">
          <BarreRepartition segments={segments} format={formaterMontant} libelle={titre} />
        </div>
      )}
    </CadreCarte>
  );
}
