/*
 * Names a money line for display and writes the lines of a period to a CSV file. The export
 * computes its lines afresh from the local data, so the filter and search on screen have no effect
 * on it, and it labels them with the helpers that the journal uses.
 */
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure, premierJourGarde } from "@/core/settings/dates";
import { montantPourExport } from "@/core/settings/formats";
import type { Periode } from "@/core/settings/jours";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { exporterCsv } from "@/devices/output/fichiers";
import { CATEGORIES_FLUX, type LigneFlux, lignesFlux } from "@/domain/accounting/flux";
import { comptesClients } from "@/domain/customers/comptesClients";
import { libelleCompteFlux } from "./CarteComptes";

/** A tab that was settled names its client. */
export const libelleFlux = (donnees: Collections, { libelle, clientId }: LigneFlux): string =>
  joindre(libelle, clientId && (comptesClients(donnees).get(clientId)?.client.nom ?? traduire("Client")));

/** All lines of the period, whatever is looked at, oldest first. */
export function exporterFlux({ du, au }: Periode): void {
  // This is a plain function, not a component, so it reads the store and the settings directly
  // where the tab uses hooks.
  const donnees = donneesLocales.getState();
  const lignes = lignesFlux(donnees, { du, au, premier: premierJourGarde() }, reglagesEtablissement());
  // The order of the headings must match that of the cells below. The sign of the amount picks the
  // direction: 500 is an entry and -200 an expense.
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
