import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import { exporterCsv } from "@/devices/output/fichiers";
import { RETARD_PREPARATION_MINUTES, type StatistiquesPoste } from "@/domain/service/quarts";

interface Noms {
  poste: (station: string) => string;
  personne: (parId: string) => string;
}

export const exporterProduction = (jour: string, postes: readonly StatistiquesPoste[], noms: Noms): void =>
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
    ...postes.map((poste) => [
      noms.poste(poste.station),
      noms.personne(poste.parId),
      arrondiQuantite(poste.articles),
      poste.bons,
      montantPourExport(poste.montant),
      poste.minutesMoyennes,
      poste.retards,
      poste.minutesService,
      poste.cadence,
    ]),
  ]);
