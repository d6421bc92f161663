/*
 * Checks which payslip stands for a person and a month, which payments belong to it, and how
 * salary advances are taken from one pay to the next. Payslips, payments, cancellations and cash
 * movements are separate lists that refer to each other by id, and the rules join them on each
 * reading. The last cases tell when a payslip has to be validated apart from the others.
 */
import { expect, test } from "vitest";
import type { Mois } from "@/core/data/documents/formes";
import type { AvanceSalaire, Paie } from "@/core/data/documents/personnel";
import { listesEssai } from "@/core/data/listesEssai";
import { avancesARetenir, paieDeLAvance } from "./avances";
import { paiesDuMois, paiesRetenues, reservePaie } from "./paies";

const AWA = "employe:awa";
const FUSEAU = "Africa/Douala";
/**
 * At 10:00 UTC it is 11:00 in Douala, so the local day and month are those written in the test.
 */
const le = (jour: string) => `2026-${jour}T10:00:00.000Z`;

const paie = (nom: string, mois: Mois, creeLe: string, ligne: Partial<Paie["ligne"]> = {}) => ({
  _id: `paie:${nom}`,
  mois,
  employeId: AWA,
  creeLe: le(creeLe),
  ligne: ligne as Paie["ligne"],
});

// The payslips a, b and c were made on 28, 29 and 30 June. A payment outweighs both a later
// payslip and a cancellation; without one, the latest that isn't cancelled holds.
test.each([
  { cas: "the latest", annulees: [], payees: [], retenue: "c", versements: [] },
  { cas: "the one before, once it is cancelled", annulees: ["c"], payees: [], retenue: "b", versements: [] },
  { cas: "the paid one, before the latest", annulees: [], payees: ["a"], retenue: "a", versements: [1] },
  {
    cas: "the paid one, though cancelled",
    annulees: ["a", "c"],
    payees: ["a"],
    retenue: "a",
    versements: [1],
  },
  { cas: "both payments", annulees: [], payees: ["b", "a"], retenue: "b", versements: [1, 2] },
  { cas: "none, all being cancelled", annulees: ["a", "b", "c"], payees: [], retenue: undefined },
])("of three payslips of a month holds $cas", ({ annulees, payees, retenue, versements }) => {
  // The number serves as the amount and as the day in July: a is paid 1 on the 1st, b is paid 2 on
  // the 2nd. In the case of both payments they are listed in reverse, yet come out by date.
  const montants: Record<string, number> = { a: 1, b: 2 };
  const donnees = listesEssai({
    paies: [paie("a", "2026-06", "06-28"), paie("b", "2026-06", "06-29"), paie("c", "2026-06", "06-30")],
    annulationsPaies: annulees.map((nom) => ({ paieId: `paie:${nom}` })),
    reglementsPaies: payees.map((nom) => ({
      paieId: `paie:${nom}`,
      montant: montants[nom],
      mode: "momo",
      creeLe: le(`07-0${montants[nom]}`),
    })),
  });
  const du = paiesDuMois(donnees, "2026-06").get(AWA);
  // When all are cancelled, `retenue` is undefined and the month has no entry for this person.
  expect(du?.paie._id).toBe(retenue && `paie:${retenue}`);
  expect(du?.versements.map(({ montant }) => montant)).toEqual(versements);
  expect(paiesDuMois(donnees, "2026-05").size).toBe(0);
});

test("a payslip that two tills paid shows both cash-outs, though one payment is kept", () => {
  const sortie = { nature: "depense" as const, paieId: "paie:a", montant: 90_000 };
  const donnees = listesEssai({
    paies: [paie("a", "2026-06", "06-30")],
    reglementsPaies: [
      { paieId: "paie:a", montant: 90_000, mode: "especes", mouvementCaisseId: "mouvement_caisse:paie:a" },
    ],
    mouvementsCaisse: [
      { ...sortie, _id: "mouvement_caisse:paie:a" },
      { ...sortie, _id: "mouvement_caisse:paie:a:session:2" },
      { nature: "depense", montant: 500 },
    ],
  });
  // The kept payment names the first cash-out, so those two count as one. The second cash-out of
  // the same payslip makes two, and the expense without a payslip is left out.
  expect(paiesRetenues(donnees)[0]?.versements).toHaveLength(2);
  // `toBe` compares identity: a copied list holding the same movements must give back the very
  // same result, not an equal one.
  expect(paiesRetenues({ ...donnees, mouvementsCaisse: [...donnees.mouvementsCaisse] })).toBe(
    paiesRetenues(donnees),
  );
});

test("advances are taken from the pay of their month, and what it can't bear from the next ones", () => {
  const avance = (nom: string, jour: string, montant: number, champs: Partial<AvanceSalaire> = {}) => ({
    _id: `avance_salaire:${nom}`,
    employeId: AWA,
    montant,
    mode: "momo" as const,
    creeLe: le(jour),
    ...champs,
  });
  // The payslip of May took all of the first advance but only 40,000 of the 70,000 of the second,
  // which leaves 30,000 for later.
  const donnees = listesEssai({
    avancesSalaire: [
      avance("a", "05-10", 60_000, { reference: "MP12" }),
      avance("b", "05-20", 70_000, { motif: "Loyer" }),
      avance("annulee", "06-01", 9_000),
      avance("c", "06-02", 5_000),
      avance("juillet", "07-01", 1_000),
      avance("autre", "06-02", 1, { employeId: "employe:bob" }),
    ],
    annulationsAvances: [{ avanceId: "avance_salaire:annulee" }],
    mouvementsCaisse: [
      { _id: "m:1", nature: "avance", employeId: AWA, montant: 2_000, motif: "Taxi", creeLe: le("06-03") },
      { _id: "m:2", nature: "depense", montant: 3_000, motif: "Taxi", creeLe: le("06-03") },
    ],
    paies: [
      paie("mai", "2026-05", "05-31", {
        avancesRetenues: [
          { id: "avance_salaire:a", montant: 60_000 },
          { id: "avance_salaire:b", montant: 40_000 },
        ],
      }),
    ],
  });
  // Shows one amount when an advance is taken whole, and "taken / given" when it is taken in part.
  const retenues = (mois: Mois) =>
    avancesARetenir(donnees, AWA, mois, FUSEAU).map(({ motif, source, retenu, montant }) =>
      [motif, source, retenu === montant ? retenu : `${retenu} / ${montant}`].join(" · "),
    );
  expect(retenues("2026-05")).toEqual([
    "Avance sur salaire · Mobile Money · MP12 · 60000",
    "Loyer · Mobile Money · 40000 / 70000",
  ]);
  // June takes the remaining 30,000, its own advance and the cash handed out as an advance. The
  // cancelled advance, the one of July, the colleague's and the plain expense stay out.
  expect(retenues("2026-06")).toEqual([
    "Loyer · Mobile Money · 30000 / 70000",
    "Avance sur salaire · Mobile Money · 5000",
    "Taxi · Espèces de la caisse · 2000",
  ]);
  expect(paieDeLAvance(donnees, AWA, "avance_salaire:b")?._id).toBe("paie:mai");
  // No payslip has taken this advance yet.
  expect(paieDeLAvance(donnees, AWA, "avance_salaire:c")).toBeUndefined();
});

test("an old payslip that doesn't list its advances took those given before it, and a cancelled one is told", () => {
  const avance = (jour: string, montant: number) => ({
    _id: `avance_salaire:${jour}`,
    employeId: AWA,
    montant,
    mode: "especes" as const,
    creeLe: le(jour),
  });
  // The payslip of 25 June lists no advances, so the one of the 10th counts as taken by it,
  // although it was cancelled since. The one of the 29th came too late and falls to July.
  const donnees = listesEssai({
    avancesSalaire: [avance("06-10", 1_000), avance("06-29", 2_000)],
    annulationsAvances: [{ avanceId: "avance_salaire:06-10" }],
    paies: [paie("juin", "2026-06", "06-25")],
  });
  expect(avancesARetenir(donnees, AWA, "2026-06", FUSEAU)).toMatchObject([{ retenu: 1_000, annulee: true }]);
  expect(avancesARetenir(donnees, AWA, "2026-07", FUSEAU)).toMatchObject([{ retenu: 2_000, annulee: false }]);
});

// After the label come the salary's period, today, the gross pay, the day of departure and the
// reason to validate alone; undefined means with the others. Hourly pay for June waits until 1
// July, as 30 June still belongs to the month.
test.each([
  ["by the month, while it runs", "mois", "2026-06-20", 100_000, undefined, undefined],
  ["by the hour, while it runs", "heure", "2026-06-30", 100_000, undefined, "enCours"],
  ["by the hour, once it is over", "heure", "2026-07-01", 100_000, undefined, undefined],
  ["by the day, for somebody who left", "jour", "2026-06-20", 100_000, "2026-06-19", undefined],
  ["nothing at all", "mois", "2026-07-01", 0, undefined, "nulle"],
] as const)(
  "a payslip that pays %s is validated with the others, or alone",
  (_, periode, jour, brut, date, reserve) => {
    // Without a day of departure, `sortie` stays undefined, as for somebody still employed.
    const sortie = date && { date, motif: "" };
    expect(reservePaie({ salaire: { montant: 1, periode }, sortie }, { mois: "2026-06", brut }, jour)).toBe(
      reserve,
    );
  },
);
