/*
 * Checks the staff papers (payslip, monthly payroll, work certificate and planning) against one
 * invented employee. The pay line comes from the real calculation, so the expected amounts also
 * pin the arithmetic behind the page. Tables are reduced to plain rows of text before being
 * compared, which keeps most checks free of markup. A last test puts markup in the typed fields
 * and looks for it in all four papers.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import type { LignePaie } from "@/core/data/documents/personnel";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { calculerPaie } from "@/domain/staff/calculerPaie";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { libellesCotisations, REGLAGES_PAIE_DEFAUT } from "@/domain/staff/reglagesPaie";
import { htmlAttestationTravail } from "./attestationTravail";
import { htmlBulletinPaie, htmlEtatPaie } from "./bulletinPaie";
import { htmlPlanning } from "./feuillePlanning";

const PIEGE = `<img src=x onerror="alert(1)">`;

const employe = (champs: Partial<EmployeCourant> = {}): EmployeCourant => ({
  id: "employe:1",
  creeLe: "",
  modifieLe: "",
  nom: "Awa",
  poste: "Cuisine",
  contrat: { type: "cdi", debut: "2024-02-01" },
  salaire: { montant: 260_000, periode: "mois" },
  ...champs,
});
const absences = { congesPayes: 0, congesSansSolde: 0, maladie: 0, formation: 0, absencesInjustifiees: 0 };
/**
 * Attendance is given by hand and isn't derived from the pay inputs. It counts 75 late minutes, 5
 * of them justified, while the pay calculation below receives 70.
 */
const presence = {
  joursTravailles: 22,
  retards: 2,
  minutesRetard: 75,
  retardsJustifies: 1,
  minutesJustifiees: 5,
  ...absences,
  permissionsPayees: 1.5,
  permissionsNonPayees: 0,
};
/**
 * Labels set in the defaults are cleared so that the country alone decides the names of the
 * contributions. Attendance is added after the calculation, which doesn't receive it.
 */
const ligne = (fiche = employe(), pays = "CM"): LignePaie => ({
  ...calculerPaie({
    fiche,
    salaires: [{ ...fiche.salaire, depuis: fiche.contrat.debut }],
    mois: "2026-06",
    retards: [{ employeId: fiche.id, jour: "2026-06-02", minutes: 70, calcule: 70 }],
    absences: [],
    avances: [],
    reglages: REGLAGES_PAIE_DEFAUT,
    libelles: libellesCotisations({ ...REGLAGES_PAIE_DEFAUT, libelles: undefined }, pays),
    elements: { primes: [{ libelle: "Transport", montant: 10_000 }], retenues: [], retenirRetards: true },
    heures: new Map([["2026-06-02", 42 * 60 + 30]]),
    heuresAvant: new Map(),
  }),
  presence,
});

/** The rows of a page's tables, cells parted by " | ". */
const rangees = (page: string) =>
  [...page.replace(/[\u00a0\u202f]/g, " ").matchAll(/<tr[^>]*>(.*?)<\/tr>/g)].map(([, cellules = ""]) =>
    [...cellules.matchAll(/<t[dh][^>]*>(.*?)<\/t[dh]>/g)].map(([, texte = ""]) => texte).join(" | "),
  );

test("a payslip tells how the net comes about, and whether it still can move", () => {
  const bulletin = { employe: employe(), ligne: ligne(), periode: "juin 2026" };
  const page = htmlBulletinPaie({ ...bulletin, valide: false }, reglagesEtablissement());
  // The hourly rate behind these rows is 1 500 F: 70 minutes late cost 1 750 F, and 2.5 extra
  // hours at 120% bring 4 500 F. Gross is 260 000 − 1 750 + 4 500 + 10 000 = 272 750 F; the four
  // deductions add up to 29 342 F, which leaves 243 408 F.
  expect(rangees(page)).toEqual([
    "Gains | Montant",
    "Salaire de base | 260 000 F",
    "Retards (70 min) | -1 750 F",
    "Heures supplémentaires : 2,5 h à +20 % | ",
    "Total des heures supplémentaires | 4 500 F",
    "Transport | 10 000 F",
    "Salaire brut | 272 750 F",
    "Retenues",
    "CNPS (pension vieillesse) | 11 456 F",
    "Crédit foncier (CFC) | 2 728 F",
    "IRPP | 13 780 F",
    "Centimes additionnels communaux (CAC) | 1 378 F",
    "Total des retenues | 29 342 F",
    "Net à payer | 243 408 F",
  ]);
  // The attendance figure shows all 75 minutes, unlike the 70 that were deducted from the pay
  // above.
  expect(page).toContain("2 (75 min)");
  expect(page).toContain("1,5 j");
  // Sick leave is 0 in the attendance, and a zero count must not take up a line.
  expect(page).not.toContain("Maladie");
  expect(page).toContain("non validé");
  expect(htmlBulletinPaie({ ...bulletin, valide: true }, reglagesEtablissement())).not.toContain(
    "non validé",
  );
});

test("the month's payroll adds up what everybody gets, under the names of the country", () => {
  const rang = (pays: string) => ({ nom: "Awa", poste: "Cuisine", ligne: ligne(employe(), pays) });
  // The gap in the pattern skips the second employee's row, so `total` is the fourth row.
  const [titres, premier, , total] = rangees(
    htmlEtatPaie([rang("GA"), rang("CM")], "juin 2026", reglagesEtablissement()),
  );
  // The first row is from GA and the second from CM; the heading must read CNSS, although a CM
  // payslip says CNPS.
  expect(titres).toBe("Employé | Brut | CNSS | IRPP et CAC | Autres retenues | Net | Coût employeur");
  expect(premier).toContain("272 750 F | 11 456 F | 15 158 F | 2 728 F | 243 408 F");
  // Both employees earn the same, so each total is twice the row above: 2 × 272 750 = 545 500. The
  // column of other deductions has no total, hence the two spaces between its bars.
  expect(total).toMatch(/^Total \(2\) \| 545 500 F \| 22 912 F \| 30 316 F \| {2}\| 486 816 F/);
});

// A leaving date is what turns the attestation into a certificate. Birth date and identity
// document appear in the second case only because that record has them. The `s` flag lets the
// patterns run across line breaks.
test.each([
  [employe(), /ATTESTATION.*<b>Awa, est employé\(e\).* depuis le 1er février 2024.*sous contrat CDI/s],
  [
    employe({ naissance: "1990-05-04", piece: "N12", sortie: { date: "2026-07-31", motif: "" } }),
    /CERTIFICAT.*<b>Awa, né\(e\) le 4 mai 1990, titulaire de la pièce d’identité n° N12, a été .* au 31 juillet 2026.*libre/s,
  ],
])("a certificate says what the record says", (fiche, attendu) => {
  const signataire = { nom: "Joël", qualite: "Gérant" };
  const page = htmlAttestationTravail(fiche, signataire, reglagesEtablissement(), "2026-06-30");
  expect(page).toMatch(attendu);
  // The default settings give no town, so an ellipsis is printed where it would stand.
  expect(page).toContain("Fait à …, le 30 juin 2026");
});

test("what people typed stays text on every paper", () => {
  const fiche = employe({ nom: PIEGE, poste: PIEGE, cnps: PIEGE, piece: PIEGE });
  // The labels are replaced after the calculation, because they travel with the pay line and are
  // printed from it.
  const piege = { ...ligne(fiche), libelles: { caisse: PIEGE, autre: PIEGE, impot: PIEGE } };
  const reglages = { ...reglagesEtablissement(), nom: PIEGE, ville: PIEGE, documents: { logo: PIEGE } };
  // The shift ends the next morning, so the planning must count across midnight: 22:00 to 06:00 is
  // 8 hours.
  const creneau = {
    employeId: fiche.id,
    jour: "2026-06-01",
    debut: "22:00",
    fin: "06:00",
    poste: PIEGE,
  } as const;
  const planning = htmlPlanning([fiche], ["2026-06-01", "2026-06-02"], [creneau]);
  for (const page of [
    htmlBulletinPaie({ employe: fiche, ligne: piege, periode: PIEGE, valide: true }, reglages),
    htmlEtatPaie([{ nom: PIEGE, poste: PIEGE, ligne: piege }], PIEGE, reglages),
    htmlAttestationTravail(fiche, { nom: PIEGE, qualite: PIEGE }, reglages, "2026-06-30"),
    planning,
  ])
    expect(page).not.toMatch(/<img|onerror="/i);
  // Row 0 is the heading. The employee's row shows the shift on the first day, a dash for the free
  // second day and 8 h 00 in total.
  expect(rangees(planning)[1]).toMatch(/22:00–06:00.* \| — \| 8 h 00$/);
});
