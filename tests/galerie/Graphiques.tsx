/*
 * Draws the chart components from fixed figures chosen for their edge cases: zeros, negative
 * results, a tiny value beside a large one, long labels, loading and no data. Each card passes raw
 * numbers plus a format function, and the chart does the display. Series are tied to labels by
 * position, not by key, so arrays that belong together must keep the same length and order.
 * Colours come from couleurSerie or couleursModes, which lets the same series keep its colour from
 * one card to another.
 */
import { ChartLine } from "lucide-react";
import { formaterMontant } from "@/core/settings/formats";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { couleurSerie, couleursModes } from "@/ui/charts/echelleAxe";
import { GraphiqueBarres, GraphiqueCourbes } from "@/ui/charts/Graphiques";
import {
  AncienneteDette,
  BarreAnciennete,
  BarreProportion,
  BarreRepartition,
  BarresHorizontales,
} from "@/ui/charts/Repartitions";
import { Groupe } from "./Groupe";

/**
 * One takings figure per hour, where the index plus 7 is the hour: the sixteen entries run from "7
 * h" to "22 h", and the last tooltip reads "22 h à 23 h". The comparison is derived from the same
 * figures, at 1.2 times for indexes divisible by 3 and 0.8 times otherwise, then rounded to whole
 * amounts. Index 3 turns 150000 into 180000, index 1 turns 12000 into 9600.
 */
const HEURES = [
  0, 12000, 45500, 150000, 98000, 30500, 0, 24000, 61000, 122500, 140000, 88000, 12000, 400, 0, 9000,
];
/**
 * The parts add up to 195000, which is written separately as the total of BarreAnciennete.
 * Changing a figure here means changing that total too. The zero bracket shows how an empty part
 * is handled.
 */
const DETTES = { "0-30": 120000, "31-60": 45000, "61-90": 0, "90+": 30000 };

/**
 * In the curves, the twelve labels line up with the twelve values of each series; the result goes
 * below zero and has no earlier period to compare. In the horizontal bars, valeurs follows the
 * order of series: [1250000, 420000] is sales, then gross profit. A payment key missing from
 * couleursModes falls back to couleurSerie(9). The last two cards differ: one has no columns and
 * is marked as loading, the other has data made only of zeros and supplies a vide block.
 */
export const Graphiques = () => (
  <Groupe
    titre="Graphiques"
    className="grid grid-cols-[minmax(0,1fr)] gap-3 lg:grid-cols-[repeat(2,minmax(0,1fr))]"
  >
    <CadreCarte className="p-4">
      <GraphiqueBarres
        libelle="Encaissements par heure"
        comparaison="Vendredi dernier"
        format={formaterMontant}
        colonnes={HEURES.map((valeur, rang) => ({
          cle: String(rang),
          libelle: `${rang + 7} h`,
          valeur,
          precedente: Math.round(valeur * (rang % 3 ? 0.8 : 1.2)),
          infobulle: `${rang + 7} h à ${rang + 8} h`,
          detail: rang % 2 ? "12 tickets" : undefined,
        }))}
      />
    </CadreCarte>
    <CadreCarte className="p-4">
      <GraphiqueCourbes
        libelle="Ventes et résultat par jour"
        comparaison="Mois précédent"
        enCours
        format={formaterMontant}
        libelles={Array.from({ length: 12 }, (_, jour) => `${jour + 1} janv.`)}
        series={[
          {
            cle: "ventes",
            libelle: "Chiffre d’affaires",
            couleur: couleurSerie(0),
            valeurs: [
              820000, 640000, 910000, 300000, 450000, 700000, 880000, 920000, 610000, 500000, 740000, 990000,
            ],
            precedentes: [
              610000, 590000, 700000, 420000, 400000, 640000, 700000, 810000, 640000, 450000, 700000, 760000,
            ],
          },
          {
            cle: "resultat",
            libelle: "Résultat",
            couleur: couleurSerie(2),
            valeurs: [
              120000, 40000, 210000, -130000, -50000, 70000, 180000, 220000, 10000, -30000, 140000, 290000,
            ],
          },
        ]}
      />
    </CadreCarte>
    <CadreCarte className="p-4">
      <BarreRepartition
        format={formaterMontant}
        segments={[
          { cle: "especes", libelle: "Espèces", valeur: 450000 },
          { cle: "momo", libelle: "Mobile Money", valeur: 320000 },
          { cle: "carte", libelle: "Carte", valeur: 0 },
          { cle: "ardoise", libelle: "Ardoise", valeur: 38500 },
        ].map((segment) => ({ ...segment, couleur: couleursModes[segment.cle] ?? couleurSerie(9) }))}
      />
    </CadreCarte>
    <CadreCarte className="p-4">
      <BarresHorizontales
        format={formaterMontant}
        series={[
          { cle: "ventes", libelle: "Ventes", couleur: couleurSerie(0) },
          { cle: "benefice", libelle: "Bénéfice brut", couleur: couleurSerie(2) },
        ]}
        lignes={[
          { cle: "a", libelle: "Hôtel du Littoral et de la Plage", valeurs: [1250000, 420000] },
          { cle: "b", libelle: "Mme Ngo Bassa", valeurs: [310000, 95000] },
          { cle: "c", libelle: "M. Fotso", valeurs: [600, -4000] },
        ]}
      />
    </CadreCarte>
    <CadreCarte className="flex flex-col gap-4 p-4">
      <BarreProportion part={0.62} />
      <BarreAnciennete anciennete={DETTES} total={195000} />
      <AncienneteDette anciennete={DETTES} />
    </CadreCarte>
    <CadreCarte className="p-4">
      <GraphiqueBarres
        libelle="Additions par table"
        entiers
        hauteur={140}
        format={String}
        colonnes={[3, 1, 0, 2].map((valeur, rang) => ({
          cle: String(rang),
          libelle: `Table ${rang + 1}`,
          valeur,
          infobulle: `Table ${rang + 1}`,
        }))}
      />
    </CadreCarte>
    <CadreCarte className="p-4">
      <GraphiqueBarres libelle="En route" chargement format={String} colonnes={[]} />
    </CadreCarte>
    <CadreCarte className="p-4">
      <GraphiqueCourbes
        libelle="Ventes"
        format={String}
        libelles={["1 janv.", "2 janv."]}
        series={[{ cle: "ventes", libelle: "Ventes", couleur: couleurSerie(0), valeurs: [0, 0] }]}
        vide={
          <EtatVide
            icone={ChartLine}
            titre="Aucune vente sur la période"
            description="Choisissez une autre période."
          />
        }
      />
    </CadreCarte>
  </Groupe>
);
