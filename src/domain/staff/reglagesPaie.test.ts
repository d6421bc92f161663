/*
 * Checks how payroll settings turn into figures and labels, then how contracts and absences are
 * read against dates. The payroll cases start from the default settings and replace a group where
 * needed, so their expected numbers move with those defaults. The staff cases build partial
 * records holding just the fields that the functions under test read.
 */
import { describe, expect, it } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import type { Absence, AnnulationAbsence, ReglagesPaie } from "@/core/data/documents/personnel";
import { absencesActives, employeActif, joursAbsencePeriode } from "./employes";
import {
  assietteCnps,
  baremeParPersonnes,
  libellesCotisations,
  REGLAGES_PAIE_DEFAUT,
  salaireMensuel,
} from "./reglagesPaie";

/**
 * The merge is shallow: a group given here replaces the default one whole, so a case that changes
 * part of `irpp` has to spread the default group itself.
 */
const avec = (changement: Partial<ReglagesPaie>): ReglagesPaie => ({
  ...REGLAGES_PAIE_DEFAUT,
  ...changement,
});

describe("payroll settings", () => {
  // A day rate counts 26 paid days: 5,000 × 26 = 130,000. An hourly one spreads 40-hour weeks over
  // the year: 500 × 40 × 52 / 12 = 86,666.67, rounded to 86,667. A monthly amount comes back as it
  // is.
  it.each([
    [5_000, "jour", 130_000],
    [500, "heure", 86_667],
    [150_000, "mois", 150_000],
  ] as const)("make %i per %s a monthly %i", (montant, periode, attendu) =>
    expect(salaireMensuel({ salaire: { montant, periode } })).toBe(attendu),
  );

  // A ceiling of 0 means none, not a base of 0; with the default of 750,000, a gross of 900,000 is
  // cut and 600,000 stays whole.
  it("cap the base of the pension contribution, unless there is no ceiling", () => {
    const sansPlafond = avec({ cnps: { actif: true, taux: 4.2, plafond: 0 } });
    expect([600_000, 900_000].map((brut) => assietteCnps(brut, REGLAGES_PAIE_DEFAUT))).toEqual([
      600_000, 750_000,
    ]);
    expect(assietteCnps(900_000, sansPlafond)).toBe(900_000);
  });

  it("name the contributions as the owner did, else as the country does", () => {
    expect(libellesCotisations(REGLAGES_PAIE_DEFAUT, "TD")).toEqual({
      caisse: "CNPS",
      autre: "Autre cotisation",
      impot: "IRPP",
    });
    // An empty label counts as not given, so it falls back to the country's.
    expect(libellesCotisations(avec({ libelles: { caisse: "Caisse", autre: "", impot: "" } }), "GA")).toEqual(
      {
        caisse: "Caisse",
        autre: "CNAMGS (assurance maladie)",
        impot: "IRPP",
      },
    );
  });

  it("know when the tax depends on dependants", () => {
    const mensuel = (fixes: (number | null)[]) =>
      avec({
        irpp: {
          ...REGLAGES_PAIE_DEFAUT.irpp,
          mensuel: { deduireCaisse: true, tranches: [{ des: 0, base: 0, fixes, taux: 10 }] },
        },
      });
    // More than one fixed amount in a bracket is what makes the tax depend on dependants. The
    // defaults have no monthly scale, which gives false, and a null entry still counts towards the
    // length.
    expect([REGLAGES_PAIE_DEFAUT, mensuel([0]), mensuel([0, null])].map(baremeParPersonnes)).toEqual([
      false,
      false,
      true,
    ]);
  });
});

describe("employees and their absences", () => {
  it("are under contract from the first day to the last, both included", () => {
    const fiche = {
      contrat: { type: "cdd", debut: "2026-03-02" },
      sortie: { date: "2026-03-31", motif: "Fin de contrat" },
    } as const;
    const jours = ["2026-03-01", "2026-03-02", "2026-03-31", "2026-04-01"] as const;
    expect(jours.map((jour) => employeActif(fiche, jour))).toEqual([false, true, true, false]);
    // Without a `sortie` the contract has no end.
    expect(employeActif({ contrat: fiche.contrat }, "2030-01-01")).toBe(true);
  });

  it("leave out what was cancelled, latest first, and count working days inside the period", () => {
    const absence = (_id: string, du: Jour) => ({ _id, du, au: du }) as Absence;
    const absences = [absence("a", "2026-03-02"), absence("b", "2026-03-05"), absence("c", "2026-03-09")];
    const annulations = [{ absenceId: "b" } as AnnulationAbsence];
    expect(absencesActives(absences, annulations).map(({ _id }) => _id)).toEqual(["c", "a"]);

    // From 5 to 10 March 2026 there are six days, one of them Sunday the 8th, hence 5. A period
    // that starts after the leave gives 0.
    const conge = { du: "2026-03-01", au: "2026-03-10" } as const;
    expect(joursAbsencePeriode(conge, { du: "2026-03-05", au: "2026-03-31" })).toBe(5);
    expect(joursAbsencePeriode(conge, { du: "2026-03-11", au: "2026-03-31" })).toBe(0);
  });
});
