/*
 * Draws turnover, charges and result over the period as three curves. `tranchesResultat` cuts the
 * entries into slices and returns the step it used; the step then selects the subtitle and the way
 * a slice is labelled. Labels and values are mapped from the same slices, so they match by
 * position.
 */
import { ChartLine } from "lucide-react";
import { useMemo } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte, formaterJour } from "@/core/settings/fuseaux";
import { type Pas, tranchesResultat } from "@/domain/accounting/synthese";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { couleurSerie } from "@/ui/charts/echelleAxe";
import { GraphiqueCourbes } from "@/ui/charts/Graphiques";
import type { Comptes } from "../comptes";

/**
 * Typed as a full record, so a step added to `Pas` won't compile until it has its title and label
 * here.
 */
const PAS: Readonly<Record<Pas, { titre: string; libelle: (jour: Jour) => string }>> = {
  jour: { titre: traduire("Par jour, hors taxes"), libelle: dateCourte },
  semaine: {
    titre: traduire("Par semaine, hors taxes"),
    // The day received is the first of the slice, hence "week of".
    libelle: (jour) => traduire("sem. du {date}", { date: dateCourte(jour) }),
  },
  mois: {
    titre: traduire("Par mois, hors taxes"),
    libelle: (jour) => formaterJour(jour, { month: "short", year: "2-digit" }),
  },
};

/**
 * `cle` names the field read from a slice, and `as const` lets the compiler check that the field
 * exists.
 */
const SERIES = [
  { cle: "chiffreAffaires", libelle: traduire("Chiffre d'affaires"), couleur: couleurSerie(0) },
  { cle: "charges", libelle: traduire("Charges"), couleur: couleurSerie(1) },
  { cle: "resultat", libelle: traduire("Résultat"), couleur: couleurSerie(2) },
] as const;

export function CourbesResultat({ comptes: { ecritures, periode, aujourdhui } }: { comptes: Comptes }) {
  // Entries are cut again only when they or the period change, not at every render.
  const { pas, tranches } = useMemo(() => tranchesResultat(ecritures, periode), [ecritures, periode]);
  const titre = traduire("Chiffre d’affaires, charges et résultat");
  // Slices may exist with nothing in them, so their amounts are tested, not their number.
  // `enCours` compares days as text, which works because they are written year first: a period
  // ending 2024-12-31 is still running on 2024-05-10, and also on its last day.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte icone={ChartLine} titre={titre} sousTitre={PAS[pas].titre} />
      {tranches.some(({ chiffreAffaires, charges }) => chiffreAffaires || charges) ? (
        <div className="p-4">
          <GraphiqueCourbes
            libelle={titre}
            format={formaterMontant}
            enCours={periode.au >= aujourdhui}
            libelles={tranches.map(({ du }) => PAS[pas].libelle(du))}
            series={SERIES.map((serie) => ({
              ...serie,
              valeurs: tranches.map((tranche) => tranche[serie.cle]),
            }))}
          />
        </div>
      ) : (
        <EtatVide icone={ChartLine} titre={traduire("Aucune vente ni dépense sur la période.")} />
      )}
    </CadreCarte>
  );
}
