/*
 * Writes the production statistics of one day to a CSV: a heading row, then one row for each
 * entry, which pairs a station with a person. Headings and values are matched by position only, so
 * a column added to one list must take the same place in the other.
 */
import type { IdPersonne } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import { exporterCsv } from "@/devices/output/fichiers";
import { RETARD_PREPARATION_MINUTES, type StatistiquesStation } from "@/domain/service/quarts";

interface Noms {
  /**
   * Both functions turn stored ids into readable names; the caller supplies them, so the export
   * reads no list itself.
   */
  station: (station: string) => string;
  personne: (parId: IdPersonne) => string;
}

export const exporterProduction = (
  jour: string,
  stations: readonly StatistiquesStation[],
  noms: Noms,
): void =>
  exporterCsv(traduire("production-{jour}.csv", { jour }), [
    [
      traduire("Poste¦préparation"),
      traduire("Personne"),
      traduire("Articles préparés"),
      traduire("Bons terminés"),
      traduire("Valeur préparée"),
      traduire("Temps moyen (min)"),
      traduire("Bons de plus de {n} min", { n: RETARD_PREPARATION_MINUTES }),
      traduire("Temps de service (min)"),
      traduire("Articles par heure"),
    ],
    ...stations.map((station) => [
      noms.station(station.station),
      noms.personne(station.parId),
      arrondiQuantite(station.articles),
      station.bons,
      montantPourExport(station.montant),
      station.minutesMoyennes,
      station.retards,
      station.minutesService,
      station.cadence,
    ]),
  ]);
