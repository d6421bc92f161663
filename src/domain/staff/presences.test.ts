import { expect, test } from "vitest";
import type { Pointage } from "@/core/data/documents/personnel";
import { listesEssai } from "@/core/data/listesEssai";
import { fichesEmployes } from "./donneesPersonnel";
import { periodesPresence, sensPointage } from "./presences";

const pointage = (texte: string, employeId = "employe:awa") => {
  const [sens, jour, heure] = texte.split(" ") as [Pointage["sens"], string, string];
  return { employeId, sens, creeLe: `2025-03-${jour}T${heure}:00.000Z` } as Pointage;
};
const utc = (instant: string) => instant.slice(0, 10);

test.each([
  { cas: "first punch", passe: [], a: "10T08:00", attendu: { sens: "arrivee" } },
  { cas: "same day", passe: ["arrivee 10 08:00"], a: "10T17:30", attendu: { sens: "depart" } },
  { cas: "night shift", passe: ["arrivee 10 22:00"], a: "11T05:00", attendu: { sens: "depart" } },
  { cas: "forgotten departure", passe: ["arrivee 10 08:00"], a: "11T21:00", attendu: { sens: "arrivee" } },
  {
    cas: "13 hours, another day",
    passe: ["arrivee 10 14:00"],
    a: "11T03:00",
    attendu: { doute: "2025-03-10T14:00:00.000Z" },
  },
  {
    cas: "13 hours, the same day",
    passe: ["arrivee 10 08:00"],
    a: "10T21:00",
    attendu: { sens: "depart" },
  },
  {
    cas: "back after a departure, punches out of order",
    passe: ["depart 10 12:00", "arrivee 10 08:00"],
    a: "10T13:00",
    attendu: { sens: "arrivee" },
  },
])("$cas", ({ passe, a, attendu }) => {
  const pointages = [pointage("arrivee 10 07:00", "employe:autre"), ...passe.map((texte) => pointage(texte))];
  expect(sensPointage(pointages, "employe:awa", `2025-03-${a}:00.000Z`, utc)).toEqual(attendu);
});

test("a departure more than 16 hours after the arrival stands alone", () => {
  const periodes = (depart: string) =>
    periodesPresence([pointage("arrivee 10 08:00"), pointage(depart)]).get("employe:awa");
  expect(periodes("depart 11 00:00")).toHaveLength(1);
  expect(periodes("depart 11 00:01")).toEqual([
    { arrivee: "2025-03-10T08:00:00.000Z" },
    { depart: "2025-03-11T00:01:00.000Z" },
  ]);
});

test("the latest change replaces the whole record of an employee", () => {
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
  expect(fichesEmployes({ ...donnees })).toBe(fiches);
});
