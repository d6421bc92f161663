/*
 * Writes the given clients to a CSV file, one row each under a row of headings. Missing texts and
 * dates become empty cells and missing activity becomes 0, so each row keeps the same width. Rows
 * follow the order of the list received.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { montantPourExport } from "@/core/settings/formats";
import { libelleIdentifiantFiscal } from "@/core/settings/reglagesEtablissement";
import { exporterCsv } from "@/devices/output/fichiers";
import { formaterAnniversaire } from "@/domain/customers/anniversaires";
import type { SituationClient } from "@/domain/customers/situationsClients";
import { titreDepense } from "./colonnesClients";

const instant = (le: string | undefined) => (le ? formaterDateHeure(le) : "");

export function exporterClients(clients: readonly SituationClient[], depuisAchats: string | undefined): void {
  // Headings and cells are paired by position alone: a column added, moved or removed here needs
  // the same change in rangees, or the values land under the wrong heading.
  const titres = [
    traduire("Client"),
    traduire("Type"),
    traduire("Personne à contacter"),
    traduire("Téléphone"),
    traduire("E-mail"),
    traduire("Adresse"),
    libelleIdentifiantFiscal(),
    traduire("Anniversaire"),
    traduire("Achats"),
    titreDepense(depuisAchats),
    traduire("Dernière visite"),
    traduire("Doit"),
    traduire("Plafond"),
    traduire("Ardoise la plus ancienne"),
    traduire("Note"),
    traduire("Points de fidélité"),
  ];
  // The balance goes out with its sign, so a credit is a negative figure under "Doit". Points also
  // go out as they are, without the floor of 0 used on screen.
  const rangees = clients.map(({ compte: { client, du, depuis }, activite, visite, points }) => [
    client.nom,
    client.genre === "entreprise" ? traduire("Entreprise") : traduire("Particulier"),
    client.contact ?? "",
    client.telephone,
    client.email ?? "",
    client.adresse ?? "",
    client.niu ?? "",
    client.anniversaire ? formaterAnniversaire(client.anniversaire) : "",
    activite?.achats ?? 0,
    montantPourExport(activite?.depense ?? 0),
    instant(visite),
    montantPourExport(du),
    montantPourExport(client.plafond),
    instant(depuis),
    client.note,
    points,
  ]);
  exporterCsv("clients.csv", [titres, ...rangees]);
}
