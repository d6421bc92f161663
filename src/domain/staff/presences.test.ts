/*
 * Follows punches through the whole chain: what the next punch means, how arrivals and departures
 * pair into periods, which day a period counts for, and the hours and lateness that come out of
 * it. Most tables write punches and slots as short text in March 2025 that small parsers turn into
 * records, with UTC as the time zone so that the times can be compared as written. The last test
 * covers employee records, whose changes are merged before anything else reads them.
 */
import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import type { Creneau, Pointage } from "@/core/data/documents/personnel";
import { listesEssai } from "@/core/data/listesEssai";
import { fichesEmployes } from "./donneesPersonnel";
import { heuresTravaillees, periodesPresence, presencesParJour, sensPointage } from "./presences";
import { retardDuJour, retardsEmploye } from "./retards";

const AWA = "employe:awa";

/** "10 08:00 arrivee", in March 2025. */
const pointage = (texte: string, employeId = AWA) => {
  const [jour, heure, sens] = texte.split(" ") as [string, string, Pointage["sens"]];
  return { employeId, sens, creeLe: `2025-03-${jour}T${heure}:00.000Z` } as Pointage;
};
/** "10 08:00-12:00, 10 13:00": arrivals with their departures, if any. */
const pointages = (texte: string) =>
  texte.split(", ").flatMap((periode) => {
    const [jour = "", heures = ""] = periode.split(" ");
    const [arrivee = "", depart] = heures.split("-");
    // A departure earlier than its arrival belongs to the next day. The number loses its leading
    // zero here, so a night in these texts has to begin on the 09th or later.
    const lendemain = depart && depart < arrivee ? String(Number(jour) + 1) : jour;
    return [
      pointage(`${jour} ${arrivee} arrivee`),
      ...(depart ? [pointage(`${lendemain} ${depart} depart`)] : []),
    ];
  });

// Three limits decide: under 3 minutes is doubtful, over 10 hours is doubtful if the day has
// changed, and over 16 hours the arrival is dropped. So 13 hours from 14:00 to 03:00 leave a
// doubt, the same 13 hours from 08:00 to 21:00 are a departure, and 37 hours make the punch a new
// arrival.
test.each([
  { cas: "first punch", passe: [], a: "10T08:00", attendu: { sens: "arrivee" } },
  { cas: "same day", passe: ["10 08:00 arrivee"], a: "10T17:30", attendu: { sens: "depart" } },
  {
    cas: "pressed again at once",
    passe: ["10 08:00 arrivee"],
    a: "10T08:02",
    attendu: { doute: "2025-03-10T08:00:00.000Z" },
  },
  { cas: "night shift", passe: ["10 22:00 arrivee"], a: "11T05:00", attendu: { sens: "depart" } },
  { cas: "forgotten departure", passe: ["10 08:00 arrivee"], a: "11T21:00", attendu: { sens: "arrivee" } },
  {
    cas: "13 hours, another day",
    passe: ["10 14:00 arrivee"],
    a: "11T03:00",
    attendu: { doute: "2025-03-10T14:00:00.000Z" },
  },
  {
    cas: "13 hours, the same day",
    passe: ["10 08:00 arrivee"],
    a: "10T21:00",
    attendu: { sens: "depart" },
  },
  {
    cas: "back after a departure",
    passe: ["10 08:00 arrivee", "10 12:00 depart"],
    a: "10T13:00",
    attendu: { sens: "arrivee" },
  },
])("$cas", ({ passe, a, attendu }) => {
  // A colleague's open arrival comes first in the list: if punches weren't split by person, Awa's
  // first punch would be taken for a departure.
  const tous = [pointage("10 07:00 arrivee", "employe:autre"), ...passe.map((texte) => pointage(texte))];
  expect(sensPointage(tous, AWA, `2025-03-${a}:00.000Z`, "UTC")).toEqual(attendu);
});

const MARS = { du: "2025-03-01", au: "2025-03-31" } as const;

// A return keeps the day already begun if the break lasted under 3 hours and the day began under
// 16 hours ago. The guard's second shift starts 12 hours in and stays on the 10th; the third
// starts 24 hours in and opens the 11th. From 08:00 to 00:30 is 16.5 hours, too long to pair, so
// that arrival counts 0 minutes and is reported as lacking its departure.
test.each([
  { cas: "a day as it should be", passe: "10 08:00-12:00, 10 14:00-18:30", jours: { 10: 510 } },
  { cas: "a night counts for the day on which it began", passe: "10 22:00-06:00", jours: { 10: 480 } },
  {
    cas: "whoever comes back after midnight goes on with the same day",
    passe: "10 18:00-00:30, 11 01:00-03:00, 11 18:00-23:00",
    jours: { 10: 510, 11: 300 },
  },
  {
    cas: "a guard who never leaves has a day for each 24 hours",
    passe: "10 06:00-18:00, 10 18:00-06:00, 11 06:00-18:00, 11 18:00-06:00",
    jours: { 10: 1440, 11: 1440 },
  },
  {
    cas: "a departure more than 16 hours later stands alone",
    passe: "10 08:00-00:30, 12 08:00-09:00",
    jours: { 10: 0, 12: 60 },
    manquants: ["10T08:00"],
  },
  {
    cas: "of two arrivals in a row only the second runs",
    passe: "20 08:00, 20 08:02-17:00",
    jours: { 20: 538 },
  },
  { cas: "whoever is still there counts up to now", passe: "20 08:00, 20 09:00", jours: { 20: 540 } },
])("hours: $cas", ({ passe, jours, manquants = [] }) => {
  const periodes = periodesPresence(listesEssai({ pointages: pointages(passe) }), AWA, MARS, "UTC");
  // The cases of the 20th depend on this instant: the arrival at 09:00 is still open and runs to
  // 18:00, 540 minutes, while the one at 08:00, followed by another punch, counts nothing.
  const heures = heuresTravaillees(periodes, "2025-03-20T18:00:00.000Z");
  const parJour = Object.fromEntries(
    [...heures.parJour].map(([jour, minutes]) => [Number(jour.slice(8)), minutes]),
  );
  expect(parJour).toEqual(jours);
  expect(heures.departsManquants).toEqual(manquants.map((le) => `2025-03-${le}:00.000Z`));
});

test("only the periods of the asked days are given, the first one after a night out too", () => {
  // The return at 00:30 on the 10th goes on with the 9th, which is known only because reading
  // starts two days before the asked range. In the same way 02:00 on the 11th still belongs to the
  // 10th, so reading also goes one day past the end.
  const tous = listesEssai({
    pointages: pointages("09 22:00-23:30, 10 00:30-04:00, 10 21:00-01:00, 11 02:00-05:00, 11 20:00-23:00"),
  });
  const jour = { du: "2025-03-10", au: "2025-03-10" } as const;
  const arrivees = periodesPresence(tous, AWA, jour, "UTC").map(({ arrivee }) => arrivee?.slice(8, 16));
  expect(arrivees).toEqual(["10T21:00", "11T02:00"]);
});

test("lateness follows the planning, unless a note says otherwise, and a break after midnight hides none", () => {
  const creneau = (jour: `${number}`, debut: string): Creneau => ({
    employeId: AWA,
    jour: `2025-03-${jour}`,
    debut,
    fin: "02:00",
  });
  // The 10th is exactly 10 minutes late, which the tolerance lets through; the 11th has 11. The
  // return at 01:00 on the 12th is a break of the 11th, otherwise it would pass for the first
  // arrival of the 12th and hide the 30 minutes at 18:00. A note replaces the computed minutes, as
  // on the 13th, and the 15th is listed from its note alone, without a punch.
  const donnees = listesEssai({
    pointages: pointages(
      "10 17:40-23:30, 11 17:41-00:30, 12 01:00-02:00, 12 18:00-23:00, 13 17:55-23:00, 14 17:30-22:00",
    ),
    plannings: [
      { semaine: "2025-03-10", creneaux: [creneau("10", "08:00")] },
      {
        semaine: "2025-03-10",
        creneaux: (["10", "11", "12", "13", "14"] as const).map((jour) => creneau(jour, "17:30")),
      },
    ],
    retards: [
      { _id: "r:1", employeId: AWA, jour: "2025-03-13", minutes: 0, justifie: false },
      { _id: "r:2", employeId: AWA, jour: "2025-03-14", minutes: 5, justifie: true },
      { _id: "r:3", employeId: AWA, jour: "2025-03-14", minutes: 45, justifie: false },
      { _id: "r:4", employeId: AWA, jour: "2025-03-15", minutes: 20, justifie: true },
    ],
    annulationsRetards: [{ retardId: "r:3" }],
  });
  const presences = presencesParJour(periodesPresence(donnees, AWA, MARS, "UTC"));
  const retards = retardsEmploye(
    donnees,
    { employeId: AWA, periode: MARS, presences },
    { tolerance: 10, fuseau: "UTC" },
  );
  expect(retards.map(({ jour, minutes, calcule }) => [jour.slice(8), minutes, calcule])).toEqual([
    ["11", 11, 11],
    ["12", 30, 30],
    ["13", 0, 25],
    ["15", 20, 0],
  ]);
});

// The slot whose start is nearest wins. At 05:50 the night slot began 470 minutes ago and the
// morning one is 10 minutes away, so the morning is taken. A slot of the next day qualifies at
// most 180 minutes ahead: 23:50 is 10 before midnight and moves to the 12th, 15:00 is 540 before
// and stays on the 11th.
test.each([
  {
    cas: "a night shift that began the day before",
    prevu: "10 18:00-02:00",
    passe: "11 00:30",
    jours: ["10 +390"],
  },
  { cas: "no shift that is already over", prevu: "10 18:00-02:00", passe: "11 02:00", jours: ["11 +0"] },
  {
    cas: "the morning that begins, not the night that ends",
    prevu: "10 22:00-06:00, 11 06:00-14:00",
    passe: "11 05:50",
    jours: ["11 +0"],
  },
  {
    cas: "shifts at midnight, whether one comes before it or after",
    prevu: "11 00:00-08:00, 12 00:00-08:00",
    passe: "11 00:15-08:00, 11 23:50",
    jours: ["11 +15", "12 +0"],
  },
  {
    cas: "its own day, when one comes hours ahead",
    prevu: "12 00:00-08:00",
    passe: "11 15:00",
    jours: ["11 +0"],
  },
])("an arrival counts for $cas", ({ prevu, passe, jours }) => {
  const creneaux = prevu.split(", ").map((texte): Creneau => {
    const [jour, heures = ""] = texte.split(" ");
    const [debut = "", fin = ""] = heures.split("-");
    return { employeId: AWA, jour: `2025-03-${jour}` as Creneau["jour"], debut, fin };
  });
  // Slots are looked up under the Monday of their week, so the days planned here have to lie in
  // the week of March 10.
  const donnees = listesEssai({
    pointages: pointages(passe),
    plannings: [{ semaine: "2025-03-10", creneaux }],
  });
  const presences = presencesParJour(periodesPresence(donnees, AWA, MARS, "UTC"));
  const retard = (jour: Jour) =>
    retardDuJour(
      donnees,
      { employeId: AWA, jour, arrivee: presences.get(jour)?.arrivee },
      { tolerance: 10, fuseau: "UTC" },
    );
  expect([...presences.keys()].map((jour) => `${jour.slice(8)} +${retard(jour).minutes}`)).toEqual(jours);
});

test("the latest change replaces the whole record of an employee", () => {
  // The newer change is listed first, so its date has to decide and not its position. The exit
  // date disappears because the change doesn't carry one, and a change for an unknown employee
  // creates no record.
  const donnees = listesEssai({
    employes: [{ _id: "employe:1", nom: "Awa", poste: "Caisse", sortie: { date: "2025-03-01", motif: "" } }],
    modifsEmployes: [
      { employeId: "employe:1", nom: "Awa M.", poste: "Bar", creeLe: "2025-03-12T00:00:00.000Z" },
      { employeId: "employe:1", nom: "Ancien nom", poste: "Bar", creeLe: "2025-03-11T00:00:00.000Z" },
      { employeId: "employe:inconnu", nom: "Personne", poste: "" },
    ],
  });
  const fiches = fichesEmployes(donnees);
  expect([...fiches.values()]).toEqual([
    {
      id: "employe:1",
      nom: "Awa M.",
      poste: "Bar",
      creeLe: donnees.employes[0]?.creeLe,
      modifieLe: "2025-03-12T00:00:00.000Z",
    },
  ]);
  // The result is remembered by the lists inside, not by the object that holds them: a shallow
  // copy gives back the very same map.
  expect(fichesEmployes({ ...donnees })).toBe(fiches);
});
