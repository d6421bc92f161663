/*
 * Writes the commissions of a period to a CSV file, one row per person under a row of translated
 * headings.
 */
import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { exporterCsv } from "@/devices/output/fichiers";
import type { CommissionPersonne } from "@/domain/reports/commissions";

/**
 * Headings and values are matched by position alone, so a column added or moved in one list must
 * be in the other too. Counts go out as they are, while amounts pass through montantPourExport.
 * With no lignes, the file holds just the headings.
 */
export const exporterCommissions = (du: string, lignes: readonly CommissionPersonne[]): void =>
  exporterCsv(`commissions-${du}.csv`, [
    [
      traduire("Personne"),
      traduire("Prestations"),
      traduire("Montant des prestations"),
      traduire("Produits"),
      traduire("Montant des produits"),
      traduire("Commission"),
      traduire("Pourboires reçus"),
      traduire("Pourboires remis"),
      traduire("À payer"),
    ],
    ...lignes.map(({ personne, prestations, produits, commission, pourboires, aPayer }) => [
      personne.nom,
      prestations.nombre,
      montantPourExport(prestations.montant),
      produits.nombre,
      montantPourExport(produits.montant),
      montantPourExport(commission),
      montantPourExport(pourboires.recus),
      montantPourExport(pourboires.remis),
      montantPourExport(aPayer),
    ]),
  ]);
