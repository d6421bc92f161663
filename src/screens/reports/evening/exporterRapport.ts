/*
 * Flattens the closing report into one CSV table, in which sales, takings, debts, losses, expenses
 * and the rest share the same six columns. The first column names the kind of row, so a single
 * file can be filtered by it. `rangeesRapport` builds the rows without side effects, mostly
 * through `fait`, and `exporterRapport` writes them under the name of the period.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { montantPourExport } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { exporterCsv } from "@/devices/output/fichiers";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { type Fait, LIBELLES_REDUCTIONS } from "@/domain/reports/lignesRapport";
import type { RapportCloture } from "@/domain/reports/rapportCloture";
import { MOTIFS_PERTE } from "@/domain/stock/unites";
import { libelleAvance } from "./sectionsRapport";

/**
 * Heading, quantity and amount share a row, hence both types.
 */
type Rangee = (string | number)[];

/** What adds up a day has none. */
const instant = (creeLe: string): string => creeLe && formaterDateHeure(creeLe);

/**
 * The order of the cells must match the heading row: section, date, label, quantity, amount,
 * detail. An event without a quantity counts as 1. Articles and takings by channel are sums, so
 * they pass an empty `creeLe` and their date cell stays blank.
 */
const fait = (
  rubrique: string,
  { creeLe, montant }: Fait,
  { libelle, detail, qte = 1 }: { libelle: string; detail: string; qte?: number },
): Rangee => [rubrique, instant(creeLe), libelle, qte, montantPourExport(montant), detail];

/** `valeurs`: what each loss cost, for those who may see it. */
export function rangeesRapport(rapport: RapportCloture, valeurs: readonly number[] | undefined): Rangee[] {
  // A null channel gives an empty cell.
  const canal = (cle: keyof typeof LIBELLES_CANAUX | null) => (cle ? LIBELLES_CANAUX[cle] : "");
  // Returns and refunds are negated here, because the report holds them as positive amounts: a
  // return of 1 500 is written as -1 500. The other amounts keep the sign they come with. Losses
  // build their row by hand, since `fait` needs an amount and theirs may have to stay blank:
  // without `valeurs` the cell is empty, which differs from a cost of 0. With it, the cost is
  // found by the position of the loss, and a missing one counts as 0.
  return [
    [
      traduire("Rubrique¦section"),
      traduire("Date"),
      traduire("Libellé"),
      traduire("Quantité"),
      traduire("Montant"),
      traduire("Détail"),
    ],
    ...rapport.articles.map(({ nom, qte, total, categorie }) =>
      fait(traduire("Ventes"), { creeLe: "", montant: total }, { libelle: nom, detail: categorie, qte }),
    ),
    ...rapport.ventes.retours.map(({ creeLe, montant, ticket, motif }) =>
      fait(traduire("Retours"), { creeLe, montant: -montant }, { libelle: ticket, detail: motif }),
    ),
    ...rapport.encaissements.map(({ canal: recu, nombre, attendu }) =>
      fait(
        traduire("Encaissements"),
        { creeLe: "", montant: attendu },
        { libelle: canal(recu), detail: "", qte: nombre },
      ),
    ),
    ...rapport.mobile.map((recu) =>
      fait(canal(recu.canal), recu, {
        libelle: recu.pour,
        detail: joindre(recu.reference, recu.telephone, recu.caissier),
      }),
    ),
    ...rapport.impayes.map((vente) =>
      fait(traduire("Impayés"), vente, { libelle: vente.client, detail: vente.table }),
    ),
    ...rapport.avances.map((avance) =>
      fait(libelleAvance(avance), avance, { libelle: avance.client, detail: canal(avance.canal) }),
    ),
    ...rapport.prepayes.map((vente) =>
      fait(traduire("Payé avec la carte prépayée ou l’acompte"), vente, {
        libelle: vente.client,
        detail: vente.table,
      }),
    ),
    ...rapport.remboursements.map(({ creeLe, montant, client, motif }) =>
      fait(
        traduire("Remboursé au client"),
        { creeLe, montant: -montant },
        { libelle: client, detail: motif },
      ),
    ),
    ...rapport.reductions.map((reduction) =>
      fait(LIBELLES_REDUCTIONS[reduction.nature], reduction, {
        libelle: reduction.motif,
        detail: reduction.table,
      }),
    ),
    ...rapport.avaries.map(
      ({ creeLe, nom, quantite, motif }, rang): Rangee => [
        traduire("Avaries"),
        instant(creeLe),
        nom,
        quantite,
        valeurs ? montantPourExport(valeurs[rang] ?? 0) : "",
        MOTIFS_PERTE[motif],
      ],
    ),
    ...rapport.annulations.map((annulation) =>
      fait(traduire("Annulations"), annulation, {
        libelle: annulation.nom,
        detail: annulation.motif,
        qte: annulation.qte,
      }),
    ),
    ...rapport.depenses.map((depense) =>
      fait(traduire("Dépenses"), depense, { libelle: depense.libelle, detail: depense.motif }),
    ),
  ];
}

/** `periode`: the day or the month. */
export const exporterRapport = (periode: string, ...contenu: Parameters<typeof rangeesRapport>): void =>
  exporterCsv(traduire("rapport-{periode}.csv", { periode }), rangeesRapport(...contenu));
