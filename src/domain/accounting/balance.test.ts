/*
 * Checks balances, ledgers, statements and summaries against one small set of entries, whose
 * figures can be followed by hand from test to test. Amounts are signed throughout, with debits
 * positive, and a helper splits them into debit and credit lines. The same entries go through
 * balanceParTiers and comptesBalance, through grandLivre, and through the statements and the
 * summary, so a new entry in the shared list changes the expected figures of several tests at
 * once. Cases that would upset those figures, such as accounts on their wrong side, build their
 * own entries instead.
 */
import { describe, expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import { PLANS_COMPTABLES, type PlanComptable } from "@/core/settings/devises";
import { balanceParTiers, comptesBalance, grandLivre, type PeriodeComptable } from "./balance";
import { type Compte, comparerNumerosComptes } from "./comptes";
import type { Ecriture } from "./ecriture";
import type { RubriqueChiffree } from "./statements/etat";
import { bilan, compteResultat } from "./statements/etats";
import { chargesParNature, engagements, tranchesResultat } from "./synthese";

/**
 * The amount is signed: 500 is a debit and -500 a credit. The third item names a client or a
 * supplier, and is left out for postings that concern nobody.
 */
type Poste = readonly [compte: Compte, montant: number, tiers?: string];

/**
 * Turns each signed amount into a debit and a credit of which at least one is 0: -9,000 gives
 * debit 0 and credit 9,000. Nothing checks that the amounts add up to zero, so whoever writes an
 * entry has to balance it. The id is the date, hence two entries of one day share it.
 */
const ecriture = (date: Jour, ...postes: readonly Poste[]): Ecriture => ({
  id: date,
  date,
  le: date,
  journal: "OD",
  piece: "",
  libelle: "",
  lignes: postes.map(([compte, montant, tiers]) => ({
    compte,
    tiers,
    debit: Math.max(0, montant),
    credit: Math.max(0, -montant),
  })),
});

/**
 * Kept in order of date, which grandLivre needs: its opening is the running balance at the last
 * line before the period. The list covers a sale of an earlier year, one of this year before
 * March, March itself and a day after it. On 411, client:a owes 5,000 while client:b has paid
 * 3,000 without owing anything, so a net 2,000 would hide both.
 */
const LIVRE = [
  ecriture("2024-12-20", ["571", 9_000], ["701", -9_000]),
  ecriture("2025-02-10", ["571", 500], ["701", -500]),
  ecriture("2025-03-01", ["411", 5_000, "client:a"], ["701", -5_000]),
  ecriture("2025-03-05", ["601", 6_000], ["401", -6_000, "Dépôt"]),
  ecriture("2025-03-05", ["311", 500], ["6031", -500]),
  ecriture("2025-03-31", ["571", 3_000], ["411", -3_000, "client:b"]),
  ecriture("2025-03-31", ["571", 10_000], ["165", -10_000]),
  ecriture("2025-04-01", ["571", 77], ["758", -77]),
];
/**
 * The financial year begins before the period, so February's sale stays on 701 as an opening,
 * while that of December 2024 moves to 12.
 */
const MARS: PeriodeComptable = { du: "2025-03-01", au: "2025-03-31", exercice: "2025-01-01" };
const PLANS = Object.keys(PLANS_COMPTABLES) as PlanComptable[];

/**
 * Reduces each account to opening, debit, credit and closing balance, keyed by its number in the
 * chart. The order of accounts is lost here, since toEqual ignores the order of keys.
 */
const soldes = (periode: PeriodeComptable, plan: PlanComptable = "syscohada") =>
  Object.fromEntries(
    comptesBalance(balanceParTiers(LIVRE, periode), plan).map(
      ({ numero, ouverture, debit, credit, solde }) => [numero, [ouverture, debit, credit, solde]],
    ),
  );

describe("the balance", () => {
  test("opens with what was there before, and carries the results of earlier years forward", () => {
    // The 9,000 sold in 2024 opens account 12 instead of 701, which keeps February's 500. For 571,
    // the opening is 9,000 + 500 and the balance 9,500 + 13,000 = 22,500. The 77 of 1 April appear
    // nowhere, as entries after the end are skipped.
    expect(soldes(MARS)).toEqual({
      "12": [-9_000, 0, 0, -9_000],
      "165": [0, 0, 10_000, -10_000],
      "311": [0, 500, 0, 500],
      "401": [0, 0, 6_000, -6_000],
      "411": [0, 5_000, 3_000, 2_000],
      "571": [9_500, 13_000, 0, 22_500],
      "601": [0, 6_000, 0, 6_000],
      "6031": [0, 0, 500, -500],
      "701": [-500, 0, 5_000, -5_500],
    });
    // Days of an earlier year that are in the period themselves are no result carried forward.
    const hiver = { du: "2024-11-01", au: "2025-02-28", exercice: "2025-01-01" } as const;
    // December's sale now counts as a movement, so 701 shows 9,000 + 500 as credit and no account
    // 12 appears.
    expect(soldes(hiver)).toEqual({ "571": [0, 9_500, 0, 9_500], "701": [0, 0, 9_500, -9_500] });
  });

  test("shows accounts that a chart doesn't tell apart as one, in the order of their numbers", () => {
    // 601 and 6031 share number 71 in this chart: a debit of 6,000 and a credit of 500 leave
    // 5,500.
    expect(soldes(MARS, "pgc-ao")).toMatchObject({ "71": [0, 6_000, 500, 5_500] });
    // First groups compare as text, which puts 104 before 12 and 4191 before 42; later groups
    // compare as numbers, which puts 75.2.9 before 75.2.11.
    const numeros = ["71.4", "75.3", "26", "71", "75.2.11", "104", "12", "75.2.9", "4191", "42"];
    expect(numeros.sort(comparerNumerosComptes)).toEqual([
      "104",
      "12",
      "26",
      "4191",
      "42",
      "71",
      "71.4",
      "75.2.9",
      "75.2.11",
      "75.3",
    ]);
  });

  test.each(PLANS)("agrees with the ledger of each account and of each person on it (%s)", (plan) => {
    for (const compte of comptesBalance(balanceParTiers(LIVRE, MARS), plan))
      for (const { tiers, ouverture, solde } of [{ ...compte, tiers: undefined }, ...compte.tiers]) {
        // An undefined third party takes in every line of the account, while an empty name takes
        // those without one. All accounts grouped under a number are passed together, such as 601
        // and 6031 in Angola's chart. The last line's balance can stand for the closing one
        // because each account here except 12 has moved in March.
        const livre = grandLivre(LIVRE, compte.comptes, MARS, tiers);
        // What is carried forward has no lines of its own.
        if (compte.comptes.includes("12")) expect(livre).toEqual({ ouverture: 0, lignes: [] });
        else expect([livre.ouverture, livre.lignes.at(-1)?.solde]).toEqual([ouverture, solde]);
      }
  });
});

describe("the statements", () => {
  // A rubric is known by its reference or, without one, by its title, followed by one amount for
  // each period asked for.
  const lire = (rubriques: readonly RubriqueChiffree[]) =>
    rubriques.map(({ ref, libelle, montants }) => [ref ?? libelle, ...montants].join(" "));

  test("set each client on its own side, and count what goods cost", () => {
    const { actif, passif, totaux } = bilan("syscohada", LIVRE, MARS);
    // Assets hold the full 5,000 of client:a: 500 of stock + 5,000 + 22,500 of cash make 28,000.
    expect(lire(actif)).toEqual(["BB 500", "BI 5000", "BK 5500", "BS 22500", "BT 22500", "BZ 28000"]);
    // The 3,000 of client:b stand here instead of reducing the assets. The year's result is 0,
    // from sales of 5,500 less purchases of 6,000 plus 500 of stock: 9,000 + 0 + 10,000 + 3,000 +
    // 6,000 = 28,000.
    expect(lire(passif)).toEqual([
      "CA 0",
      "CH 9000",
      "CJ 0",
      "CP 9000",
      "DA 10000",
      "DF 19000",
      "DI 3000",
      "DJ 6000",
      "DP 9000",
      "DZ 28000",
    ]);
    expect(totaux).toEqual([28_000, 28_000]);
    const fevrier = { du: "2025-02-01", au: "2025-02-28" } as const;
    // The second column is the period compared with. Unlike the result in the balance sheet, which
    // runs from the start of the year, these amounts cover the period alone: March gives 5,000 -
    // 6,000 + 500 = -500, February 500.
    expect(lire(compteResultat("syscohada", LIVRE, MARS, fevrier)).slice(0, 5)).toEqual([
      "TA 5000 500",
      "RA -6000 0",
      "RB 500 0",
      "XA -500 500",
      "XB 5000 500",
    ]);
  });

  test("give the result of the financial year, also for a week that began in the year before", () => {
    const semaine = { du: "2024-12-16", au: "2025-02-10", exercice: "2025-01-01" } as const;
    // December's 9,000 are carried forward although their day lies within the week's period, and
    // only February's 500 count as this year's result. The balance differs here: it leaves such
    // days on 701.
    expect(lire(bilan("syscohada", LIVRE, semaine).passif).slice(0, 3)).toEqual([
      "CA 0",
      "CH 9000",
      "CJ 500",
    ]);
  });

  test("hold whatever stands on the wrong side, in every chart", () => {
    // Capital with a debit balance, and a till and a bank account that are both overdrawn.
    const livre = [
      ecriture("2025-03-01", ["104", 2_000], ["571", -2_000]),
      ecriture("2025-03-01", ["631", 700], ["521", -700]),
    ];
    // Skips the first chart, so the two expected lists depend on the order of the keys in
    // PLANS_COMPTABLES. The till's -2,000 stay among the assets as a negative amount, whereas the
    // bank's -700 are not counted there.
    const [, ...montants] = PLANS.map((plan) => bilan(plan, livre, MARS).actif);
    expect(montants.map(lire)).toEqual([
      ["10 -2000", "Total do activo -2000"],
      ["Caixa e bancos -2000", "Total dos activos -2000"],
    ]);
    for (const plan of PLANS) {
      const { totaux } = bilan(plan, livre, MARS);
      // Both sides have to agree even when they are negative, whichever side an overdrawn account
      // is put on.
      expect(totaux[0]).toBe(totaux[1]);
      expect(compteResultat(plan, livre, MARS).at(-1)?.montants).toEqual([-700]);
      // Without entries, rubrics that are not totals have to disappear. An empty list would pass
      // as well.
      expect(compteResultat(plan, [], MARS).every(({ total }) => total)).toBe(true);
    }
  });
});

describe("the summary", () => {
  test("cuts a period into days, weeks that end on Sundays, or months", () => {
    // Keeps the step, the number of slices, the end of the first and both ends of the last, which
    // is where a slice may be cut short by the period.
    const couper = (du: Jour, au: Jour) => {
      const { pas, tranches } = tranchesResultat([], { du, au });
      return [pas, tranches.length, tranches[0]?.au, tranches.at(-1)?.du, tranches.at(-1)?.au];
    };
    // 31 days still go by day, 42 and 120 by week, 147 by month. From Wednesday 5 March the first
    // week ends on Sunday the 9th after five days, and the last one holds just 14 and 15 April.
    expect([
      couper("2025-03-01", "2025-03-31"),
      couper("2025-03-05", "2025-04-15"),
      couper("2025-01-01", "2025-04-30"),
      couper("2025-01-15", "2025-06-10"),
    ]).toEqual([
      ["jour", 31, "2025-03-01", "2025-03-31", "2025-03-31"],
      ["semaine", 7, "2025-03-09", "2025-04-14", "2025-04-15"],
      ["semaine", 18, "2025-01-05", "2025-04-28", "2025-04-30"],
      ["mois", 6, "2025-01-31", "2025-06-01", "2025-06-10"],
    ]);
    const { tranches } = tranchesResultat(LIVRE, { du: "2025-03-01", au: "2025-04-01" });
    // These 32 days are cut into weeks. Purchases of 6,000 less 500 of stock make charges of
    // 5,500. The 77 on 758 raise the result without being turnover, and the deposit of 10,000
    // touches neither.
    expect(tranches.filter(({ resultat }) => resultat)).toMatchObject([
      { au: "2025-03-02", chiffreAffaires: 5_000, charges: 0, resultat: 5_000 },
      { au: "2025-03-09", chiffreAffaires: 0, charges: 5_500, resultat: -5_500 },
      { au: "2025-04-01", chiffreAffaires: 0, charges: 0, resultat: 77 },
    ]);
  });

  test("tells what each side owes, and where the money went", () => {
    const lignes = balanceParTiers(LIVRE, MARS);
    // Positive amounts are owed to the business, negative ones by it. The lines by third party are
    // passed in, not the grouped accounts, so the two clients stay apart.
    expect(engagements(lignes).map(({ libelle, montant }) => [libelle, montant])).toEqual([
      ["Dû par les clients", 5_000],
      ["Crédit des clients", -3_000],
      ["Cautions et consignes", -10_000],
      ["Dû aux fournisseurs", -6_000],
    ]);
    // The statement has -6,000 and 500 on two rubrics; here they become one cost with a positive
    // sign.
    expect(chargesParNature(compteResultat("syscohada", LIVRE, MARS))).toEqual([
      { libelle: "Coût des marchandises vendues", montant: 5_500 },
    ]);
  });
});
