/*
 * Checks how instants become business days, local times and relative dates, around midnight, the
 * hour at which days end and changes of clock. Most expectations are in local time while the
 * instants are in UTC, so each case depends on the zone's offset. Tests that read the
 * establishment's settings set them first through `regler`, and they are reset after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import {
  debutJourneeCommerciale,
  debutJourneeCourante,
  finJourneeCommerciale,
  formaterDateHeure,
  formaterHeure,
  formaterMoment,
  ilYA,
  jourLocal,
} from "./dates";
import { creerJourDe, dateFuseau, decalageFuseau, heureLocaleVersIso } from "./fuseaux";
import { decalerJour } from "./jours";
import { reglerEssai } from "./reglagesEssai";
import { reglagesEtablissement } from "./reglagesEtablissement";

const regler = (fuseau: string, finJournee = 6) => reglerEssai({ parametres: { fuseau, finJournee } });
afterEach(() => reglerEssai());

// Douala is at UTC+1, so a day ending at 6 h turns at 05:00Z: one millisecond earlier still
// belongs to the 11th. Kolkata, at UTC+5:30, turns at 00:30Z.
test.each([
  ["Africa/Douala", 6, "2024-03-12T04:59:59.999Z", "2024-03-11"],
  ["Africa/Douala", 6, "2024-03-12T05:00:00.000Z", "2024-03-12"],
  ["Africa/Abidjan", 6, "2024-03-12T05:59:00.000Z", "2024-03-11"],
  ["Africa/Douala", 0, "2023-12-31T23:30:00.000Z", "2024-01-01"],
  ["Africa/Douala", 6, "2023-12-31T23:30:00.000Z", "2023-12-31"],
  // Half-hour zones: the day changes in the middle of a UTC hour.
  ["Asia/Kolkata", 6, "2024-03-12T00:29:00.000Z", "2024-03-11"],
  ["Asia/Kolkata", 6, "2024-03-12T00:31:00.000Z", "2024-03-12"],
])("in %s with days ending at %d h, %s belongs to %s", (fuseau, fin, instant, jour) => {
  regler(fuseau, fin);
  expect(jourLocal(debutJourneeCourante(instant))).toBe(jour);
  // The function made by `creerJourDe` must agree with the start of day computed from the
  // settings.
  expect(creerJourDe(reglagesEtablissement())(instant)).toBe(jour);
});

test("business days follow each other without gap or overlap when the clocks change", () => {
  regler("Europe/Paris", 4);
  const heures = (jour: Jour) =>
    (finJourneeCommerciale(jour).getTime() - debutJourneeCommerciale(jour).getTime()) / 3_600_000;
  // The day of 30 March runs from 4 h to 4 h across the night that loses an hour, hence 23; that
  // of 26 October gains one. On 27 October the clocks have already changed when the day starts at
  // 4 h.
  expect([heures("2024-03-30"), heures("2024-10-26"), heures("2024-10-27")]).toEqual([23, 25, 24]);
  const jourDe = creerJourDe(reglagesEtablissement());
  for (const jour of ["2024-03-30", "2024-10-26"] as const) {
    // The end is exclusive: that very instant opens the next day.
    const fin = finJourneeCommerciale(jour).getTime();
    expect(jourDe(new Date(fin - 1).toISOString())).toBe(jour);
    expect(jourDe(new Date(fin).toISOString())).toBe(decalerJour(jour, 1));
  }
});

test("a day begins where the one before it ended, though the hour has changed", () => {
  const fuseau = "Africa/Douala";
  const journees = {
    fuseau,
    finJournee: 4,
    anciennesFins: [
      { finJournee: 6, jusquau: "2027-01-02" as const },
      { finJournee: 10, jusquau: "2027-01-04" as const },
    ],
  };
  // Starting hours in UTC, one less than in Douala. The 3rd starts at 6 h local, where the 2nd
  // ended; the 4th and 5th at 10 h, because the 3rd and 4th end then; from the 6th on, 4 h
  // applies.
  const debuts = { "01": 5, "02": 5, "03": 5, "04": 9, "05": 9, "06": 3, "07": 3 };
  const jourDe = creerJourDe(journees);
  for (const [jour, heure] of Object.entries(debuts)) {
    const debut = Date.parse(`2027-01-${jour}T0${heure}:00:00.000Z`);
    const jours = [debut, debut - 1].map((ms) => jourDe(new Date(ms).toISOString()));
    expect(jours).toEqual([`2027-01-${jour}`, decalerJour(`2027-01-${jour}` as Jour, -1)]);
  }
});

test("offsets agree with the platform's at every hour around the changes of clock", () => {
  for (const timeZone of ["Africa/Casablanca", "America/New_York", "Australia/Lord_Howe", "Africa/Luanda"]) {
    // Swedish dates read as year-month-day, so the local time can be parsed as if it were UTC; its
    // distance from `ms` is the offset.
    const format = new Intl.DateTimeFormat("sv-SE", { timeZone, dateStyle: "short", timeStyle: "medium" });
    const faux: number[] = [];
    // Steps of half an hour, as Lord Howe moves its clocks by only thirty minutes.
    for (let ms = Date.UTC(2024, 2, 1); ms < Date.UTC(2024, 4, 1); ms += 1_800_000) {
      const lu = Date.parse(`${format.format(ms).replace(" ", "T")}Z`);
      if (ms + decalageFuseau(timeZone, ms) !== lu) faux.push(ms);
    }
    expect(faux).toEqual([]);
  }
});

test("local times go to instants and back; midnight reads 00", () => {
  regler("Africa/Douala");
  expect(formaterHeure("2024-03-11T23:05:00.000Z")).toBe("00:05");
  expect(formaterDateHeure("2024-03-11T23:05:00.000Z")).toBe("12/03/2024 00:05");
  const moment = (instant: string) => formaterMoment(instant, "2024-03-12T10:00:00.000Z");
  // In Douala these are 23:59 on the 11th, midnight on the 12th and a day of the year before. The
  // calendar day decides, not the business day: midnight already shows as an hour alone.
  const instants = ["2024-03-11T22:59:00.000Z", "2024-03-11T23:00:00.000Z", "2023-03-11T09:00:00.000Z"];
  expect(instants.map(moment)).toEqual(["11 mars 23:59", "00:00", "11 mars 2023 10:00"]);
  for (const [jour, heure] of [
    ["2024-03-10", "06:00"],
    ["2024-03-10", "03:00"],
    ["2024-11-03", "05:30"],
  ] as const) {
    // On 10 March clocks jump from 02:00 to 03:00, so 03:00 is the first time after the gap, at
    // 07:00Z.
    const iso = heureLocaleVersIso(jour, heure, "America/New_York");
    const [h, m] = heure.split(":").map(Number) as [number, number];
    expect(dateFuseau(iso, "America/New_York")).toEqual({ jour, minutes: h * 60 + m });
  }
});

test("the platform's slow calendar is not asked for each sale", () => {
  regler("Africa/Douala");
  const lecture = vi.spyOn(Intl.DateTimeFormat.prototype, "formatToParts");
  const jourDe = creerJourDe(reglagesEtablissement());
  // Out of order, as lists of several devices are.
  for (let i = 0; i < 20_000; i++) {
    // 7919 shares no factor with 20,000, so each two-minute step is visited exactly once, in
    // scattered order, over nearly 28 days.
    const instant = new Date(Date.UTC(2025, 0, 1) + ((i * 7919) % 20_000) * 120_000).toISOString();
    if (jourDe(instant) !== jourLocal(debutJourneeCourante(instant))) throw new Error(instant);
  }
  // The spy still calls the real method; one reading per instant would already make 20,000 calls.
  expect(lecture.mock.calls.length).toBeLessThan(100);
  lecture.mockRestore();
});

test("a visit of last evening was yesterday, whatever the hour", () => {
  regler("Africa/Douala");
  // The visit was at 17:30 local time. At 23:01Z it is 00:01 on the 12th, so it was yesterday,
  // though the business day has not ended.
  const dire = (maintenant: string) => ilYA("2027-03-11T16:30:00.000Z", maintenant);
  expect(dire("2027-03-11T22:59:00.000Z")).toBe("Aujourd'hui");
  expect(dire("2027-03-11T23:01:00.000Z")).toBe("Hier");
  expect(dire("2027-03-13T08:00:00.000Z")).toBe("Il y a 2 jours");
});
