/*
 * Checks that prescribers, patients and insured people are each proposed once per normalised name,
 * with the latest details, in the order of their names.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { assuresConnus, patientsConnus, prescripteursConnus } from "./patients";

test("people come back once, however their name is written, with what they told last", () => {
  // Zoé's March prescription stands before January's: without the sort by date, the older spelling
  // and the age of 34 would win.
  const donnees = listesEssai({
    ordonnances: [
      {
        creeLe: "2027-03-02T08:00:00.000Z",
        prescripteur: "Dr Essama",
        patient: { nom: "Zoé Abega", age: 35 },
      },
      {
        creeLe: "2027-01-02T08:00:00.000Z",
        prescripteur: "dr  essama",
        patient: { nom: "zoe abega", age: 34 },
      },
      { creeLe: "2027-02-02T08:00:00.000Z", prescripteur: "Dr Biloa", patient: { nom: "Ali Sali" } },
    ],
    paiements: [
      { clientId: "client:a", tiersPayant: { assure: "Zoé Abega", carte: "1", taux: 80, base: 1_000 } },
      { clientId: "client:b", tiersPayant: { assure: "Zoé Abega", carte: "2", taux: 70, base: 1_000 } },
      { clientId: "client:a" },
    ],
  });
  expect(prescripteursConnus(donnees).map(({ libelle }) => libelle)).toEqual(["Dr Biloa", "Dr Essama"]);
  expect(patientsConnus(donnees).map(({ contenu }) => contenu.patient)).toEqual([
    { nom: "Ali Sali" },
    { nom: "Zoé Abega", age: 35 },
  ]);
  // Payments are read in the order of the list, so the second one replaces card 1. The third has
  // no insurer's share and proposes nobody.
  expect(assuresConnus(donnees).map(({ contenu }) => contenu)).toMatchObject([
    { assureurId: "client:b", carte: "2" },
  ]);
});
