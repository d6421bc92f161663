/*
 * Checks the pay calculation against figures worked out by hand. Most cases describe only what
 * differs from an ordinary month; `payer` completes them into the full input of `calculerPaie`,
 * and the result is compared on the listed fields. The last group calls `cotisations` directly, to
 * test the countries' rules on a gross amount without a person or a month. June 2026 is the usual
 * month: it begins on a Monday and has 30 days, 26 of them working days, Monday to Saturday.
 */
import { describe, expect, test } from "vitest";
import type { Jour, Mois } from "@/core/data/documents/formes";
import type { Absence, FicheEmploye, LignePaie, Retard } from "@/core/data/documents/personnel";
import { listeJours } from "@/core/settings/jours";
import { calculerPaie, type DonneesPaie, type ElementsPaie } from "./calculerPaie";
import { cotisations } from "./cotisations";
import type { SalaireDepuis } from "./donneesPersonnel";
import { heuresSupplementaires } from "./heuresSup";
import { libellesCotisations, REGLAGES_PAIE_DEFAUT, reglagesPaiePays } from "./reglagesPaie";

const AWA = "employe:awa";
/**
 * Amounts are whole numbers of the smallest unit written: 100 is 100 F without decimals, but one
 * unit of money with two.
 */
const FRANCS = { decimales: 0 };
const CENTIMES = { decimales: 2 };

/**
 * Whatever a case leaves out gets its default in `payer`.
 */
interface Cas {
  mois?: Mois;
  salaire?: FicheEmploye["salaire"];
  /** A later salary. */
  puis?: SalaireDepuis;
  /**
   * Spread over the default record one level deep: a `contrat` given here replaces the whole
   * contract, so it must bring its own `type` and `debut`.
   */
  fiche?: Partial<FicheEmploye>;
  /** Minutes by day, of the month and of the days before it. */
  heures?: Record<Jour, number>;
  absences?: Partial<Absence>[];
  /** Minutes late by day. */
  retards?: Record<Jour, number>;
  justifies?: readonly Jour[];
  elements?: Partial<ElementsPaie>;
  avances?: DonneesPaie["avances"];
  reglages?: DonneesPaie["reglages"];
}

/**
 * `parMois` is declared further down. That works because a default is evaluated at the call, and
 * `payer` is called inside tests, once the module has loaded.
 */
function payer({ mois = "2026-06", salaire = parMois(300_000), ...cas }: Cas): LignePaie {
  // One list of days feeds two maps: dates that begin with `mois` are the month's, the others go
  // to `heuresAvant`, where a week begun in the month before finds its first days.
  const jours = Object.entries(cas.heures ?? {}) as [Jour, number][];
  // An absence is unpaid unless the case says otherwise, as the spread comes after the default.
  const absences = (cas.absences ?? []).map((absence) => ({ payee: false, ...absence }) as Absence);
  return calculerPaie({
    fiche: {
      id: AWA,
      nom: "Awa",
      poste: "Cuisine",
      contrat: { type: "cdi", debut: "2020-01-01" },
      ...cas.fiche,
    },
    salaires: [{ ...salaire, depuis: "2020-01-01" }, ...(cas.puis ? [cas.puis] : [])],
    mois,
    elements: { primes: [], retenues: [], ...cas.elements },
    reglages: cas.reglages ?? REGLAGES_PAIE_DEFAUT,
    libelles: libellesCotisations(REGLAGES_PAIE_DEFAUT, "CM"),
    absences,
    retards: Object.entries(cas.retards ?? {}).map(([jour, minutes]) => ({
      employeId: AWA,
      jour: jour as Jour,
      minutes,
      calcule: minutes,
      note: { justifie: cas.justifies?.includes(jour as Jour) } as Retard,
    })),
    heures: new Map(jours.filter(([jour]) => jour.startsWith(mois))),
    heuresAvant: new Map(jours.filter(([jour]) => !jour.startsWith(mois))),
    avances: cas.avances ?? [],
  });
}

/**
 * `as const` keeps `periode` a literal instead of a plain string. These helpers must stay above
 * the tables, which call them while the module loads.
 */
const parMois = (montant: number) => ({ montant, periode: "mois" }) as const;
const parJour = (montant: number) => ({ montant, periode: "jour" }) as const;
const parHeure = (montant: number) => ({ montant, periode: "heure" }) as const;
/**
 * Both ends count and hours become minutes: 2026-06-08 to 06-12 at 10 hours gives five days of
 * 600, a week of 50 hours.
 */
const chaqueJour = (du: Jour, au: Jour, heures: number) =>
  Object.fromEntries(listeJours(du, au).map((jour) => [jour, heures * 60]));

// The net is 300 000 - 12 600 - 3 000 - 15 573 - 1 557 = 267 270. The employer's charges come on
// top of the gross instead: 300 000 + 46 350 = 346 350.
test("a full month in Cameroon", () => {
  expect(payer({})).toMatchObject({
    base: 300_000,
    brut: 300_000,
    cnps: 12_600,
    cfc: 3_000,
    irpp: 15_573,
    cac: 1_557,
    net: 267_270,
    chargesPatronales: 46_350,
    coutEmployeur: 346_350,
  });
});

// Entry and exit count calendar days (15 of 30 is half), absences count working days. June 4 to 7
// holds three, and a day told twice counts once: 300 000 × 3 / 26 = 34 615. A month of 27 working
// days divides by 27: 300 000 × 26 / 27 = 288 889. By the day, five clocked days and two of leave
// (June 6 and 8) make 7 × 5 000; by the hour, 7.5 + 3 × 40 / 6 = 27.5 hours. Lateness costs 1 500
// an hour on 260 000, so 30 minutes take 750.
test.each<[string, Cas, Partial<LignePaie>]>([
  [
    "hired on the 16th of 30 days",
    { fiche: { contrat: { type: "cdi", debut: "2026-06-16" } } },
    { base: 150_000 },
  ],
  ["gone on the 15th", { fiche: { sortie: { date: "2026-06-15", motif: "" } } }, { base: 150_000 }],
  [
    "three unpaid days, told twice, and a Sunday",
    {
      absences: [
        { du: "2026-06-04", au: "2026-06-07" },
        { du: "2026-06-04", au: "2026-06-05" },
      ],
    },
    { joursAbsence: 3, retenueAbsence: 34_615, brut: 265_385 },
  ],
  [
    "no day worked in a month of 24 working days",
    { mois: "2026-02", absences: [{ du: "2026-01-20", au: "2026-03-10" }] },
    { joursAbsence: 24, retenueAbsence: 300_000, brut: 0, net: 0 },
  ],
  [
    "one day worked of the 27 of July 2027",
    { mois: "2027-07", absences: [{ du: "2027-07-02", au: "2027-07-31" }] },
    { joursAbsence: 26, retenueAbsence: 288_889 },
  ],
  [
    "by the day: what was clocked and the paid leave, without the Sunday and the day worked during it",
    {
      salaire: parJour(5_000),
      heures: chaqueJour("2026-06-01", "2026-06-05", 8),
      absences: [
        { du: "2026-06-05", au: "2026-06-08", payee: true },
        { du: "2026-06-10", au: "2026-06-12" },
      ],
    },
    { base: 35_000, retenueAbsence: 0, joursAbsence: 0 },
  ],
  [
    "by the day: none, when the manager says so",
    { salaire: parJour(5_000), elements: { jours: 0 } },
    { base: 0 },
  ],
  [
    "by the hour: paid leave counts a sixth of the legal week",
    {
      salaire: parHeure(600),
      heures: chaqueJour("2026-06-01", "2026-06-01", 7.5),
      absences: [{ du: "2026-06-02", au: "2026-06-04", payee: true }],
    },
    { base: 600 * 27.5 },
  ],
  [
    "lateness that nobody justified, at the hourly rate",
    {
      salaire: parMois(260_000),
      retards: { "2026-06-02": 30, "2026-06-03": 20 },
      justifies: ["2026-06-03"],
      elements: { retenirRetards: true },
    },
    { retenueRetards: 750, brut: 259_250 },
  ],
  [
    "lateness of somebody paid by the hour",
    { salaire: parHeure(600), retards: { "2026-06-02": 50 }, elements: { retenirRetards: true } },
    { brut: 0 },
  ],
])("pays %s", (_, cas, attendu) => {
  // Only the fields named in the case are compared, so a failure points at the rule under test;
  // nested arrays must still match in length.
  expect(payer(cas)).toMatchObject(attendu);
});

// Each part of the month is counted at the salary in force on its days, the 16th being the first
// at the new one.
describe("a raise pays from its day on", () => {
  const duSeize = (montant: number, periode: SalaireDepuis["periode"] = "mois"): SalaireDepuis => ({
    montant,
    periode,
    depuis: "2026-06-16",
  });
  // Half of 300 000 and half of 360 000 make 330 000. With 260 000 then 520 000, an absent day
  // costs 10 000 then 20 000, and an hour late 1 500 then 3 000. The week from the 15th ends after
  // the raise, so both its extra hours are paid at 3 000. From month to day: 150 000, then five
  // clocked days at 10 000, those before the 16th being covered by the monthly half. Twenty typed
  // days split evenly, as each half has 13 working days: 10 × 5 000 + 10 × 7 000.
  test.each<[string, Cas, Partial<LignePaie>]>([
    ["half a month at each salary", { puis: duSeize(360_000) }, { base: 330_000 }],
    [
      "days not worked, at the salary that they would have brought",
      {
        salaire: parMois(260_000),
        puis: duSeize(520_000),
        absences: [
          { du: "2026-06-15", au: "2026-06-15" },
          { du: "2026-06-16", au: "2026-06-16" },
        ],
      },
      { base: 390_000, joursAbsence: 2, retenueAbsence: 30_000 },
    ],
    [
      "lateness too",
      {
        salaire: parMois(260_000),
        puis: duSeize(520_000),
        retards: { "2026-06-15": 60, "2026-06-16": 60 },
        elements: { retenirRetards: true },
      },
      { retenueRetards: 4_500 },
    ],
    [
      "overtime at the salary on which its week ends",
      {
        salaire: parMois(260_000),
        puis: duSeize(520_000),
        heures: {
          ...chaqueJour("2026-06-08", "2026-06-13", 7),
          ...chaqueJour("2026-06-15", "2026-06-20", 7),
        },
      },
      { montantHeuresSup: 2 * 1_500 * 1.2 + 2 * 3_000 * 1.2 },
    ],
    [
      "from the month to the day",
      { puis: duSeize(10_000, "jour"), heures: chaqueJour("2026-06-10", "2026-06-20", 8) },
      { base: 200_000 },
    ],
    [
      "days that were typed, shared between the two",
      { salaire: parJour(5_000), puis: { ...parJour(7_000), depuis: "2026-06-16" }, elements: { jours: 20 } },
      { base: 120_000 },
    ],
    [
      "the next month, when it comes later",
      { puis: { ...duSeize(400_000), depuis: "2026-07-01" } },
      { base: 300_000 },
    ],
  ])("%s", (_, cas, attendu) => {
    expect(payer(cas)).toMatchObject(attendu);
  });
});

describe("overtime", () => {
  // Hours beyond 40 a week are overtime, paid in the month where the week ends. At 1 500 an hour,
  // 50 hours give 8 × 1 800 + 2 × 1 950 = 18 300. Someone who leaves on July 30 is paid for the
  // unfinished week at once: four days of 12 hours, 8 beyond 40, with the 31st ignored. By the
  // day, 8 000 for 8 hours makes 1 000 an hour: the 12 hours beyond 8 a day are paid plain, and
  // the tiers add only 200, 300 and 400 an hour.
  test.each<[string, Cas, LignePaie["heuresSup"], number]>([
    [
      "a week of 50 hours at 1 500 F an hour",
      { salaire: parMois(260_000), heures: chaqueJour("2026-06-08", "2026-06-12", 10) },
      [
        { heures: 8, majoration: 20 },
        { heures: 2, majoration: 30 },
      ],
      18_300,
    ],
    [
      "a week that ends in the month, with its days of the month before",
      { salaire: parMois(260_000), mois: "2026-08", heures: chaqueJour("2026-07-27", "2026-08-01", 8) },
      [{ heures: 8, majoration: 20 }],
      14_400,
    ],
    [
      "no week that ends in the next month",
      { salaire: parMois(260_000), mois: "2026-07", heures: chaqueJour("2026-07-27", "2026-07-31", 12) },
      [],
      0,
    ],
    [
      "unless the person leaves",
      {
        salaire: parMois(260_000),
        mois: "2026-07",
        heures: chaqueJour("2026-07-27", "2026-07-31", 12),
        fiche: { sortie: { date: "2026-07-30", motif: "" } },
      },
      [{ heures: 8, majoration: 20 }],
      14_400,
    ],
    [
      "by the day: straight hours beyond 8 a day, and the surcharges alone",
      { salaire: parJour(8_000), heures: chaqueJour("2026-06-08", "2026-06-13", 10) },
      [
        { heures: 8, majoration: 20 },
        { heures: 8, majoration: 30 },
        { heures: 4, majoration: 40 },
      ],
      12_000 + 1_600 + 2_400 + 1_600,
    ],
    [
      "plain, where nothing is paid on top",
      {
        salaire: parMois(260_000),
        heures: chaqueJour("2026-06-08", "2026-06-12", 10),
        reglages: { ...REGLAGES_PAIE_DEFAUT, majorations: [] },
      },
      [{ heures: 10, majoration: 0 }],
      15_000,
    ],
    [
      "several weeks, a line for each surcharge",
      { salaire: parMois(260_000), heures: chaqueJour("2026-06-01", "2026-06-14", 7) },
      [
        { heures: 16, majoration: 20 },
        { heures: 2, majoration: 30 },
      ],
      32_700,
    ],
  ])("%s", (_, cas, heuresSup, montantHeuresSup) => {
    expect(payer(cas)).toMatchObject({ heuresSup, montantHeuresSup });
  });

  // The argument is in minutes: 3600 is 60 hours, 20 of them beyond 40.
  test("a week of 60 hours goes through the three tiers", () => {
    expect(heuresSupplementaires(3600, REGLAGES_PAIE_DEFAUT).map(({ heures }) => heures)).toEqual([8, 8, 4]);
  });
});

// Advances are taken in the order given until the net reaches 0: 60 000 whole, then 40 000 of the
// 70 000, which leaves 30 000 for later.
test("what the net can't bear of the advances waits for the next pay", () => {
  const avances = [
    { id: "a", montant: 60_000 },
    { id: "b", montant: 70_000 },
  ];
  // A deep copy, because the switches below are nested: changing the shared defaults would alter
  // the tests that run afterwards.
  const reglages = structuredClone(REGLAGES_PAIE_DEFAUT);
  // With no contribution or tax, the whole 100 000 is left to bear the advances, which keeps the
  // sums easy to follow.
  for (const regle of [reglages.cnps, reglages.cfc, reglages.irpp]) regle.actif = false;
  const salaire = parMois(100_000);
  expect(payer({ salaire, avances, reglages })).toMatchObject({
    avances: 100_000,
    avancesRetenues: [
      { id: "a", montant: 60_000 },
      { id: "b", montant: 40_000 },
    ],
    avancesReportees: 30_000,
    net: 0,
  });
  // The record's own deductions go before the advances and are taken whole, even below zero: 100
  // 000 - 120 000 = -20 000. Nothing is left for the advances, so all 130 000 wait, and the
  // deduction of 0 gets no row.
  const retenues = [
    { libelle: "Prêt", montant: 120_000 },
    { libelle: "Rien", montant: 0 },
  ];
  expect(payer({ salaire, avances, reglages, fiche: { retenues } })).toMatchObject({
    retenues: [{ libelle: "Prêt", montant: 120_000 }],
    avances: 0,
    avancesReportees: 130_000,
    net: -20_000,
  });
});

describe("the countries' rules", () => {
  // The amounts sit on either side of thresholds and ceilings. In the first Cameroon row `cnps` is
  // 4.2 % of the gross, 2 604 on 61 999; on 900 000 that would be 37 800, but 31 500 is expected,
  // which is 4.2 % of 750 000, while `cfc` stays at 1 % of the whole.
  test.each([
    ["CM", 61_999, { cnps: 2_604, cfc: 620, irpp: 0 }],
    ["CM", 62_000, { irpp: 0 }],
    ["CM", 70_000, { irpp: 439 }],
    ["CM", 900_000, { cnps: 31_500, cfc: 9_000 }],
    ["GA", 2_000_000, { cnps: 75_000, cfc: 40_000, irpp: 0, cac: 0 }],
    ["SN", 500_000, { cnps: 24_192, cfc: 0, irpp: 0 }],
    ["ML", 100_000, { cnps: 3_600, cfc: 3_060 }],
  ])("%s, gross %i F", (pays, brut, attendu) => {
    expect(cotisations(brut, reglagesPaiePays(pays, FRANCS))).toMatchObject(attendu);
  });

  // Dependants lower the tax but never below 0: on 20 600, 35 is due with none and nothing with
  // one.
  test.each([
    ["AO", 300_000, 0, { cnps: 9_000, irpp: 47_630 }],
    ["AO", 150_000, 0, { cnps: 4_500, irpp: 0 }],
    ["MZ", 25_000, 0, { irpp: 612.5 }],
    ["MZ", 25_000, 2, { irpp: 537.5 }],
    ["MZ", 25_000, 9, { irpp: 462.5 }],
    ["MZ", 20_600, 1, { irpp: 0 }],
    ["MZ", 20_600, 0, { irpp: 35 }],
  ])("%s, gross %i, with %i dependants", (pays, brut, personnes, attendu) => {
    // Multiplied by 100 on the way in and divided on the way out, so the table can be read in
    // whole units: 612.5 is 61 250 inside the calculation.
    const centimes = cotisations(brut * 100, reglagesPaiePays(pays, CENTIMES), personnes);
    const unites = Object.fromEntries(Object.entries(centimes).map(([nom, montant]) => [nom, montant / 100]));
    expect(unites).toMatchObject(attendu);
  });

  test("count in the decimals that the establishment writes", () => {
    // The same salary written with 0 and with 3 decimals must give the same tax, so the thresholds
    // and fixed sums of the rules have to scale with the amounts.
    const irt = (brut: number, decimales: number) =>
      cotisations(brut, reglagesPaiePays("AO", { decimales })).irpp;
    expect(irt(300_000, 0)).toBe(47_630);
    expect(irt(300_000_000, 3)).toBe(47_630_000);
    // Nothing is due up to 150 000 Kz, also where no cents are counted.
    const sansCaisse = reglagesPaiePays("AO", FRANCS);
    // Without this contribution the taxed amount equals the gross, which lets the next check stand
    // exactly on the threshold: 150 000 owes nothing, one more owes 12 500 at once.
    sansCaisse.cnps.actif = false;
    expect([150_000, 150_001].map((brut) => cotisations(brut, sansCaisse).irpp)).toEqual([0, 12_500]);
  });
});
