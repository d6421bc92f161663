import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { montantPourExport } from "@/core/settings/formats";
import type { Periode } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { exporterCsv } from "@/devices/output/fichiers";
import { CATEGORIES_FLUX, type LigneFlux } from "@/domain/accounting/flux";
import { comptesClients } from "@/domain/customers/comptesClients";
import { libelleCompteFlux } from "./CarteComptes";

/** A tab that was settled names its client. */
export const libelleFlux = (donnees: Collections, { libelle, clientId }: LigneFlux): string =>
  joindre(libelle, clientId && (comptesClients(donnees).get(clientId)?.client.nom ?? traduire("Client")));

/** All lines of the period, whatever is looked at, oldest first. */
export function exporterFlux(lignes: readonly LigneFlux[], { du, au }: Periode, donnees: Collections): void {
  exporterCsv(traduire("entrees-depenses-{du}-{au}.csv", { du, au }), [
    [
      traduire("Date"),
      traduire("Journée"),
      traduire("Sens¦comptabilité"),
      traduire("Nature"),
      traduire("Compte"),
      traduire("Libellé"),
      traduire("Détail"),
      traduire("Montant"),
    ],
    ...lignes.map((ligne) => [
      formaterDateHeure(ligne.le),
      ligne.jour,
      ligne.montant > 0 ? traduire("Entrée¦argent") : traduire("Dépense"),
      CATEGORIES_FLUX[ligne.categorie].libelle,
      libelleCompteFlux(ligne.compte),
      libelleFlux(donnees, ligne),
      ligne.detail ?? "",
      montantPourExport(ligne.montant),
    ]),
  ]);
}
