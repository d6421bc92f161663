/*
 * Writes the payments and the product sales of a day as CSV files, named after the day. Both
 * functions build a heading row followed by data rows in the same column order, then hand them to
 * `exporterCsv`. The payments export also needs names of clients, tables and users, which it looks
 * up in the local data.
 */
import { nomUtilisateur } from "@/core/access/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { montantPourExport } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { exporterCsv } from "@/devices/output/fichiers";
import { nomAvecMesure } from "@/domain/catalogue/articleCompte";
import { comptesClients } from "@/domain/customers/comptesClients";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import type { ProduitVendu, ResumeJournee } from "@/domain/reports/resumeJournee";

/** The payments of a day, then what clients settled on their tabs. */
export function exporterPaiements(
  jour: string,
  { paiements, reglements }: Pick<ResumeJournee, "paiements" | "reglements">,
): void {
  // This runs outside any component, so it reads the store directly: the names are those known at
  // the moment of the export.
  const donnees = donneesLocales.getState();
  // An id without an account gives an empty text. For a payment in mode "ardoise", this name takes
  // the place of the reference in the fifth column.
  const client = (id = "") => comptesClients(donnees).get(id)?.client.nom ?? "";
  exporterCsv(traduire("paiements-{jour}.csv", { jour }), [
    [
      traduire("Date"),
      traduire("Opération"),
      traduire("Montant"),
      traduire("Mode"),
      traduire("Référence"),
      traduire("Caissier"),
    ],
    ...paiements.map(({ creeLe, commandeId, montant, mode, clientId, reference = "", caissierId }) => [
      formaterDateHeure(creeLe),
      libelleTableCommande(donnees, commandeId),
      montantPourExport(montant),
      LIBELLES_MODES[mode],
      mode === "ardoise" ? client(clientId) : reference,
      nomUtilisateur(donnees, caissierId),
    ]),
    ...reglements.map(({ creeLe, clientId, nature, montant, mode, reference = "", caissierId }) => [
      formaterDateHeure(creeLe),
      nature
        ? traduire("Carte chargée ou acompte · {client}", { client: client(clientId) })
        : traduire("Règlement d'ardoise · {client}", { client: client(clientId) }),
      montantPourExport(montant),
      LIBELLES_MODES[mode],
      reference,
      nomUtilisateur(donnees, caissierId),
    ]),
  ]);
}

/**
 * `total` is split off so that `nomAvecMesure` receives the product without it. The quantity is
 * written as it is; only the total goes through `montantPourExport`.
 */
export const exporterVentes = (jour: string, produits: readonly ProduitVendu[]): void =>
  exporterCsv(traduire("ventes-{jour}.csv", { jour }), [
    [traduire("Article"), traduire("Quantité"), traduire("Total")],
    ...produits.map(({ total, ...produit }) => [
      nomAvecMesure(produit),
      produit.qte,
      montantPourExport(total),
    ]),
  ]);
