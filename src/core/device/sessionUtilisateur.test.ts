/*
 * Checks when a signed-in person stays in the session and when they leave it. The first group
 * feeds changed documents to actualiserSession; the second lets time pass under
 * verrouillageInactivite, with a bare EventTarget as window and a faked clock. Both read the
 * outcome from the shared sessionUtilisateur store, so each test starts by signing the same person
 * in.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { notificationsEnCours } from "./notifications";
import {
  actualiserSession,
  connecter,
  deconnecter,
  definirJetonGestion,
  sessionUtilisateur,
} from "./sessionUtilisateur";
import { garderSession, verrouillageInactivite, verrouiller } from "./verrouillageInactivite";

const MINUTE = 60_000;
const awa: Utilisateur = {
  _id: "utilisateur:awa",
  type: "utilisateur",
  creeLe: "2026-01-01T08:00:00.000Z",
  nom: "Awa",
  role: "serveur",
  sel: "",
  pinHash: "",
  actif: true,
};
/**
 * Undefined once nobody is signed in, which is how the tests below recognise a locked till.
 */
const present = () => sessionUtilisateur.getState().utilisateur?._id;

describe("the signed-in person's own document", () => {
  beforeEach(() => {
    // connecter clears the management token, so the token has to be set after it.
    connecter(awa);
    definirJetonGestion("gestion");
  });

  it("brings its role and stations into the session, which goes on", () => {
    // The promotion goes through because pinHash is still the one Awa signed in with. Ben stands
    // first in the list to show that the document is found by _id, not by position.
    const promue: Utilisateur = { ...awa, role: "gerant", postes: ["bar"] };
    actualiserSession([{ ...awa, _id: "utilisateur:ben" }, promue]);
    expect(sessionUtilisateur.getState()).toEqual({ utilisateur: promue, jetonGestion: "gestion" });
  });

  // Each row reaches deconnecter by another condition: no document with that _id, actif false, or
  // a new manager whose pinHash differs from the one remembered at sign-in. The management token
  // must go along with the person.
  it.each([
    ["gone", []],
    ["inactive", [{ ...awa, actif: false }]],
    ["a manager with a code that nobody has typed", [{ ...awa, role: "gerant" as const, pinHash: "autre" }]],
  ])("ends the session when it is %s", (_, utilisateurs) => {
    actualiserSession(utilisateurs);
    expect(sessionUtilisateur.getState()).toEqual({ utilisateur: null, jetonGestion: null });
  });
});

describe("the idle lock", () => {
  let page: EventTarget;
  let arreter: () => void;

  beforeEach(() => {
    // The clock is faked and window replaced before the lock starts, so that it counts on this
    // clock and hears the events sent to page.
    vi.useFakeTimers({ now: Date.parse("2026-03-01T08:00:00Z") });
    page = new EventTarget();
    vi.stubGlobal("window", page);
    connecter(awa);
    arreter = verrouillageInactivite();
  });
  afterEach(() => {
    arreter();
    deconnecter();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  /** Tells whether the screen received the event. */
  const toucher = (type = "pointerdown") => {
    // This listener is added after the lock has started and on the same target, so it hears only
    // what the lock lets through. False means that the event was swallowed.
    const recu = vi.fn();
    page.addEventListener(type, recu);
    page.dispatchEvent(new Event(type, { cancelable: true }));
    page.removeEventListener(type, recu);
    return recu.mock.calls.length > 0;
  };

  it("waits for five minutes without a touch or a key", () => {
    // Three rounds of four minutes make twelve, well past the limit of five: each touch or key has
    // to start the wait again.
    for (const type of ["pointerdown", "keydown", "pointerdown"]) {
      vi.advanceTimersByTime(4 * MINUTE);
      expect(toucher(type)).toBe(true);
    }
    toucher("pointermove");
    vi.advanceTimersByTime(5 * MINUTE - 1);
    expect(present()).toBe(awa._id);
    vi.advanceTimersByTime(1);
    expect(present()).toBeUndefined();
  });

  it("closes at the touch that wakes a tablet whose timers slept, and that touch presses nothing", () => {
    // Moving the system time runs no timer, just as on a sleeping tablet. The touch itself must
    // then notice that twenty minutes have gone by.
    vi.setSystemTime(Date.now() + 20 * MINUTE);
    expect(toucher()).toBe(false);
    expect(present()).toBeUndefined();
    // Its click comes when the lock screen has taken the place of what was touched.
    arreter();
    // The calls run from left to right. The click that belongs to the swallowed touch is swallowed
    // too, even after the lock has stopped, and the next touch and its click pass.
    expect([toucher("click"), toucher(), toucher("click")]).toEqual([false, true, true]);
  });

  it("waits while a screen holds the session, then for its whole delay", () => {
    const lever = garderSession({ retenir: true });
    vi.advanceTimersByTime(12 * MINUTE);
    expect(toucher()).toBe(true);
    vi.advanceTimersByTime(12 * MINUTE);
    expect(present()).toBe(awa._id);
    lever();
    // The five minutes count from the release, not from the last touch, which is already twelve
    // minutes old.
    vi.advanceTimersByTime(5 * MINUTE - 1);
    expect(present()).toBe(awa._id);
    vi.advanceTimersByTime(1);
    expect(present()).toBeUndefined();
  });

  it("leaves a screen of tickets in sight, and asks at the next touch who is there", () => {
    const lever = garderSession({ montrer: true });
    vi.advanceTimersByTime(4 * MINUTE);
    expect(toucher()).toBe(true);
    // An hour without a touch signs nobody out here; the lock shows only at the next touch, which
    // is swallowed.
    vi.advanceTimersByTime(60 * MINUTE);
    expect(present()).toBe(awa._id);
    expect(toucher()).toBe(false);
    expect(present()).toBeUndefined();
    lever();
  });

  it("lets a screen put its work away first, without a touch coming in between", async () => {
    let range = () => {};
    const lever = garderSession({
      avantDeconnexion: () =>
        new Promise<void>((fini) => {
          range = fini;
        }),
    });
    await vi.advanceTimersByTimeAsync(5 * MINUTE);
    expect(present()).toBe(awa._id);
    // The work is still being put away: the person is signed in, yet no touch may reach the screen
    // and change what is being saved.
    expect([toucher("pointerdown"), toucher("click")]).toEqual([false, false]);
    range();
    // Moving on by nothing lets the pending promises run, so the sign-out that follows range() can
    // take place.
    await vi.advanceTimersByTimeAsync(0);
    expect(present()).toBeUndefined();
    lever();
  });

  it("keeps the person signed in while their work can't be put away, and tries again", async () => {
    const ranger = vi.fn().mockRejectedValueOnce(new Error("disk full")).mockResolvedValue(undefined);
    const lever = garderSession({ avantDeconnexion: ranger });
    await vi.advanceTimersByTimeAsync(5 * MINUTE);
    expect(present()).toBe(awa._id);
    // After the failure the screen takes touches again, and the next attempt comes with another
    // five minutes.
    expect(toucher("click")).toBe(true);
    await vi.advanceTimersByTimeAsync(5 * MINUTE);
    expect(present()).toBeUndefined();
    lever();
  });

  it("puts the work away for whoever locks the till by hand too, or tells them why it can't", async () => {
    const ranger = vi.fn().mockRejectedValueOnce(new Error("disk full")).mockResolvedValue(undefined);
    const lever = garderSession({ avantDeconnexion: ranger });
    await verrouiller();
    expect(present()).toBe(awa._id);
    expect(notificationsEnCours.getState().liste).toMatchObject([{ ton: "erreur", detail: "disk full" }]);
    await verrouiller();
    expect(present()).toBeUndefined();
    // One call for the failed lock and one for the successful one: a lock that goes through
    // doesn't put the work away twice.
    expect(ranger).toHaveBeenCalledTimes(2);
    lever();
  });
});
