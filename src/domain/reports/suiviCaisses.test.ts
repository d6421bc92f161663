/*
 * Checks how tills are summed up for a business day running from 05:00 to 05:00, and which earlier
 * tills still took money in it. One set of three tills serves the table of cases, where the day's
 * progress and the first day kept vary; the last test builds its own data.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { caissesAnterieures, suiviCaisses } from "./suiviCaisses";

/**
 * Days are padded to two digits so that these strings sort in time order.
 */
const le = (jour: number, heure = "12") => `2027-03-${String(jour).padStart(2, "0")}T${heure}:00:00.000Z`;

/** One till left open since the 10th, two closed on the 12th: one with 500 too much, the other with 500 missing. */
const donnees = listesEssai({
  sessions: [
    { _id: "oubliee", creeLe: le(10), fondInitial: 1_000 },
    { _id: "a", creeLe: le(12), fondInitial: 5_000 },
    { _id: "b", creeLe: le(12, "14"), fondInitial: 0 },
  ],
  fermetures: [
    { creeLe: le(12, "22"), sessionId: "a", especesComptees: 8_500 },
    { creeLe: le(13, "01"), sessionId: "b", especesComptees: 1_500 },
  ],
  paiements: [
    { sessionId: "a", mode: "especes", montant: 3_000 },
    { sessionId: "a", mode: "ardoise", montant: 9_000 },
    { sessionId: "b", mode: "especes", montant: 2_000 },
    { sessionId: "oubliee", mode: "especes", montant: 700 },
  ],
  mouvementsCaisse: [{ sessionId: "oubliee", sens: "sortie", montant: 200 }],
});

// In the first case, encaisse is 3000 + 2000 + 700, the tab of 9000 left out, and the open drawer
// holds 1000 + 700 - 200 = 1500. The gaps are 8500 - 8000 = 500 and 1500 - 2000 = -500, which
// cancel out. In the third case, till "a" closed before gardeDepuis, so its gap is dropped and
// -500 remains.
test.each([
  {
    cas: "the day in progress, with a till that nobody closed",
    enCours: true,
    attendu: { ouvertes: 1, encaisse: 5_700, anterieur: 700, tiroirs: 1_500, ecart: 0, mouvements: 1 },
    sessions: ["oubliee", "b", "a"],
  },
  {
    cas: "a past day",
    enCours: false,
    attendu: { ouvertes: 0, encaisse: 5_000, anterieur: 0, tiroirs: 0, ecart: 0, mouvements: 0 },
    sessions: ["b", "a"],
  },
  {
    cas: "a till closed before the first day that this device keeps, whose payments may be gone",
    enCours: false,
    gardeDepuis: le(13, "00"),
    attendu: { ouvertes: 0, encaisse: undefined, anterieur: 0, tiroirs: 0, ecart: -500, mouvements: 0 },
    sessions: ["b", "a"],
  },
  {
    cas: "no till whose operations are known",
    enCours: false,
    gardeDepuis: le(20),
    attendu: { ouvertes: 0, encaisse: undefined, anterieur: 0, tiroirs: 0, ecart: undefined, mouvements: 0 },
    sessions: ["b", "a"],
  },
])("tills: $cas", ({ enCours, gardeDepuis, attendu, sessions }) => {
  const { bilans, ...chiffres } = suiviCaisses(donnees, {
    debut: le(12, "05"),
    fin: le(13, "05"),
    enCours,
    gardeDepuis,
  });
  expect(chiffres).toEqual(attendu);
  expect(bilans.map(({ session }) => session._id)).toEqual(sessions);
});

// The old till gets 4000 + 1000, the settlement at 01:00 still belonging to the day. Its 700 came
// before the span, and till "a" opened within it, so both stay out.
test("a day knows what tills opened before it took", () => {
  const paiement = { mode: "especes" as const, sessionId: "oubliee" };
  const anterieures = caissesAnterieures(
    listesEssai({
      sessions: [
        { _id: "oubliee", creeLe: le(10) },
        { _id: "a", creeLe: le(12) },
      ],
      paiements: [
        { ...paiement, creeLe: le(10, "20"), montant: 700 },
        { ...paiement, creeLe: le(12), montant: 4_000 },
        { ...paiement, creeLe: le(12), montant: 9_000, sessionId: "a" },
      ],
      reglements: [{ ...paiement, creeLe: le(13, "01"), montant: 1_000 }],
    }),
    le(12, "05"),
    le(13, "05"),
  );
  expect(anterieures.map(({ session, recu }) => [session._id, recu])).toEqual([["oubliee", 5_000]]);
});
