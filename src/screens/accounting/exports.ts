/*
 * Writes the books of the chosen period as CSV tables: the journal, the balance and the income
 * statement. The three exports start from the same accounts that the screen reads and put both
 * dates of the period in the file name. Amounts go through a single export format.
 */
import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { exporterCsv } from "@/devices/output/fichiers";
import { comptesBalance } from "@/domain/accounting/balance";
import { tableFec } from "@/domain/accounting/fec";
import { compteResultat } from "@/domain/accounting/statements/etats";
import { MODELES_ETATS } from "@/domain/accounting/statements/modeles";
import { codesAuxiliaires } from "@/domain/accounting/tiers";
import type { Comptes } from "./comptes";
import { libellePeriode } from "./libellePeriode";

/**
 * Splits a signed balance over two columns, debit being positive: 1,200 gives 1,200 here and 0 in
 * `enCredit`, while -300 gives 0 here and 300 there.
 */
const enDebit = (montant: number) => montantPourExport(Math.max(0, montant));
const enCredit = (montant: number) => montantPourExport(Math.max(0, -montant));

/** The journal as the accountant's program reads it. */
export function exporterFec(comptes: Comptes): void {
  const { donnees, ecritures, periode, plan, nomTiers, aujourdhui } = comptes;
  const { du, au } = periode;
  const codeTiers = codesAuxiliaires(donnees, aujourdhui);
  exporterCsv(
    traduire("ecritures-{du}-{au}.csv", { du, au }),
    tableFec(ecritures, periode, { plan, codeTiers, nomTiers, montant: montantPourExport }),
  );
}

/**
 * Opening and closing balances are signed and have to be split by side; the movements already come
 * as two totals and are written as they are.
 */
export function exporterBalance({ lignes, periode: { du, au }, plan }: Comptes): void {
  exporterCsv(traduire("balance-{du}-{au}.csv", { du, au }), [
    [
      traduire("Compte"),
      traduire("Intitulé"),
      traduire("Ouverture débit"),
      traduire("Ouverture crédit"),
      traduire("Mouvements débit"),
      traduire("Mouvements crédit"),
      traduire("Solde débit"),
      traduire("Solde crédit"),
    ],
    ...comptesBalance(lignes, plan).map(({ numero, intitule, ouverture, debit, credit, solde }) => [
      numero,
      intitule,
      enDebit(ouverture),
      enCredit(ouverture),
      montantPourExport(debit),
      montantPourExport(credit),
      enDebit(solde),
      enCredit(solde),
    ]),
  ]);
}

/**
 * Computed again with the country's own plan, since `resultat` in the accounts is in SYSCOHADA
 * whatever the country.
 */
export function exporterResultat({ ecritures, periode, precedente, plan }: Comptes): void {
  const { du, au } = periode;
  const { reference } = MODELES_ETATS[plan];
  // Gives one cell or none, so the reference column appears in the header and the rows together or
  // not at all. A row without a reference still gets an empty cell, which keeps its amounts under
  // the right headings.
  const references = (ref: string | undefined) => (reference ? [ref ?? ""] : []);
  exporterCsv(traduire("compte-de-resultat-{du}-{au}.csv", { du, au }), [
    [...references(reference), traduire("Rubrique"), libellePeriode(periode), libellePeriode(precedente)],
    ...compteResultat(plan, ecritures, periode, precedente).map(({ ref, libelle, montants }) => [
      ...references(ref),
      libelle,
      ...montants.map((montant) => montantPourExport(montant)),
    ]),
  ]);
}
