/*
 * Pins down the staff rules on fixed dates: alerts, leave, the employee form, seniority and the
 * run of salaries. `MARS` stands for today wherever a rule needs one, so no result depends on the
 * clock. The form cases follow the data both ways: `saisieEmploye` fills the form, `ficheSaisie`
 * makes a record of it, and `refusEmploye` names what is missing. Leave and salaries are read from
 * lists that `listesEssai` builds from the few collections a case gives.
 */
import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import type { Absence, FicheEmploye } from "@/core/data/documents/personnel";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { veille } from "@/core/settings/jours";
import { alertesEmploye } from "./alertesEmploye";
import { soldeConges } from "./conges";
import { salairesEmploye } from "./donneesPersonnel";
import { debutSalaire, ficheSaisie, refusEmploye, type SaisieEmploye, saisieEmploye } from "./ficheEmploye";
import { dureeAnciennete } from "./libellesPersonnel";
import { REGLAGES_PAIE_DEFAUT } from "./reglagesPaie";

const MARS = "2026-03-05";

// Each row gives changes to the contract, changes to the record, then the alerts expected. Days
// are counted from 5 March: the 20th is 15 days away, and the 2nd gives -3.
test.each<[string, Partial<FicheEmploye["contrat"]>, Partial<FicheEmploye>, object[]]>([
  ["a trial that ends in 15 days", { essaiFin: "2026-03-20" }, {}, [{ nature: "essai", jours: 15 }]],
  ["a trial that ends in 16", { essaiFin: "2026-03-21" }, {}, []],
  ["a contract that ended", { type: "cdd", fin: "2026-03-02" }, {}, [{ nature: "cdd", jours: -3 }]],
  ["no number at the social fund", {}, { cnps: " " }, [{ nature: "cnps" }]],
  ["a trainee without one", { type: "stage" }, { cnps: "" }, []],
  ["five years on the 10th", { debut: "2021-03-10" }, {}, [{ nature: "anniversaire", annees: 5, jours: 5 }]],
  ["five years two days ago", { debut: "2021-03-03" }, {}, []],
  ["somebody who left", { essaiFin: "2026-03-20" }, { sortie: { date: "2026-03-04", motif: "" } }, []],
])("a manager is told of %s as it should be", (_, contrat, champs, attendu) => {
  // The base record raises no alert of its own, so what a row expects comes from its changes.
  // `champs` is spread last to let a row replace the number "12".
  const fiche = { cnps: "12", contrat: { type: "cdi", debut: "2025-10-01", ...contrat } as const, ...champs };
  expect(alertesEmploye(fiche, MARS)).toEqual(attendu);
});

// The numbers are days earned, taken and left, then days earned once the rate changes. From 1 July
// to 5 March there are 8 full months, 8 × 1.5 = 12; from the anniversary of 20 May 2025 there are
// 9, which make 13.5.
test.each<[string, Jour, Jour, number, number, number, number]>([
  ["since the contract, when the record is as old", "2025-07-01", "2025-07-01", 12, 5, 7, 13],
  ["since its last anniversary, for whoever was there before", "2016-05-20", "2026-01-10", 13.5, 5, 8.5, 14],
])("leave is earned %s", (_, debut, fiche, acquis, pris, solde, acquisAutrement) => {
  const absence = (nature: Absence["nature"], du: Jour, au: Jour, payee = true) =>
    ({ employeId: "awa", nature, du, au, payee }) as Absence;
  // Five days count as taken: two in February, and three of the four calendar days from Friday 3
  // to Monday 6 April, though they are still to come. Sick leave, unpaid leave and another
  // person's leave don't count.
  const absences = [
    absence("conge", "2026-02-02", "2026-02-03"),
    absence("conge", "2026-04-03", "2026-04-06"),
    absence("maladie", "2026-02-10", "2026-02-11"),
    absence("conge", "2026-02-20", "2026-02-21", false),
    { ...absence("conge", "2026-02-20", "2026-02-21"), employeId: "bob" },
  ];
  const contexte = {
    aujourdhui: MARS as Jour,
    fuseau: "Africa/Maputo",
    pays: "CM",
    monnaie: resoudreDevise("XAF"),
  };
  // Maputo is two hours ahead of UTC, so 22:30 UTC on the eve is already 00:30 on the day `fiche`.
  // Reading the date straight from the timestamp would give the day before.
  const employe = {
    id: "awa",
    creeLe: `${veille(fiche)}T22:30:00.000Z`,
    contrat: { type: "cdi", debut } as const,
  };
  expect(soldeConges(listesEssai({ absences }), employe, contexte)).toEqual({ acquis, pris, solde });
  // Half a day more for the months of service that began since January.
  const reglagesPersonnel = [1.5, 2].map((congesParMois, rang) => ({
    _id: `reglages_personnel:${rang}` as const,
    paie: { ...REGLAGES_PAIE_DEFAUT, congesParMois },
    creeLe: `202${5 + rang}-01-20T08:00:00.000Z`,
  }));
  const donnees = listesEssai({ absences, reglagesPersonnel });
  // The rate is 1.5 from January 2025 and 2 from January 2026. The first row has two months of
  // service that began since then, 6 × 1.5 + 2 × 2 = 13; the second has one, 8 × 1.5 + 2 = 14.
  expect(soldeConges(donnees, employe, contexte).acquis).toBe(acquisAutrement);
});

test("a record keeps what was filled in, and the departure that the form doesn't show", () => {
  const sortie = { date: MARS, motif: " Retraite " } as const;
  const saisie = {
    ...saisieEmploye(undefined, MARS),
    nom: " Awa ",
    poste: "Cuisine",
    email: " ",
    urgenceLien: "Mère",
    montant: 150_000,
    retenues: [
      { libelle: "Prêt ", montant: 5_000 },
      { libelle: "Taxe", montant: 0 },
      { libelle: " ", montant: 900 },
    ],
  };
  // The salary is the same as before, so it gets no first day. The record before had no
  // deductions, so the new ones start with the month of `MARS`.
  const fiche = ficheSaisie(saisie, MARS, { salaire: { montant: 150_000, periode: "mois" }, sortie });
  // The trip through JSON drops the undefined fields. The emergency contact goes altogether, as a
  // relationship without a name or a telephone isn't kept; so do the deductions without an amount
  // or a label.
  expect(JSON.parse(JSON.stringify(fiche))).toEqual({
    nom: "Awa",
    poste: "Cuisine",
    contrat: { type: "cdi", debut: MARS },
    salaire: { montant: 150_000, periode: "mois" },
    paiement: { mode: "especes" },
    retenues: [{ libelle: "Prêt", montant: 5_000 }],
    retenuesDepuis: "2026-03",
    sortie: { date: MARS, motif: "Retraite" },
  });
  // Saving an unchanged form must change nothing. The form doesn't carry over the start of the
  // deductions or the departure, so both have to come from the record passed as `avant`.
  expect(ficheSaisie(saisieEmploye(fiche, MARS), MARS, fiche)).toEqual(fiche);
});

test("a new salary pays the month that runs, unless another day was chosen", () => {
  // Enters the old salary again with the changes in `saisie`; `avant` is the first day of the old
  // one.
  const depuis = (saisie: Partial<SaisieEmploye>, avant?: Jour) => {
    const salaire = { montant: 100, periode: "mois", depuis: avant } as const;
    const { montant, periode } = salaire;
    return debutSalaire({ montant, periode, ...saisie }, salaire, MARS);
  };
  expect(depuis({})).toBeUndefined();
  expect(depuis({}, "2025-07-16")).toBe("2025-07-16");
  expect(depuis({ montant: 120 }, "2025-07-16")).toBe("2026-03-01");
  expect(depuis({ periode: "jour" })).toBe("2026-03-01");
  // The old salary began after the 1st of this month, so the new one takes over its first day
  // instead of reaching back to 1 March.
  expect(depuis({ montant: 120 }, "2026-03-03")).toBe("2026-03-03");
  expect(depuis({ montant: 120, depuis: "2026-04-01" })).toBe("2026-04-01");
});

test("what a record lacks is told by field", () => {
  // The amount is still 0, which is refused unless the contract is a traineeship.
  const vide = { ...saisieEmploye(undefined, MARS), nom: "Awa", poste: "Bar" };
  const manques = (changement: Partial<SaisieEmploye>) =>
    Object.entries(refusEmploye({ ...vide, ...changement })).flatMap(([champ, refus]) =>
      refus ? champ : [],
    );
  expect(manques({ nom: " ", poste: "" })).toEqual(["nom", "poste", "montant"]);
  expect(manques({ type: "cdd", debut: "" as Jour, montant: 1 })).toEqual(["debut", "fin"]);
  expect(manques({ type: "stage" })).toEqual([]);
  // An empty day means that somebody chose to set one and left it blank; an undefined one, as in
  // the other cases, is accepted.
  expect(manques({ montant: 1, depuis: "" })).toEqual(["depuis"]);
});

test("seniority reads as people say it", () => {
  expect([0, 1, 12, 14, 24, 25].map(dureeAnciennete)).toEqual([
    "0 mois",
    "1 mois",
    "1 an",
    "1 an et 2 mois",
    "2 ans",
    "2 ans et 1 mois",
  ]);
});

test("salaries follow one another, a new one in place of those that were to come", () => {
  const salaire = (montant: number, depuis?: Jour) => ({ montant, periode: "mois" as const, depuis });
  const modif = (le: string, champs: ReturnType<typeof salaire>) => ({
    employeId: "employe:1",
    salaire: champs,
    creeLe: `2026-${le}T10:00:00.000Z`,
  });
  // The record itself pays 100 with no first day, which reads as "0000-01-01", before any change.
  const suite = (...modifs: ReturnType<typeof modif>[]) => {
    const donnees = listesEssai({
      employes: [{ _id: "employe:1", salaire: salaire(100) }],
      modifsEmployes: modifs,
    });
    return salairesEmploye(donnees, "employe:1").map(({ montant, depuis }) => `${montant} ${depuis}`);
  };
  const juin = modif("06-20", salaire(120, "2026-06-16"));
  // The second change is of another field of the record.
  expect(suite(modif("07-02", juin.salaire), juin)).toEqual(["100 0000-01-01", "120 2026-06-16"]);
  // Entered later but starting earlier, 130 replaces the 120 that would have begun on 16 June.
  expect(suite(juin, modif("06-21", salaire(130, "2026-06-01")))).toEqual([
    "100 0000-01-01",
    "130 2026-06-01",
  ]);
  // A salary without a first day holds from the beginning, so it replaces both earlier ones.
  expect(suite(juin, modif("08-01", salaire(150)))).toEqual(["150 0000-01-01"]);
});
