/*
 * Shows when the money came in during a day, in slots of one hour, as a chart or as a table. The
 * payments of the summary are first spread over slots counted from the start of the day, then
 * narrowed to a window for the chart. That window also decides whether there is anything to show:
 * when it is empty, the tabs and the export go and a message takes their place.
 */
import { ChartColumn, Download } from "lucide-react";
import { useState } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { heureLocale } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import type { ResumeJournee } from "@/domain/reports/resumeJournee";
import { fenetreTranches, type TrancheHoraire, tranchesHoraires } from "@/domain/reports/tranchesHoraires";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { GraphiqueBarres } from "@/ui/charts/Graphiques";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { exporterPaiements } from "./exports";

/**
 * The modulo brings the last hour back to zero: slot 23 reads "23 h – 0 h", not "23 h – 24 h".
 */
const intervalle = ({ h }: TrancheHoraire) =>
  traduire("{debut} h – {fin} h", { debut: h, fin: (h + 1) % 24 });

/**
 * Defined outside the component, so the table gets the same array at each render.
 */
const COLONNES: readonly Colonne<TrancheHoraire>[] = [
  { cle: "tranche", titre: traduire("Tranche"), cellule: intervalle },
  {
    cle: "paiements",
    titre: traduire("Paiements"),
    cellule: ({ nb }) => nb,
    // Sorts on the number itself.
    tri: ({ nb }) => nb,
    droite: true,
  },
  { cle: "montant", titre: traduire("Montant"), montant: ({ total }) => total, carte: "valeur" },
];

interface Proprietes {
  jour: string;
  /**
   * The instant at which the day starts, which need not be midnight.
   */
  debut: string;
  resume: ResumeJournee;
}

export function EncaissementsParHeure({ jour, debut, resume }: Proprietes) {
  // Held in the component: it starts on the chart, and the choice is lost when the card is
  // unmounted.
  const [vue, setVue] = useState<"graphique" | "tableau">("graphique");
  // debut is used twice: as the instant from which slots are counted and, through heureLocale, as
  // the local hour that the first one bears.
  const tranches = tranchesHoraires(resume.paiements, debut, heureLocale(debut));
  // The chart draws every slot of this window, while the table goes back to tranches and keeps
  // only the hours with at least one payment. An hour without payment inside the window is thus a
  // gap in the chart and has no row in the table.
  const fenetre = fenetreTranches(tranches);
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={ChartColumn}
        titre={traduire("Encaissements par heure")}
        aide={traduire("Montants encaissés par tranche d'une heure")}
        actions={
          fenetre.length > 0 && (
            <>
              <Onglets
                libelle={traduire("Affichage")}
                valeur={vue}
                onChange={setVue}
                options={[
                  { id: "graphique", libelle: traduire("Graphique") },
                  { id: "tableau", libelle: traduire("Tableau") },
                ]}
              />
              <Bouton icone={Download} onClick={() => exporterPaiements(jour, resume)}>
                {traduire("Paiements")}
              </Bouton>
            </>
          )
        }
      />
      {fenetre.length === 0 ? (
        <EtatVide
          icone={ChartColumn}
          titre={traduire("Aucun encaissement ce jour")}
          description={traduire("Choisissez une autre journée avec les flèches.")}
        />
      ) : vue === "graphique" ? (
        <div className="p-4">
          <GraphiqueBarres
            libelle={traduire("Encaissements par heure")}
            format={formaterMontant}
            colonnes={fenetre.map((tranche) => ({
              cle: `${tranche.h}`,
              libelle: traduire("{h} h", { h: tranche.h }),
              valeur: tranche.total,
              infobulle: intervalle(tranche),
              detail: traduirePluriel(tranche.nb, "{n} paiement", "{n} paiements"),
            }))}
          />
        </div>
      ) : (
        <Tableau
          libelle={traduire("Encaissements par heure")}
          colonnes={COLONNES}
          lignes={tranches.filter(({ nb }) => nb > 0)}
          cle={({ h }) => `${h}`}
          vide={null}
        />
      )}
    </CadreCarte>
  );
}
