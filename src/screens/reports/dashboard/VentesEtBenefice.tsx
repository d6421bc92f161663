/*
 * Draws two dashboard cards from the figures of a period: curves with one point per day, and bars
 * that set sales, purchases and gross profit side by side. Both take sales from ht and share their
 * colours and sales label through series, so a measure looks the same in each. The curves can lay
 * the previous period behind the sales, and show profit only when couts is true. Nothing is loaded
 * here apart from the current settings.
 */
import { ChartLine, Scale } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import type { ActivitePeriode, TotauxPeriode } from "@/domain/reports/tableauDeBord";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { GraphiqueCourbes } from "@/ui/charts/Graphiques";
import { BarreProportion } from "@/ui/charts/Repartitions";
import { COULEURS_SERIES_TABLEAU, useLibelleVentes } from "./series";

/** Days up to which each one is known by its weekday. */
const SEMAINE = 8;

interface Proprietes {
  activite: ActivitePeriode;
  /**
   * Compared with the last day of jours, to tell the chart that its final point is still under
   * way.
   */
  aujourdhui: Jour;
  /**
   * Whether the profit series, its title and the subtitle appear.
   */
  couts: boolean;
}

export function CourbesPeriode({ activite: { jours, totaux, precedente }, aujourdhui, couts }: Proprietes) {
  const { fiscalite } = useReglagesCourants();
  const libelleVentes = useLibelleVentes();
  const titre = couts ? traduire("Ventes et bénéfice par jour") : traduire("Ventes par jour");
  // Seven days are labelled by weekday and number, such as "mer. 10"; thirty days by number and
  // month, since weekdays would repeat.
  const format: Intl.DateTimeFormatOptions =
    jours.length <= SEMAINE ? { weekday: "short", day: "numeric" } : { day: "numeric", month: "short" };
  // A previous period without a single ticket counts as none: undefined drops both the legend and
  // the earlier values, instead of drawing a flat line at zero.
  const avant = precedente?.totaux.tickets ? precedente.jours : undefined;
  // Computed in every case, but added to the series only when couts is true.
  const benefice = {
    cle: "benefice",
    libelle: traduire("Bénéfice brut"),
    couleur: COULEURS_SERIES_TABLEAU.benefice,
    valeurs: jours.map((jour) => jour.benefice),
  };
  return (
    <CadreCarte className="min-w-0 flex-[2_1_min(100%,40rem)]! overflow-clip">
      <EnteteCarte
        icone={ChartLine}
        titre={titre}
        sousTitre={
          couts &&
          (fiscalite.tva
            ? traduire("Ventes hors taxe, bénéfice brut au coût moyen")
            : traduire("Bénéfice brut au coût moyen d’achat"))
        }
      />
      {totaux.tickets === 0 ? (
        <EtatVide icone={ChartLine} titre={traduire("Aucune vente sur la période")} />
      ) : (
        <div className="p-4">
          <GraphiqueCourbes
            libelle={titre}
            format={formaterMontant}
            libelles={jours.map(({ jour }) => formaterJour(jour, format))}
            comparaison={avant && traduire("Période précédente")}
            enCours={jours.at(-1)?.jour === aujourdhui}
            series={[
              {
                cle: "ventes",
                libelle: libelleVentes,
                couleur: COULEURS_SERIES_TABLEAU.ventes,
                valeurs: jours.map(({ ht }) => ht),
                precedentes: avant?.map(({ ht }) => ht),
              },
              ...(couts ? [benefice] : []),
            ]}
          />
        </div>
      )}
    </CadreCarte>
  );
}

export function BilanPeriode({ totaux }: { totaux: TotauxPeriode }) {
  const libelleVentes = useLibelleVentes();
  const { ht: ventes, achats, benefice } = totaux;
  // The larger of sales and purchases fills its bar, and 1 keeps the division valid when both are
  // zero. With 80 000 sold, 50 000 bought and 30 000 of profit, the parts are 1, 0.625 and 0.375.
  const plusGrand = Math.max(1, ventes, achats);
  // The keys must exist in COULEURS_SERIES_TABLEAU; as const keeps them literal so that the lookup
  // by cle type-checks.
  const rangees = [
    { cle: "ventes", libelle: libelleVentes, montant: ventes },
    { cle: "achats", libelle: traduire("Achats"), montant: achats },
    { cle: "benefice", libelle: traduire("Bénéfice brut"), montant: benefice },
  ] as const;
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={Scale}
        titre={traduire("Ventes, achats et bénéfice")}
        sousTitre={traduire("Sur la période")}
      />
      <ul className="flex flex-col gap-4 p-4">
        {rangees.map(({ cle, libelle, montant }) => (
          <li key={cle}>
            <p className="mb-1.5 flex items-baseline justify-between gap-3 text-sm">
              <span className="text-encre-2">{libelle}</span>
              <Montant valeur={montant} className="font-semibold" />
            </p>
            <BarreProportion part={montant / plusGrand} couleur={COULEURS_SERIES_TABLEAU[cle]} />
          </li>
        ))}
      </ul>
    </CadreCarte>
  );
}
