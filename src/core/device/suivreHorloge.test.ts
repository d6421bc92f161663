/*
 * Moves the device's clock about and checks that maintenantServeur still tells the true time. The
 * tests rest on two clocks: vi.setSystemTime shifts Date, as a person or a dead battery would,
 * while performance.now() only advances with the timers. The first three learn the time from a
 * faked server, the others only from a stored record of an earlier offset. Modules are imported
 * after the clock and the storage are ready, since they have to start from them.
 */
import { afterEach, expect, it, vi } from "vitest";
import { nouvellePage, POSTE_ESSAI, reseau } from "./pageEssai";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("asks the server for the time again once the device's clock is put right", async () => {
  const vraie = Date.parse("2026-03-04T10:00:00Z");
  vi.useFakeTimers({ now: Date.parse("2015-01-01T00:00:00Z") });
  nouvellePage();
  let enLigne = true;
  // The true time, counted on the steady clock so that setting the device's clock doesn't move it.
  const heure = () => new Date(vraie + performance.now()).toISOString();
  const recues = reseau(() => {
    if (!enLigne) throw new TypeError("Failed to fetch");
    return {
      jeton: "j",
      heure: heure(),
      expire: "2999-01-01T00:00:00Z",
      etablissement: POSTE_ESSAI.etablissement,
    };
  });
  const { obtenirJetonPoste } = await import("./appelServeur");
  const { maintenantServeur } = await import("./horloge");
  const { suivreHorloge } = await import("./suivreHorloge");
  const erreur = () => Math.abs(maintenantServeur() - Date.parse(heure()));
  await obtenirJetonPoste();
  const arreter = suivreHorloge();
  await vi.advanceTimersByTimeAsync(60_000);
  // The single request of the start has bridged the eleven years, and a minute in which nobody
  // touches the clock costs no other.
  expect([recues.length, erreur() < 5_000]).toEqual([1, true]);

  // Set while the network is away: it is asked again every half minute, until it answers.
  enLigne = false;
  vi.setSystemTime(Date.parse(heure()));
  await vi.advanceTimersByTimeAsync(20_000);
  // The change was noticed within twenty seconds, and this second request failed. The third falls
  // in the next twenty, and once it is answered the asking stops.
  expect(recues).toHaveLength(2);
  enLigne = true;
  await vi.advanceTimersByTimeAsync(20_000);
  expect([recues.length, erreur() < 5_000]).toEqual([3, true]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(recues).toHaveLength(3);
  arreter();
});

it("signs nobody out when a late clock is put right in the middle of their work", async () => {
  const vraie = Date.parse("2026-03-04T10:00:00Z");
  vi.useFakeTimers({ now: Date.parse("2015-01-01T00:00:00Z") });
  nouvellePage();
  reseau(() => ({ jeton: "j", heure: new Date(vraie).toISOString(), expire: "2999-01-01T00:00:00Z" }));
  const { obtenirJetonPoste } = await import("./appelServeur");
  const { connecter, sessionUtilisateur } = await import("./sessionUtilisateur");
  const { verrouillageInactivite } = await import("./verrouillageInactivite");
  await obtenirJetonPoste();
  const ecran = new EventTarget();
  vi.stubGlobal("window", ecran);
  connecter({ _id: "utilisateur:awa" } as never);
  const arreter = verrouillageInactivite();
  // Date leaps eleven years between two touches. Counted as idle time, that would be far more than
  // the lock allows, and would sign the person out in the middle of their work.
  vi.setSystemTime(vraie + 1_000);
  ecran.dispatchEvent(new Event("pointerdown", { cancelable: true }));
  expect(sessionUtilisateur.getState().utilisateur).not.toBeNull();
  arreter();
});

it("measures the clock rightly when it is set while the server is answering", async () => {
  const vraie = Date.parse("2026-03-04T10:00:00Z");
  vi.useFakeTimers({ now: Date.parse("2015-01-01T00:00:00Z") });
  nouvellePage();
  const heure = () => new Date(vraie + performance.now()).toISOString();
  reseau(async () => {
    // The answer takes four seconds and the clock is set after one, so a Date read before the
    // request and one read after it lie eleven years apart.
    await new Promise((suite) => setTimeout(suite, 4_000));
    return { jeton: "j", heure: heure(), expire: "2999-01-01T00:00:00Z" };
  });
  const { obtenirJetonPoste } = await import("./appelServeur");
  const { maintenantServeur } = await import("./horloge");
  const { suivreHorloge } = await import("./suivreHorloge");
  const arreter = suivreHorloge();
  const jeton = obtenirJetonPoste();
  await vi.advanceTimersByTimeAsync(1_000);
  vi.setSystemTime(Date.parse(heure()));
  await vi.advanceTimersByTimeAsync(60_000);
  await jeton;
  expect(Math.abs(maintenantServeur() - Date.parse(heure()))).toBeLessThan(5_000);
  arreter();
});

const HEURE = 3_600_000;
const JOUR = 24 * HEURE;

// Each row gives the settings made, one hour apart, and how wrong the clock is at the start, zero
// unless given. A negative figure sets the clock back.
it.each([
  ["set back one day", [-JOUR]],
  ["set back, then put right", [-JOUR, JOUR]],
  ["set a month ahead, then put right", [30 * JOUR, -30 * JOUR]],
  ["set back, then again", [-JOUR, -2 * JOUR]],
  ["set years ahead", [13 * 365 * JOUR]],
  ["set years ahead, then put right", [13 * 365 * JOUR, -13 * 365 * JOUR]],
  ["wrong since the start, then put right", [2 * HEURE], -2 * HEURE],
])("dates rightly without a network when its clock is %s", async (_, reglages, depart = 0) => {
  const vraie = Date.parse("2026-03-04T10:00:00Z");
  vi.useFakeTimers({ now: vraie + depart });
  const cles = nouvellePage();
  // d is what must be added to the device's clock. With a start two hours behind, depart is minus
  // two hours, d is plus two hours, and their sum gives vraie again.
  cles.set("mavek_decalage_horloge", JSON.stringify({ d: -depart, le: vraie + depart, vu: vraie }));
  const { maintenantServeur } = await import("./horloge");
  const erreurs = [];
  for (const reglage of reglages) {
    await vi.advanceTimersByTimeAsync(HEURE);
    // Called for its effect and not its result: a last reading while the clock hasn't moved yet.
    maintenantServeur();
    vi.setSystemTime(Date.now() + reglage);
    // True time is vraie plus the steady clock, so zero means no error, whatever has been done to
    // Date.
    erreurs.push(maintenantServeur() - vraie - performance.now());
  }
  // What counts is the state after the last setting. Without one, NaN fails the comparison instead
  // of passing unnoticed.
  expect(Math.abs(erreurs.at(-1) ?? Number.NaN)).toBeLessThan(1_000);

  // The night that a device sleeps is no mistake of its clock.
  vi.setSystemTime(Date.now() + 9 * HEURE);
  // Sleep moves Date by nine hours but not the faked steady clock, so those hours are added to the
  // expected time by hand.
  expect(Math.abs(maintenantServeur() - vraie - performance.now() - 9 * HEURE)).toBeLessThan(1_000);
});

const AN = 365 * JOUR;

it("believes its clock although the offset was last noted years ago, by an earlier version", async () => {
  vi.useFakeTimers({ now: Date.parse("2026-03-04T10:00:00Z") });
  const cles = nouvellePage();
  // This record has no vu. Two years between le and now must pass for time gone by, not for a
  // wrong clock, and the result has to be exact.
  cles.set("mavek_decalage_horloge", JSON.stringify({ d: 0, le: Date.now() - 2 * AN }));
  const { maintenantServeur } = await import("./horloge");
  expect(maintenantServeur()).toBe(Date.now());
});

// The last figure tells how far behind the true time the device may start. It is two hours where
// the clock can't be used, since the last time known to be reached, vu, is two hours old, and zero
// where the clock or its noted offset gives the right time.
it.each([
  // Years, as the clock of the device counts them, when a server last told the time and at this start.
  ["lost its battery", 0, -11, 2 * HEURE],
  ["loses it every night", -11, -11, 2 * HEURE],
  ["wakes up years ahead", 0, 13, 2 * HEURE],
  ["was years behind and put right", -11, 0, 0],
  ["was years ahead and put right", 13, 0, 0],
  ["is still years ahead", 13, 13, 0],
])(
  "goes on from where it was when a device that %s starts without a network",
  async (_, avant, ici, nuit) => {
    const vraie = Date.parse("2026-03-04T10:00:00Z");
    // The device's own reading three hours ago, with the error it had then, when a server last
    // told it the time.
    const veille = vraie - 3 * HEURE + avant * AN;
    // What a dead battery forgets is also the time since.
    vi.useFakeTimers({ now: vraie + ici * AN - (ici < 0 ? 4 * HEURE : 0) });
    const cles = nouvellePage();
    // For a clock that loses its battery every night, d is eleven years and the clock stands
    // eleven years and four hours behind. Their sum is four hours before vraie, earlier than vu,
    // so time must go on from vu: two hours before vraie.
    const releve = { d: -avant * AN, le: veille, vu: vraie - 2 * HEURE };
    cles.set("mavek_decalage_horloge", JSON.stringify(releve));
    const { maintenantServeur } = await import("./horloge");
    expect(maintenantServeur()).toBe(vraie - nuit);

    // Whoever then sets the clock right by hand is believed.
    await vi.advanceTimersByTimeAsync(HEURE);
    maintenantServeur();
    // One hour has passed since the start, so this is the exact time. It must be taken as it is,
    // even where the reading just before was two hours late.
    vi.setSystemTime(vraie + HEURE);
    expect(maintenantServeur()).toBe(vraie + HEURE);
  },
);
