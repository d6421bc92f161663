/*
 * Follows a garage's repair jobs from the workshop list to the printed monthly statement. One set
 * of jobs and payments is shared by the tests, and releve builds the statement from it for a
 * chosen month, with or without grouping by vehicle. The tests check the grouping of plates, the
 * month a job belongs to, the effect of credit notes, and the printed totals and escaping.
 */
import { expect, test } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Paiement, Retour } from "@/core/data/documents/ventes";
import { releveTravaux, travauxClient, vehiculesClient } from "@/domain/workshop/relevesTravaux";
import type { EtatTravail } from "@/domain/workshop/travaux";
import { htmlReleveFlotte } from "./releveTravaux";

const GARAGE = "client:garage";

/**
 * Each job costs 10,000 and belongs to the garage unless a test value says otherwise, so the
 * entries show just what sets them apart.
 */
const travail = (numero: string, champs: Partial<EtatTravail>) =>
  ({
    numero,
    client: { clientId: GARAGE, nom: "Garage" },
    objet: "Citadine",
    probleme: "Vidange",
    total: 10_000,
    ...champs,
  }) as EtatTravail;

/** The latest first, as the workshop lists them. */
const travaux = travauxClient(
  [
    travail("OT-0006", { reference: "LT 900 AA" }),
    travail("OT-0005", { lavage: true, reference: "LT 111 BB", retireLe: "2027-03-09T10:00:00Z" }),
    travail("OT-0004", { probleme: "<b>Freins</b>", retireLe: "2027-03-08T10:00:00Z" }),
    travail("OT-0003", {
      reference: "lt-123 ab",
      vehicule: { km: 80_000 },
      commandeId: "commande:3",
      // The first of the month where the garage is.
      retireLe: "2027-02-28T23:30:00Z",
    }),
    travail("OT-0002", { reference: "LT 123 AB", total: 5_000, retireLe: "2027-03-02T10:00:00Z" }),
    travail("OT-0001", { reference: "LT 123 AB", retireLe: "2027-02-27T10:00:00Z" }),
    travail("OT-0000", { client: { clientId: "client:autre", nom: "Autre" } }),
  ],
  GARAGE,
);
const paiement = (champs: Partial<Paiement>) =>
  ({ commandeId: "commande:3", mode: "ardoise", clientId: GARAGE, ...champs }) as Paiement;
/**
 * Of these four payments on one job, the first alone counts as owed by the garage: the others are
 * prepaid, charged to another client, or cash. Hence the 4000 expected below.
 */
const paiements = [
  paiement({ montant: 4_000 }),
  paiement({ montant: 3_000, prepaye: true }),
  paiement({ montant: 2_000, clientId: "client:assureur" }),
  paiement({ montant: 1_000, mode: "especes", clientId: undefined }),
];
const releve = (parVehicule: boolean, retours: readonly Partial<Retour>[] = [], mois = "2027-03") =>
  releveTravaux({ ...COLLECTIONS_VIDES, paiements, retours: retours as Retour[] }, travaux, {
    clientId: GARAGE,
    mois,
    fuseau: "Africa/Douala",
    parVehicule,
  });

test("one car is one vehicle, however its plate was typed", () => {
  // Three spellings of one plate make three visits, shown as typed on the latest job, with the
  // mileage found there. The wash and the job without a plate give no vehicle.
  expect(vehiculesClient(travaux)).toEqual([
    { plaque: "LT 900 AA", objet: "Citadine", passages: 1, km: undefined },
    { plaque: "lt-123 ab", objet: "Citadine", passages: 3, km: 80_000 },
  ]);
});

test("a month holds what was collected in it, and what the client still owes of it", () => {
  const lignes = (parVehicule: boolean) =>
    releve(parVehicule).map((groupe) => [
      groupe.plaque,
      ...groupe.lignes.map(({ numero, surCompte }) => `${numero} ${surCompte}`),
    ]);
  // OT-0003 was collected at 23:30 UTC on 28 February, which is 00:30 on 1 March in Douala, so it
  // belongs to March. OT-0001 stays in February, OT-0006 has not been collected, and the wash is
  // left out.
  expect(lignes(true)).toEqual([
    ["lt-123 ab", "OT-0003 4000", "OT-0002 0"],
    ["Sans immatriculation", "OT-0004 0"],
  ]);
  // Without grouping by vehicle, the same three jobs stand in a single group and keep their order.
  expect(lignes(false)).toEqual([["Dépôts et travaux", "OT-0003 4000", "OT-0002 0", "OT-0004 0"]]);
});

test("a credit note lowers the month in which it was given", () => {
  const avoir = { mode: "avoir", clientId: GARAGE, commandeId: "commande:3", montant: 1_500 } as const;
  // R1 is the one that counts for March. R2 falls in April, R3 was refunded in cash and R4 belongs
  // to another client.
  const retours = [
    { ...avoir, numero: "R1", creeLe: "2027-03-20T10:00:00Z" },
    { ...avoir, numero: "R2", creeLe: "2027-04-02T10:00:00Z" },
    { ...avoir, numero: "R3", creeLe: "2027-03-20T10:00:00Z", mode: "especes" as const },
    { ...avoir, numero: "R4", creeLe: "2027-03-20T10:00:00Z", clientId: "client:assureur" },
  ];
  const lignes = (mois?: string) =>
    releve(true, retours, mois)
      .flatMap((groupe) => groupe.lignes)
      .map(({ numero, montant, surCompte }) => [numero, montant, surCompte]);
  // The credit of 1,500 lowers both figures: 10,000 becomes 8,500 and the 4,000 owed becomes
  // 2,500. In April, where the job itself has no row, the credit note gets its own, negative in
  // both columns.
  expect(lignes()[0]).toEqual(["OT-0003 · Avoir R1", 8_500, 2_500]);
  expect(lignes("2027-04")).toEqual([["OT-0003 · Avoir R2", -1_500, -1_500]]);
});

test("the printed statement adds up, and prints what was typed as text", () => {
  const textes = { titre: "Relevé", etablissement: "A & B", client: "<i>Garage</i>", periode: "mars 2027" };
  // String stands in for both formatters, so the totals appear as bare numbers: 10,000 + 5,000 +
  // 10,000 = 25000.
  const page = htmlReleveFlotte({ ...textes, groupes: releve(true) }, String, String);
  expect(page).toContain("Total du mois : 25000 · porté sur le compte : 4000");
  expect(page).toContain("A &amp; B → &lt;i&gt;Garage&lt;/i&gt; · mars 2027");
  expect(page).toContain("&lt;b&gt;Freins&lt;/b&gt;");
});
