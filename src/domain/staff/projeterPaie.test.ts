import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import type { Employe, Pointage } from "@/core/data/documents/personnel";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { joursOuvres, listeJours } from "@/core/settings/jours";
import { elementsOublies } from "./calculerPaie";
import { fichesEmployes } from "./donneesPersonnel";
import { brutDepuisValidation, projeterPaie, SANS_ELEMENTS } from "./projeterPaie";
import { libellesCotisations, REGLAGES_PAIE_DEFAUT } from "./reglagesPaie";

const AWA = "employe:awa";

test("a month's payslip joins what was clocked, planned, noted, granted and advanced", () => {
  const heure = (jour: Jour, texte: string) => `${jour}T${texte}:00.000Z`;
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
  const reglages = { ...REGLAGES_PAIE_DEFAUT, retards: { tolerance: 10, retenir: true } };
  const contexte = {
    reglages,
    libelles: libellesCotisations(reglages, "CM"),
    maintenant: "2026-07-02T08:00:00.000Z",
    fuseau: "Africa/Douala",
  };
  const { ligne, departsManquants } = projeterPaie(
    donnees,
    fiche,
    { mois: "2026-06", elements: SANS_ELEMENTS },
    contexte,
  );
  expect(departsManquants).toEqual(["2026-06-26T07:00:00.000Z"]);
  expect(ligne).toMatchObject({
    presence: { joursTravailles: 25, retards: 1, minutesRetard: 30, permissionsNonPayees: 1 },
    retenueAbsence: 10_000,
    retenueRetards: 750,
    // Weeks of 41.5, 35, 42 and 35 hours; the last two days belong to July.
    heuresSup: [{ heures: 3.5, majoration: 20 }],
    avances: 20_000,
  });
  const validation = "2026-06-30T18:00:00.000Z";
  const saisis = [reglages, { ...reglages, dureeLegale: 35 }].map((paie, rang) => ({
    _id: `reglages_personnel:${rang}` as const,
    paie,
    creeLe: rang ? "2026-07-01T08:00:00.000Z" : "2026-01-01T08:00:00.000Z",
  }));
  const brutDepuis = (absences = donnees.absences) =>
    brutDepuisValidation(
      {
        ...donnees,
        absences,
        reglagesPersonnel: listesEssai({ reglagesPersonnel: saisis }).reglagesPersonnel,
      },
      fiche,
      { ligne, creeLe: validation },
      { ...contexte, pays: "CM", monnaie: resoudreDevise("XAF") },
    );
  // Settings that changed later say nothing of it.
  expect(brutDepuis()).toBeUndefined();
  const absence = {
    ...donnees.absences[0]!,
    _id: "absence:tardive",
    du: "2026-06-29",
    au: "2026-06-29",
  } as const;
  expect(brutDepuis([...donnees.absences, absence])).toBe(ligne.brut - 10_000);

  const prime = { libelle: "Rendement", montant: 10_000 };
  const elements = { primes: [prime, { libelle: "", montant: 0 }], retenues: [] };
  expect(elementsOublies(ligne, elements)).toEqual([prime]);
  expect(elementsOublies({ ...ligne, primes: [prime] }, elements)).toEqual([]);
});
