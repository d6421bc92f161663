/*
 * Builds whole payslips from raw records and compares the amounts. The first test feeds one month
 * with punches, a slot, an unpaid absence and an advance, then projects it again under other
 * settings and after validation. The second projects February and March side by side and checks
 * which month a later change of contract, deductions or settings reaches. Amounts are mostly
 * checked as differences from a base payslip, so the tests don't depend on every default rate.
 */
import { expect, test } from "vitest";
import type { Jour, Mois } from "@/core/data/documents/formes";
import type { Employe, ModifEmploye, Pointage } from "@/core/data/documents/personnel";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { joursOuvres, listeJours } from "@/core/settings/jours";
import { elementsOublies } from "./calculerPaie";
import { fichesEmployes } from "./donneesPersonnel";
import { brutDepuisValidation, projeterPaie, SANS_ELEMENTS } from "./projeterPaie";
import { REGLAGES_PAIE_DEFAUT } from "./reglagesPaie";

const AWA = "employe:awa";

test("a month's payslip joins what was clocked, planned, noted, granted and advanced", () => {
  const heure = (jour: Jour, texte: string) => `${jour}T${texte}:00.000Z`;
  // Times are in UTC while Douala is one hour ahead, so 07:00 here is 08:00 there. On June 3 the
  // punch at 07:30 is 08:30 local, 30 minutes after the planned start. The May punches must stay
  // out of June's figures.
  const pointages = listeJours("2026-05-28", "2026-06-30")
    .filter((jour) => joursOuvres(jour, jour) && jour !== "2026-06-10")
    .flatMap((jour) => [
      { employeId: AWA, sens: "arrivee", creeLe: heure(jour, jour === "2026-06-03" ? "07:30" : "07:00") },
      // The last Friday's departure is missing.
      ...(jour === "2026-06-26" ? [] : [{ employeId: AWA, sens: "depart", creeLe: heure(jour, "14:00") }]),
    ]) as Pointage[];
  const donnees = listesEssai({
    employes: [
      {
        ...({
          _id: AWA,
          nom: "Awa",
          poste: "Cuisine",
          contrat: { type: "cdi", debut: "2025-01-01" },
        } as Partial<Employe> as Employe),
        salaire: { montant: 260_000, periode: "mois" },
      },
    ],
    pointages,
    plannings: [
      {
        semaine: "2026-06-01",
        creneaux: [{ employeId: AWA, jour: "2026-06-03", debut: "08:00", fin: "15:00" }],
      },
    ],
    absences: [{ employeId: AWA, nature: "permission", du: "2026-06-10", au: "2026-06-10", payee: false }],
    avancesSalaire: [
      { _id: "a", employeId: AWA, montant: 20_000, mode: "momo", creeLe: heure("2026-06-12", "12:00") },
    ],
  });
  const fiche = fichesEmployes(donnees).get(AWA)!;
  // Withholding for lateness has to be on for the 30 minutes to cost anything.
  const reglages = { ...REGLAGES_PAIE_DEFAUT, retards: { tolerance: 10, retenir: true } };
  // Two versions of the settings: the first from January, the second made on July 1 with a legal
  // week of 35 hours. Without a starting month the second leaves June alone; with June given it
  // reaches back.
  const saisis = (depuis?: Mois) =>
    listesEssai({
      reglagesPersonnel: [reglages, { ...reglages, dureeLegale: 35 }].map((paie, rang) => ({
        _id: `reglages_personnel:${rang}` as const,
        paie,
        ...(rang && { depuis }),
        creeLe: rang ? "2026-07-01T08:00:00.000Z" : "2026-01-01T08:00:00.000Z",
      })),
    }).reglagesPersonnel;
  const contexte = {
    pays: "CM",
    monnaie: resoudreDevise("XAF"),
    maintenant: "2026-07-02T08:00:00.000Z",
    fuseau: "Africa/Douala",
  };
  const projeter = (depuis?: Mois) =>
    projeterPaie(
      { ...donnees, reglagesPersonnel: saisis(depuis) },
      fiche,
      { mois: "2026-06", elements: SANS_ELEMENTS },
      contexte,
    );
  const { ligne, departsManquants } = projeter();
  // The day without a departure still counts as worked, but brings no hours.
  expect(departsManquants).toEqual(["2026-06-26T07:00:00.000Z"]);
  // June has 26 days from Monday to Saturday, and the absence of the 10th leaves 25. One day is
  // worth 260,000 / 26 = 10,000, and half an hour 750. Above 40 hours, the weeks of 41.5 and 42
  // give 1.5 + 2 = 3.5 hours of overtime.
  expect(ligne).toMatchObject({
    presence: { joursTravailles: 25, retards: 1, minutesRetard: 30, permissionsNonPayees: 1 },
    retenueAbsence: 10_000,
    retenueRetards: 750,
    // Weeks of 41.5, 35, 42 and 35 hours; the last two days belong to July.
    heuresSup: [{ heures: 3.5, majoration: 20 }],
    avances: 20_000,
  });
  // Hours above 35, once somebody says that the new settings are June's too.
  expect(projeter("2026-06").ligne.heuresSup).not.toEqual(ligne.heuresSup);
  // Validated on June 30, before the 35-hour settings were made on July 1: the comparison has to
  // ignore them even though they claim June.
  const validation = "2026-06-30T18:00:00.000Z";
  const brutDepuis = (absences = donnees.absences) =>
    brutDepuisValidation(
      { ...donnees, absences, reglagesPersonnel: saisis("2026-06") },
      fiche,
      { ligne, creeLe: validation },
      contexte,
    );
  // Settings that changed later say nothing of it.
  expect(brutDepuis()).toBeUndefined();
  const absence = {
    ...donnees.absences[0]!,
    _id: "absence:tardive",
    du: "2026-06-29",
    au: "2026-06-29",
  } as const;
  // One more unpaid day lowers the gross by a day's 10,000, although the employee clocked in on
  // the 29th.
  expect(brutDepuis([...donnees.absences, absence])).toBe(ligne.brut - 10_000);

  const prime = { libelle: "Rendement", montant: 10_000 };
  const elements = { primes: [prime, { libelle: "", montant: 0 }], retenues: [] };
  // The blank line is left out, and a bonus already on the payslip is no longer reported.
  expect(elementsOublies(ligne, elements)).toEqual([prime]);
  expect(elementsOublies({ ...ligne, primes: [prime] }, elements)).toEqual([]);
});

test("what changes in March leaves February's payslip as it was", () => {
  const fuseau = "Africa/Douala";
  // Where it still is the day before by universal time.
  const le = (jour: Jour) => ({ creeLe: heureLocaleVersIso(jour, "00:30", fuseau) });
  // Half past midnight in Douala is 23:30 UTC of the day before, so a change of March 1 carries a
  // February date in UTC. Reading the month without the time zone would put it into February's
  // payslip.
  const pret = { libelle: "Prêt", montant: 5_000 };
  const embauche = {
    _id: AWA,
    nom: "Awa",
    contrat: { type: "cdd", debut: "2026-02-01", fin: "2026-02-28" },
    salaire: { montant: 260_000, periode: "mois" },
    retenues: [pret],
    ...le("2026-02-01"),
  } as Partial<Employe> as Employe;
  const { _id, type, ...fiche } = embauche;
  // A change carries the whole record, not just the altered fields, because the latest one
  // replaces everything before it.
  const modif = (champs: Partial<Employe>, jour: Jour = "2026-03-01") =>
    ({
      ...fiche,
      ...champs,
      _id: `employe_modif:${jour}`,
      type: "employe_modif",
      employeId: AWA,
      ...le(jour),
    }) as ModifEmploye;
  const regles = (taux: number, jour: Jour) => ({
    _id: `reglages_personnel:${jour}` as const,
    paie: { ...REGLAGES_PAIE_DEFAUT, cnps: { actif: true, taux, plafond: 0 } },
    ...le(jour),
  });
  const contrat = { type: "cdi", debut: "2026-03-02" } as const;
  const contexte = {
    pays: "CM",
    monnaie: resoudreDevise("XAF"),
    maintenant: "2026-04-02T08:00:00.000Z",
    fuseau,
  };
  // A list passed in replaces the default one entirely, so a case with new settings has to repeat
  // the old ones.
  const nets = (listes: Parameters<typeof listesEssai>[0] = {}) => {
    const donnees = listesEssai({
      employes: [embauche],
      reglagesPersonnel: [regles(4, "2026-02-01")],
      ...listes,
    });
    const awa = fichesEmployes(donnees).get(AWA)!;
    return (["2026-02", "2026-03"] as const).map(
      (mois) => projeterPaie(donnees, awa, { mois, elements: SANS_ELEMENTS }, contexte).ligne.net,
    );
  };
  const [fevrier = 0, mars = 0] = nets();
  const nouvelles = [pret, { libelle: "Redevance", montant: 1_000 }];
  // The number is what March's net gains or loses against the base; February has to stay equal in
  // all of these cases. Dropping the deductions gives back 5,000, adding the fee takes 1,000. In
  // the last case the change of March 9 lacks the starting month set on March 1, and the new
  // deduction must still not slip back into February.
  const cas: [quoi: string, listes: Parameters<typeof listesEssai>[0], ecart: number][] = [
    ["a contract that follows another", { modifsEmployes: [modif({ contrat })] }, 0],
    [
      "a permanent contract before the end of another",
      { modifsEmployes: [modif({ contrat: { type: "cdi", debut: "2026-02-16" } }, "2026-02-16")] },
      0,
    ],
    ["one more deduction", { modifsEmployes: [modif({ retenues: nouvelles })] }, -1_000],
    ["none any more", { modifsEmployes: [modif({ retenues: [] })] }, 5_000],
    [
      "an older device that drops the month of deductions",
      {
        modifsEmployes: [
          modif({ retenues: nouvelles, retenuesDepuis: "2026-03" }),
          modif({ retenues: nouvelles, note: "Badge" }, "2026-03-09"),
        ],
      },
      -1_000,
    ],
  ];
  // The label stands on both sides so that a failure names its case.
  for (const [quoi, listes, ecart] of cas)
    expect([quoi, ...nets(listes)]).toEqual([quoi, fevrier, mars + ecart]);
  const [avant, apres = 0] = nets({
    reglagesPersonnel: [regles(4, "2026-02-01"), regles(6, "2026-03-01")],
  });
  expect([avant, apres < mars]).toEqual([fevrier, true]);
  // The same contract that began later than was said.
  const corrige = { ...embauche.contrat, debut: "2026-02-16" } as const;
  // Type and end are unchanged, so the new start corrects the contract itself and shortens
  // February. The permanent contract above also starts on February 16, but its different type
  // makes it a successor that leaves February whole.
  expect(nets({ modifsEmployes: [modif({ contrat: corrige })] })[0]).toBeLessThan(fevrier);
  // Made in March but declared from February on, the extra 1,000 does reach the earlier month.
  const depuisFevrier = modif({ retenues: nouvelles, retenuesDepuis: "2026-02" });
  expect(nets({ modifsEmployes: [depuisFevrier] })[0]).toBe(fevrier - 1_000);
});
