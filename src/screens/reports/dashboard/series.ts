/*
 * Gives each measure one fixed colour for all the dashboard cards, and names sales "Ventes HT"
 * when VAT is on.
 */
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { couleurSerie } from "@/ui/charts/echelleAxe";

export const COULEURS_SERIES_TABLEAU = {
  ventes: couleurSerie(0),
  achats: couleurSerie(1),
  benefice: couleurSerie(2),
} as const;

/** Sales are told without the VAT that they bear. */
export const useLibelleVentes = (): string =>
  useReglagesCourants().fiscalite.tva ? traduire("Ventes HT") : traduire("Ventes");
