/*
 * Checks preparation figures against small lists built by hand: sums over a period, the balance of
 * one shift, rows per person and station, and the mean time of sends. Helpers supply a bar line of
 * 12:00 and a ready state, and tests override what they are about. A state reaches its line
 * through `ligneId`, which is also the line's name here.
 */
import { describe, expect, it } from "vitest";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Etat, Ligne } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import {
  bilanQuart,
  quartOuvert,
  statistiquesPreparation,
  statistiquesStations,
  tempsMoyenBons,
} from "./quarts";

const a = (heure: string, jour = "10") => `2025-03-${jour}T${heure}:00.000Z`;
const ligne = (_id: string, champs: Partial<Ligne> = {}) => ({
  _id,
  commandeId: "c",
  creeLe: a("12:00"),
  station: "bar",
  nom: _id,
  prix: 1000,
  qte: 1,
  ...champs,
});
const prete = (ligneId: string, heure: string, parId: IdPersonne = "utilisateur:awa"): Partial<Etat> => ({
  ligneId,
  statut: "prete",
  parId,
  creeLe: a(heure),
});
const jour = { debut: a("05:00"), fin: a("05:00", "11") };

describe("preparation", () => {
  it("counts what was marked ready, send by send", () => {
    // `purgée` has no line and `pas prête` has only been begun, so neither counts.
    const donnees = listesEssai({
      lignes: [
        ligne("bière", { qte: 3 }),
        ligne("jus"),
        ligne("pas prête"),
        ligne("autre envoi", { creeLe: a("13:00") }),
        ligne("cuisine", { station: "cuisine" }),
      ],
      etats: [
        prete("bière", "12:10"),
        prete("jus", "12:25"),
        prete("autre envoi", "13:20"),
        prete("cuisine", "12:05", "utilisateur:paul"),
        prete("purgée", "12:05"),
        { ...prete("pas prête", "12:05"), statut: "preparation" },
      ],
    });
    // The 12:00 send lasts until its last line, 25 minutes, and the 13:00 one takes 20. Their mean
    // of 22.5 rounds to 23, and exactly 20 is not late yet.
    expect(statistiquesPreparation(donnees, { ...jour, parId: "utilisateur:awa", station: "bar" })).toEqual({
      articles: 5,
      bons: 2,
      montant: 5000,
      minutesMoyennes: 23,
      retards: 1,
      top: [
        { nom: "bière", qte: 3, montant: 3000 },
        { nom: "autre envoi", qte: 1, montant: 1000 },
        { nom: "jus", qte: 1, montant: 1000 },
      ],
    });
    expect(statistiquesPreparation(donnees, jour).articles).toBe(6);
  });

  it("shares the price of a menu among its components, to the franc", () => {
    const servie = (_id: string, parentId: string) => ligne(_id, { prix: 0, parentId });
    const donnees = listesEssai({
      lignes: [
        ligne("menu", { prix: 5000, formule: true }),
        ...["a", "b", "c"].map((id) => servie(id, "menu")),
        ligne("bouteille"),
        servie("diluant", "bouteille"),
      ],
      etats: ["a", "b", "c", "diluant"].map((id) => prete(id, "12:05")),
    });
    // The three shares must add up to 5000 despite rounding. The mixer's parent is no menu, so it
    // adds 0, and the bottle itself was not marked ready.
    expect(statistiquesPreparation(donnees, jour).montant).toBe(5000);
  });
});

describe("shifts", () => {
  const quart = (_id: string, creeLe: string, parId: IdPersonne = "utilisateur:awa") => ({
    _id,
    creeLe,
    parId,
    station: "bar",
  });
  const donnees = listesEssai({
    quarts: [
      quart("fini", a("08:00")),
      quart("court", a("11:50")),
      quart("hier", a("20:00", "09"), "utilisateur:paul"),
    ],
    finsQuarts: [
      {
        quartId: "fini",
        creeLe: a("09:30"),
        bilan: { articles: 45, bons: 9, montant: 9000, minutesMoyennes: 5, retards: 0 },
      },
    ],
    lignes: [ligne("tardive", { creeLe: a("08:10") }), ligne("jus")],
    etats: [
      prete("tardive", "08:20"),
      prete("jus", "12:01"),
      { ...prete("jus", "12:01", "utilisateur:paul"), creeLe: a("21:00", "09") },
    ],
  });
  const [fini, court] = donnees.quarts;

  it("keep their figures once closed, and have a cadence after a quarter of an hour", () => {
    if (!fini || !court) throw new Error("no shift");
    // The stored balance overrides the computed one, which would find a single article: 45 in 90
    // minutes make 30 an hour. It holds no `top`, so that list still comes from the states.
    expect(bilanQuart(donnees, fini, a("23:00"))).toMatchObject({
      articles: 45,
      dureeMinutes: 90,
      cadence: 30,
      top: [{ nom: "tardive" }],
    });
    // From 11:50 to 12:04 is 14 minutes, under the minimum of 15, so the cadence stays 0.
    expect(bilanQuart(donnees, court, a("12:04"))).toMatchObject({
      articles: 1,
      dureeMinutes: 14,
      cadence: 0,
    });
    expect(quartOuvert(donnees, "utilisateur:awa", "bar")).toBe(court);
    expect(quartOuvert(donnees, "utilisateur:awa", "cuisine")).toBeUndefined();
  });

  it("gather in one row per person and station, an open one bringing what came before the period", () => {
    const lire = (avecOuverts: boolean) =>
      statistiquesStations(donnees, {
        debut: jour.debut,
        fin: jour.fin,
        maintenant: a("13:00"),
        avecOuverts,
      }).map((station) => [station.parId, station.articles, station.services.length, station.minutesService]);
    // The closed shift's 90 minutes and the open one's 70 until 13:00 make 160; the shift from
    // 20:00 the day before has run 17 hours, or 1020. Articles are recounted from the states,
    // hence 2 and not the stored 45.
    expect(lire(true)).toEqual([
      ["utilisateur:awa", 2, 2, 160],
      ["utilisateur:paul", 1, 1, 1020],
    ]);
    // Without the open shift, the mark of 21:00 the day before lies outside the period, so its row
    // is gone.
    expect(lire(false)).toEqual([["utilisateur:awa", 2, 2, 160]]);
  });
});

it("averages the time of the sends, not of the people", () => {
  const [lent, rapide] = [
    { bons: 1, minutesMoyennes: 30 },
    { bons: 3, minutesMoyennes: 10 },
  ];
  // Weighted by sends, (30 + 3 × 10) / 4 is 15, where a plain mean would be 20. No sends give 0
  // instead of dividing by zero.
  expect([tempsMoyenBons([lent, rapide]), tempsMoyenBons([{ bons: 0, minutesMoyennes: 0 }])]).toEqual([
    15, 0,
  ]);
});
