/*
 * Checks the life of a stay, from what is typed to what is billed, shown on the planning and
 * counted. Most cases start from one booking, three nights in room 101 from 8 to 11 March 2027,
 * and change only the fields that matter. The clock and the business day are passed in as values,
 * so the results don't depend on when the tests run. Recorded steps and changes go through
 * `vueSejours`; the other tests build followed stays directly.
 */
import { expect, test } from "vitest";
import type { Menage } from "@/core/data/documents/reservations";
import { listesEssai } from "@/core/data/listesEssai";
import { barresPlanning, etatsChambres } from "./chambresDuJour";
import { chiffresOccupation } from "./occupation";
import { champsSejour, refusSejour, type SejourSaisi, sejourSaisi } from "./sejourSaisi";
import {
  acompteRetenu,
  type ChampsSejour,
  chevauchementsSejour,
  ligneTaxeSejour,
  moisSejour,
  quantiteSejour,
  type SejourSuivi,
  sejourArrive,
  vueSejours,
} from "./sejours";

/**
 * One hour ahead of UTC all year, which is why `le` can write a fixed +01:00.
 */
const FUSEAU = "Africa/Douala";
/** By the clock of the hotel. */
const le = (jour: number, heure = "14:00") =>
  new Date(`2027-03-${String(jour).padStart(2, "0")}T${heure}:00+01:00`).toISOString();

/**
 * Three nights at 20 000, from 14:00 on the 8th to noon on the 11th; `champs` comes last and wins.
 */
const sejour = (champs: Partial<SejourSuivi> = {}): SejourSuivi => ({
  _id: "sejour:1",
  numero: "R-0001",
  chambreId: "ressource:101",
  client: { nom: "Awa" },
  arrivee: le(8),
  depart: le(11, "12:00"),
  formule: "nuit",
  prix: 20_000,
  source: "direct",
  creeLe: le(1),
  parId: "utilisateur:1",
  statut: "reserve",
  dementi: false,
  quittees: [],
  ...champs,
});

test("a stay is billed by what has begun of its formula, its tax by nights", () => {
  // Overrides, then the quantity expected. Eight nights make two weeks. A 3-hour pass has 15
  // minutes of grace: 17:15 is still one, 17:16 begins a second. Without hours of its own a pass
  // counts 3, so five hours make two.
  const cas: [Partial<ChampsSejour>, number][] = [
    [{}, 3],
    // Arrived in the morning and gone before noon.
    [{ arrivee: le(8, "08:00"), depart: le(8, "12:00") }, 1],
    [{ formule: "semaine", depart: le(16, "12:00") }, 2],
    [{ formule: "passage", heures: 3, depart: le(8, "17:15") }, 1],
    [{ formule: "passage", heures: 3, depart: le(8, "17:16") }, 2],
    [{ formule: "passage", depart: le(8, "19:00") }, 2],
  ];
  expect(cas.map(([champs]) => quantiteSejour(sejour(champs), FUSEAU))).toEqual(cas.map(([, n]) => n));
  // From 31 January, the month ends on 28 February: that day still counts one, 1 March begins the
  // second, and a stay within one day counts one.
  expect(
    (["2027-02-28", "2027-03-01", "2027-03-31", "2027-01-31"] as const).map((au) =>
      moisSejour("2027-01-31", au),
    ),
  ).toEqual([1, 2, 2, 1]);

  const taxe = (champs: Partial<SejourSuivi>, parPersonne = true) =>
    ligneTaxeSejour(sejour(champs), { montant: 1_000, parPersonne }, FUSEAU)?.qte;
  // Three nights for two people make 6; an unknown number counts as one person; a tax by room
  // ignores the number; a pass has no line.
  expect([
    taxe({ personnes: 2 }),
    taxe({}),
    taxe({ personnes: 2 }, false),
    taxe({ formule: "passage" }),
  ]).toEqual([6, 3, 3, undefined]);
  // Paid 60 000 for 20 000 due, the house keeps the 40 000 of unused nights; paid less than is
  // due, it keeps nothing.
  expect([acompteRetenu(60_000, 20_000, 40_000), acompteRetenu(10_000, 20_000, 40_000)]).toEqual([40_000, 0]);
});

test("a room belongs to who booked it, and to a late guest until they leave", () => {
  // The first guest should have left on the 5th and is still there; the cancelled stay has the
  // default dates but must hold nothing.
  const tous = [
    sejour({ _id: "sejour:passe", statut: "enCours", arrivee: le(1), depart: le(5, "12:00") }),
    sejour({ _id: "sejour:suivant", arrivee: le(11) }),
    sejour({ _id: "sejour:annule", statut: "annule" }),
  ];
  const trouver = (arrivee: string, depart: string) =>
    chevauchementsSejour({ chambreId: "ressource:101", arrivee, depart }, tous, le(8, "09:00")).map(
      ({ _id }) => _id,
    );
  // It is 09:00 on the 8th: the late guest holds the room until now, so an arrival at 08:00 meets
  // them and one at 14:00 doesn't.
  expect(trouver(le(8, "08:00"), le(9, "12:00"))).toEqual(["sejour:passe"]);
  expect(trouver(le(8), le(11, "12:00"))).toEqual([]);
  // The next guest comes on the 11th at 14:00, before this stay would end.
  expect(trouver(le(10), le(12, "12:00"))).toEqual(["sejour:suivant"]);
});

test("an arrival on another day than planned moves the start; after midnight the night has begun", () => {
  // The business day is given apart from the clock, since it can last past midnight.
  const arriver = (aujourdhui: 7 | 8 | 9, maintenant: string) =>
    sejourArrive(sejour(), { aujourdhui: `2027-03-0${aujourdhui}`, maintenant, fuseau: FUSEAU }).arrivee;
  expect(arriver(8, le(8, "23:00"))).toBe(le(8));
  // Still the business day of the 8th, so the planned 14:00 stands.
  expect(arriver(8, le(9, "00:30"))).toBe(le(8));
  expect(arriver(8, le(8, "09:00"))).toBe(le(8, "09:00"));
  // The clock already says the 8th, but the night that has begun is that of the 7th.
  expect(arriver(7, le(8, "02:00"))).toBe(le(7));
  expect(arriver(7, le(7, "18:00"))).toBe(le(7, "18:00"));
  expect(arriver(9, le(10, "01:00"))).toBe(le(9));
  // Two days after they should have left, they stay the three nights that they booked.
  const tard = { aujourdhui: "2027-03-13", maintenant: le(13, "18:00"), fuseau: FUSEAU } as const;
  expect(sejourArrive(sejour(), tard)).toMatchObject({ arrivee: le(13, "18:00"), depart: le(16, "12:00") });
});

test("whoever came is there, in the room that they moved to; the one they left is to be made up", () => {
  // Takes the followed fields out, so that `champs` holds only what a record stores.
  const { _id, numero, creeLe, parId, statut, dementi, quittees, ...champs } = sejour();
  const etape = (nom: string, quand: string) => ({ sejourId: _id, etape: nom, creeLe: quand });
  // The guest arrives on the 8th at 14:00, a cancellation is noted an hour later, and the room
  // changes on the 9th at 14:00.
  const donnees = listesEssai({
    sejours: [{ ...champs, _id, numero, creeLe, parId }],
    sejourModifs: [
      { ...champs, creeLe: le(9), sejourId: _id, chambreId: "ressource:102", modifies: ["chambreId"] },
    ],
    sejourEtapes: [etape("arrivee", le(8)), etape("annule", le(8, "15:00"))],
  } as never);
  const suivis = vueSejours(donnees);
  // The arrival wins over the cancellation, and `dementi` keeps the trace of it.
  expect(suivis).toMatchObject([{ statut: "enCours", dementi: true, chambreId: "ressource:102" }]);
  const chambres = ["101", "102", "103"].map((nom) => ({ _id: `ressource:${nom}`, nom }));
  const etats = (menages: Partial<Menage>[]) =>
    etatsChambres(chambres as never, suivis, menages as never, {
      aujourdhui: "2027-03-09",
      fuseau: FUSEAU,
    }).map(({ etat }) => etat);
  expect(etats([])).toEqual(["aFaire", "occupee", "libre"]);
  // The room was left at 14:00, so a cleaning at 15:00 frees it.
  expect(etats([{ chambreId: "ressource:101", creeLe: le(9, "15:00") }])).toEqual([
    "libre",
    "occupee",
    "libre",
  ]);
});

test("nights are counted on the days they begin, passes apart", () => {
  const tous = [
    sejour({ statut: "parti", arriveLe: le(8), partiLe: le(10, "11:00") }),
    // Should have left at noon.
    sejour({ statut: "enCours", arriveLe: le(7), arrivee: le(7), depart: le(9, "12:00"), prix: 10_000 }),
    sejour({
      formule: "passage",
      arriveLe: le(9),
      partiLe: le(9, "17:00"),
      depart: le(9, "17:00"),
      arrivee: le(9),
    }),
    sejour({ statut: "annule", annuleLe: le(9) }),
  ];
  const moment = { fuseau: FUSEAU, maintenant: le(10) };
  const periode = { du: "2027-03-08", au: "2027-03-10" } as const;
  // Two rooms over three days give 6 nights. The first two stays each sell the 8th and the 9th: 40
  // 000 and 20 000, so 60 000 over 4 nights is 15 000 on average, and 10 000 over all 6. The
  // arrival of the 7th falls outside the period.
  expect(chiffresOccupation(tous, 2, periode, moment)).toMatchObject({
    chambresNuits: 6,
    nuitsVendues: 4,
    occupation: 66.7,
    hebergement: 60_000,
    prixMoyen: 15_000,
    revpar: 10_000,
    passages: 1,
    recettePassages: 20_000,
    arrivees: 2,
    departs: 2,
    annulations: 1,
  });
  // Without rooms the ratios are 0, not a division by zero.
  expect(chiffresOccupation(tous, 0, periode, moment)).toMatchObject({ occupation: 0, revpar: 0 });
  // Came half an hour after midnight for the night of the 8th: both the night and the arrival
  // count on the 8th.
  const apresMinuit = sejour({ statut: "enCours", arriveLe: le(9, "00:30"), depart: le(9, "12:00") });
  const huit = { du: "2027-03-08", au: "2027-03-08" } as const;
  expect(chiffresOccupation([apresMinuit], 1, huit, moment)).toMatchObject({ nuitsVendues: 1, arrivees: 1 });
  const bougee = sejour({ quittees: [{ chambreId: "ressource:9", le: le(10, "09:00") }] });
  // Bars are counted in days from 8 March. The late guest's runs on to the 10th, not to the
  // planned 9th, and the change of room on the 10th cuts the last stay in two.
  expect(
    [...tous, bougee].map((un) =>
      barresPlanning(un, "2027-03-08", le(10), FUSEAU).map(({ debut, fin }) => [debut, fin]),
    ),
  ).toEqual([
    [[0, 2]],
    [[-1, 2]],
    [[1, 2]],
    [[0, 3]],
    [
      [0, 2],
      [2, 3],
    ],
  ]);
});

test("what is typed is refused for a taken room or an upside-down stay, and a blank police form isn't kept", () => {
  const chambre = { _id: "ressource:101", nom: "101", tarifs: { nuit: 15_000 } };
  const contexte = {
    immediat: false,
    tous: [sejour()],
    chambres: [chambre] as never,
    taxe: undefined,
    aFaire: new Set<string>(),
    aujourdhui: "2027-03-07" as const,
    maintenant: le(7),
    fuseau: FUSEAU,
  };
  // Starts from the form's own defaults, so these are tested too.
  const saisi: SejourSaisi = {
    ...sejourSaisi(contexte, {}),
    nom: "Paul",
    voyageur: { profession: "  " },
  };
  const refus = (champs: Partial<SejourSaisi>) =>
    Object.entries(refusSejour({ ...saisi, ...champs }, contexte)).flatMap(([nom, dit]) => (dit ? nom : []));
  // Whoever stands there is offered a room that is made up.
  const deux = { ...contexte, tous: [], chambres: [chambre, { ...chambre, _id: "ressource:102" }] as never };
  const offerte = (immediat: boolean) =>
    sejourSaisi({ ...deux, immediat, aFaire: new Set(["ressource:101"]) }, {}).chambreId;
  // Room 101 isn't made up: a walk-in is sent to 102, while a booking by phone still gets the
  // first free room.
  expect([offerte(true), offerte(false)]).toEqual(["ressource:102", "ressource:101"]);
  expect(saisi).toMatchObject({ prix: 15_000, jourArrivee: "2027-03-07", jourDepart: "2027-03-08" });
  // Leaving at noon on the 8th makes way for the guest due at 14:00.
  expect(refus({})).toEqual([]);
  expect(refus({ jourDepart: "2027-03-09" })).toEqual(["chambreId"]);
  // The room isn't named: overlaps aren't looked for when the dates are upside down.
  expect(refus({ jourDepart: "2027-03-07", nom: " ", prix: 0 })).toEqual(["nom", "jourDepart", "prix"]);
  expect(champsSejour(saisi, { nom: "Paul" }, contexte)).toMatchObject({
    arrivee: le(7),
    depart: le(8, "12:00"),
    voyageur: undefined,
  });
});
