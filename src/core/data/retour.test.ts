/*
 * Plays through absences of a device on a faked clock. Each opening loads the modules afresh, so
 * what one start hands to the next lies in localStorage. Time moves in two ways: either the
 * interval of suivreRetour runs, as on a device that is awake, or the clock jumps while no timer
 * fires, as in sleep. The expected values follow from the limits in retour.ts: a gap of over 3
 * minutes is a sleep, absences of over an hour together start a wait, and that ends after 15 s of
 * silence or 60 s in all.
 */
import "./navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";

const SECONDE = 1_000;
const MINUTE = 60 * SECONDE;
const HEURE = 60 * MINUTE;

beforeEach(() => {
  localStorage.clear();
  // Microtasks stay real: the listeners that retour.ts queues run at the next await, without any
  // time passing.
  vi.useFakeTimers({
    now: Date.parse("2027-03-10T18:00:00Z"),
    toFake: ["Date", "setInterval", "clearInterval"],
  });
});
afterEach(() => {
  vi.useRealTimers();
});

/** The application as it starts now, on a paired device. */
async function ouvrir() {
  // retour.ts reads its keys and judges the absence while it loads, so a restart needs a new copy.
  // horloge is imported after the reset too, to be the copy that retour.ts uses.
  vi.resetModules();
  const poste = await import("@/core/device/poste");
  if (!poste.lirePoste())
    await poste.enregistrerPoste({ poste: { nom: "Caisse" }, etablissement: { id: "e1" } } as never);
  const horloge = await import("@/core/device/horloge");
  const retour = await import("./retour");
  const arreter = retour.suivreRetour();
  return {
    ...retour,
    ...horloge,
    /** People see the screens, and the device notes the time. */
    async veiller(ms: number) {
      // Steps of a minute at most keep the noted time close to the clock: 150 s pass as 60, 60 and
      // 30.
      for (let reste = ms; reste > 0; reste -= MINUTE) {
        await vi.advanceTimersByTimeAsync(Math.min(reste, MINUTE));
        horloge.noterHeure();
      }
    },
    fermer: arreter,
  };
}

/** Held everything until now, and is closed. */
async function quitter() {
  const page = await ouvrir();
  page.majDecalage(new Date().toISOString(), Date.now(), Date.now());
  page.definirAJour(true);
  await page.veiller(2 * MINUTE);
  page.fermer();
}

/**
 * Fires no interval, so the next call that looks at the clock finds the whole gap at once.
 */
const dormir = (ms: number) => vi.setSystemTime(Date.now() + ms);

it.each([
  ["switched off for a night", 10 * HEURE, true],
  ["switched off for some minutes", 40 * MINUTE, false],
])("whether a device that was %s waits for what others did", async (_, absence, attend) => {
  await quitter();
  dormir(absence);
  const page = await ouvrir();
  // Lies before the start of the wait, so it must give the same answer as no date at all.
  const avant = new Date(Date.now() - MINUTE).toISOString();
  expect([page.attendRetour(), page.attendRetour(avant)]).toEqual([attend, attend]);
  // Whoever comes now has nothing that others know more of.
  await page.veiller(SECONDE);
  expect(page.attendRetour(new Date().toISOString())).toBe(false);
  page.definirAJour(true);
  expect([page.attendRetour(), page.estAJour()]).toEqual([false, true]);
  page.fermer();
});

it("a device that slept with the application open waits before any timer has noticed, and pulls anew", async () => {
  const page = await ouvrir();
  page.definirAJour(true);
  const reprendre = vi.fn();
  page.surReveil(reprendre);
  await page.veiller(3 * HEURE);
  expect([page.attendRetour(), reprendre.mock.calls.length]).toEqual([false, 0]);
  dormir(5 * 24 * HEURE);
  // The first question finds the gap by itself and moves the last seen time on, so the second
  // doesn't count the same sleep again.
  expect([page.attendRetour(), page.estAJour()]).toEqual([true, false]);
  // Lets the queued listeners run without moving the clock.
  await vi.advanceTimersByTimeAsync(0);
  expect(reprendre).toHaveBeenCalledTimes(1);
  page.fermer();
});

it("a tablet that stirs every 10 minutes of a night waits in the morning, not each time it leaves a pocket", async () => {
  const ecran = { hidden: true };
  vi.stubGlobal("document", ecran);
  let page = await ouvrir();
  page.definirAJour(true);
  const remuer = async (fois: number) => {
    for (let i = 0; i < fois; i++) {
      dormir(10 * MINUTE);
      await page.veiller(20 * SECONDE);
    }
  };
  // 30 sleeps of 10 minutes add up to 5 hours. The waits that run out in between don't clear that
  // sum, because the screen is hidden.
  await remuer(30);
  // Its page may have been thrown away meanwhile.
  page.fermer();
  dormir(10 * MINUTE);
  page = await ouvrir();
  await page.veiller(20 * SECONDE);
  dormir(10 * MINUTE);
  ecran.hidden = false;
  expect(page.attendRetour()).toBe(true);
  // This wait runs out with the screen in view, which sets the sum back to 0. The three sleeps
  // that follow make 30 minutes, under the hour.
  await page.veiller(16 * SECONDE);
  expect(page.attendRetour()).toBe(false);
  await remuer(2);
  dormir(10 * MINUTE);
  expect(page.attendRetour()).toBe(false);
  page.fermer();
  vi.unstubAllGlobals();
});

it("what a pull tells right after a sleep was true before it", async () => {
  const page = await ouvrir();
  page.definirAJour(true);
  dormir(5 * 24 * HEURE);
  // The first call after the jump finds the sleep and drops its own report. The one below finds no
  // gap and counts.
  page.definirAJour(true);
  expect([page.attendRetour(), page.estAJour()]).toEqual([true, false]);
  page.definirAJour(true);
  expect([page.attendRetour(), page.estAJour()]).toEqual([false, true]);
  page.fermer();
});

it("the time that an old PC takes to start is no waiting", async () => {
  await quitter();
  dormir(10 * HEURE);
  const page = await ouvrir();
  // Under the 3 minutes of a sleep. Of these 120 s only 2 count as waited, and the last news moves
  // on by 118 s: the silence stands at 2 s here, at 12 after the next step and at 18 after the
  // last.
  dormir(2 * MINUTE);
  expect(page.attendRetour()).toBe(true);
  await page.veiller(10 * SECONDE);
  expect(page.attendRetour()).toBe(true);
  await page.veiller(6 * SECONDE);
  expect(page.attendRetour()).toBe(false);
  page.fermer();
});

// Both lie before the moment at which the device was closed, so a plain difference would give a
// negative absence.
it.each(["2015-01-01T00:00:00Z", "2027-03-10T17:00:00Z"])(
  "a device whose clock was lost, and says %s, doesn't take itself for one that was never away",
  async (heure) => {
    await quitter();
    vi.setSystemTime(Date.parse(heure));
    const page = await ouvrir();
    expect(page.attendRetour()).toBe(true);
    // The server tells the time, and what came meanwhile is still on its way.
    const t0 = Date.now();
    // The corrected clock leaps ahead by a day or more, but the silence is measured on the
    // device's own clock and goes on.
    page.majDecalage("2027-03-12T08:00:00Z", t0, t0);
    expect(page.attendRetour()).toBe(true);
    page.definirAJour(true);
    expect(page.attendRetour()).toBe(false);
    page.fermer();
  },
);

it("an old PC whose battery is dead waits once for a line that it doesn't have, however often it is started", async () => {
  await quitter();
  vi.setSystemTime(Date.parse("2015-01-01T00:02:00Z"));
  let page = await ouvrir();
  await page.veiller(10 * SECONDE);
  page.fermer();
  // The wait comes back from storage with its 10 s of silence, so 6 more end it. A fresh one would
  // still be running then.
  page = await ouvrir();
  expect(page.attendRetour()).toBe(true);
  await page.veiller(6 * SECONDE);
  expect(page.attendRetour()).toBe(false);
  const heure = page.maintenantServeur();
  page.fermer();
  dormir(20 * MINUTE);
  page = await ouvrir();
  expect(page.attendRetour()).toBe(false);
  // Nothing that is written now may lie before what was written then.
  expect(page.maintenantServeur() - heure).toBe(20 * MINUTE);
  page.fermer();

  // It forgets the time again in the next night.
  vi.setSystemTime(Date.parse("2015-01-01T00:02:00Z"));
  page = await ouvrir();
  expect(page.attendRetour()).toBe(true);
  page.fermer();
});

it("nobody waits for a line that gives nothing, nor longer than a minute for one absence, restarts included", async () => {
  await quitter();
  dormir(10 * HEURE);
  let page = await ouvrir();
  await page.veiller(14 * SECONDE);
  expect(page.attendRetour()).toBe(true);
  await page.veiller(2 * SECONDE);
  expect(page.attendRetour()).toBe(false);

  // Of these 16 s the device itself counts 15. Pieces of 5 s take it to 20 before the restart and
  // to 60 after eight more, where it refuses: this tally ends at 61. The bounds leave room for a
  // piece more or less.
  let attendu = 16;
  const recevoir = async () => {
    page.noterNouvelle();
    if (!page.attendRetour()) return false;
    await page.veiller(5 * SECONDE);
    attendu += 5;
    return true;
  };
  await page.veiller(HEURE / 2);
  await recevoir();
  page.fermer();
  page = await ouvrir();
  while (await recevoir());
  page.fermer();
  page = await ouvrir();
  while (await recevoir());
  expect(attendu).toBeGreaterThan(55);
  expect(attendu).toBeLessThan(70);
  page.fermer();

  // The next night is another absence.
  dormir(10 * HEURE);
  page = await ouvrir();
  expect(page.attendRetour()).toBe(true);
  page.fermer();
});

it("hours without a line hold nothing up on a device that is awake", async () => {
  const page = await ouvrir();
  page.definirAJour(true);
  // The time of the last full copy stays as it was, and no wait begins. After 5 hours that time is
  // old enough for noterNouvelle to start one.
  page.definirAJour(false);
  await page.veiller(5 * HEURE);
  expect(page.attendRetour()).toBe(false);
  // Only what arrives then does.
  page.noterNouvelle();
  expect(page.attendRetour()).toBe(true);
  await page.veiller(16 * SECONDE);
  expect(page.attendRetour()).toBe(false);
  page.fermer();
});

it("a device that never noted when it held everything comes back, one that belongs to no house never does", async () => {
  let page = await ouvrir();
  page.noterNouvelle();
  expect(page.attendRetour()).toBe(true);
  page.fermer();
  localStorage.clear();
  vi.resetModules();
  // ouvrir would pair the device again, so the module is loaded alone, over the functions of the
  // closed page.
  page = { ...page, ...(await import("./retour")) };
  page.noterNouvelle();
  expect([page.attendRetour(), page.estAJour()]).toEqual([false, true]);
});
