/*
 * Lays out the analysis tab: a choice of period, then the figures, recommendations, cards and
 * tables drawn from one analysis. The chosen number of days is the only state; it goes to
 * `useAnalyseStock`, and everything below reads that single result, so the blocks agree on the
 * period. While there is no result, only the period choice is shown. Clicks come back up here,
 * where they become a window to open or a move to the orders page.
 */
import { PackageMinus, PackageSearch, Percent, Snowflake } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joursHistorique } from "@/core/settings/reglagesEtablissement";
import { useAnalyseStock } from "@/dialogs/articles/useAnalyseStock";
import type { SyntheseStock } from "@/domain/stock/couts";
import { fenetresAnalyse, seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Onglets } from "@/ui/blocks/Onglets";
import { VERS_COMMANDES } from "../actions";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { ArticlesPerdus, PertesParMotif } from "./CartesPertes";
import { CarteClasses, CarteVentes } from "./CartesVentes";
import { pourcentAnalyse } from "./presenterRecommandation";
import { Recommandations } from "./Recommandations";
import { TableauMarges } from "./TableauMarges";
import { TableauRotation } from "./TableauRotation";

/** Windows that the history kept on the device covers. */
function fenetresPermises(): readonly number[] {
  // No limit reads as infinity, which lets each window through the comparison.
  const historique = joursHistorique() ?? Number.POSITIVE_INFINITY;
  const permises = fenetresAnalyse.filter((jours) => jours <= historique);
  // A history shorter than the shortest window would leave nothing to choose, so the first window
  // is kept: the list is never empty, and the initial state below counts on that.
  return permises.length ? permises : [fenetresAnalyse[0]];
}

export function OngletAnalyse({ ouvrir }: ProprietesOnglet) {
  const naviguer = useNavigate();
  const fenetres = fenetresPermises();
  // Starts on 30 days when the history allows it, else on the first permitted window. This is read
  // at the first render only; after that, the choice is what counts.
  const [jours, setJours] = useState(fenetres.includes(30) ? 30 : fenetres[0]!);
  const analyse = useAnalyseStock(jours);
  // Shared by the recommendations, the lost articles and the rotation table, so an article opens
  // the same window from all three.
  const ouvrirArticle = (articleId: string) => ouvrir({ genre: "fiche", articleId });
  return (
    <>
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <Onglets
          libelle={traduire("Période")}
          valeur={String(jours)}
          onChange={(choisis) => setJours(Number(choisis))}
          options={fenetres.map((n) => ({ id: String(n), libelle: traduire("{n} jours", { n }) }))}
        />
        <p className="flex-[1_1_16rem] text-petit text-encre-3 max-sm:hidden">
          {traduire("Ventes, pertes et inventaires des {n} derniers jours, au dernier prix d'achat", {
            n: jours,
          })}
        </p>
      </div>
      {analyse && (
        <>
          <ChiffresAnalyse synthese={analyse.synthese} />
          <Recommandations
            alertes={analyse.recommandations}
            gestes={{
              // The keys are the gestures that a recommendation can name. Each receives what the
              // recommendation is about, and the order gesture ignores it because it leaves for
              // another page.
              article: ({ articleId = "" }) => ouvrirArticle(articleId),
              // What the recommendation concerns is spread last, so its fields go into the
              // window's description beside the mode.
              perte: (concerne) => ouvrir({ genre: "ajuster", mode: "sortie", ...concerne }),
              commander: () => naviguer(VERS_COMMANDES),
            }}
          />
          <div className="grid gap-4 lg:grid-cols-2">
            <PertesParMotif synthese={analyse.synthese} />
            <ArticlesPerdus analyses={analyse.articles} onOuvrir={ouvrirArticle} />
            <CarteClasses analyses={analyse.articles} />
            <CarteVentes analyses={analyse.articles} />
          </div>
          <TableauRotation analyses={analyse.articles} onOuvrir={ouvrirArticle} />
          <TableauMarges marges={analyse.marges} />
        </>
      )}
    </>
  );
}

/**
 * Turns the synthesis into four figures, each with a line that explains or compares it. Borders
 * turn to the alert colour for losses that rise enough and for a shrinkage above zero.
 */
function ChiffresAnalyse({ synthese }: { synthese: SyntheseStock }) {
  const { coutVentes, tauxCoutMatiere, pertes, pertesPrecedentes, demarque, immobilise } = synthese;
  // Relative change: 120 after 100 gives 120 / 100 - 1 = 0.2, shown with a plus sign, and 80 gives
  // -0.2, which brings its own sign. Without earlier losses there is nothing to divide by, so it
  // stays undefined and the text says that there is no comparison.
  const evolution = pertesPrecedentes > 0 ? pertes / pertesPrecedentes - 1 : undefined;
  // The threshold is a ratio between the two periods, so 1 is taken off to compare it with a
  // change: a ratio of 1.5 would mean an alert from 0.5 upwards.
  const enHausse = evolution !== undefined && evolution >= seuilsAnalyseStock.haussePertes - 1;
  return (
    <BandeauChiffres libelle={traduire("Analyse")}>
      <Indicateur
        accent
        libelle={traduire("Coût des ventes")}
        valeur={formaterMontant(coutVentes)}
        detail={
          tauxCoutMatiere === null
            ? traduire("Aucune vente de produit suivi")
            : traduire("Coût matière : {taux} du chiffre d'affaires suivi", {
                taux: pourcentAnalyse(tauxCoutMatiere),
              })
        }
        icone={Percent}
      />
      <Indicateur
        libelle={traduire("Pertes déclarées")}
        valeur={formaterMontant(pertes)}
        detail={
          evolution === undefined
            ? traduire("Rien à comparer sur la période précédente")
            : traduire("{evolution} par rapport à la période précédente", {
                evolution: (evolution > 0 ? "+" : "") + pourcentAnalyse(evolution),
              })
        }
        icone={PackageMinus}
        className={enHausse ? "border-alerte/50" : undefined}
      />
      <Indicateur
        libelle={traduire("Démarque inconnue")}
        valeur={formaterMontant(demarque)}
        detail={traduire("Manquants constatés aux inventaires")}
        icone={PackageSearch}
        className={demarque > 0 ? "border-alerte/50" : undefined}
      />
      <Indicateur
        libelle={traduire("Stock immobilisé")}
        valeur={formaterMontant(immobilise)}
        detail={traduire("Dormant ou plus de {n} jours de ventes", { n: seuilsAnalyseStock.surstockJours })}
        icone={Snowflake}
      />
    </BandeauChiffres>
  );
}
