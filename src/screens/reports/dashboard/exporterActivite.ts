/*
 * Exports the daily figures of a period as a CSV file named after its first and last day. The
 * header and the rows are both built from the same list of pairs, so a column and its title stay
 * together.
 */
import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import type { Periode } from "@/core/settings/jours";
import { exporterCsv } from "@/devices/output/fichiers";
import type { ChiffresJour } from "@/domain/reports/tableauDeBord";

/**
 * Each pair is a field of ChiffresJour and its column title; as const keeps the field names
 * literal for jour[champ].
 */
const VENTES = [
  ["ventes", traduire("Ventes")],
  ["credit", traduire("dont à crédit")],
  ["ht", traduire("Ventes hors taxe")],
] as const;
const COUTS = [
  ["cout", traduire("Coût des marchandises")],
  ["benefice", traduire("Bénéfice brut")],
  ["achats", traduire("Achats")],
  ["fournisseursPayes", traduire("Fournisseurs réglés")],
] as const;

/** One row per day, oldest first. */
export function exporterActivite({ du, au }: Periode, jours: readonly ChiffresJour[], couts: boolean): void {
  const montants = couts ? [...VENTES, ...COUTS] : VENTES;
  exporterCsv(traduire("activite-{du}-{au}.csv", { du, au }), [
    [traduire("Jour"), traduire("Tickets"), ...montants.map(([, titre]) => titre)],
    ...jours.map((jour) => [
      jour.jour,
      jour.tickets,
      ...montants.map(([champ]) => montantPourExport(jour[champ])),
    ]),
  ]);
}
