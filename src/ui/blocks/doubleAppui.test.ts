/*
 * Plays presses to the listeners of `garderDoubleAppui` without a DOM, on stubbed globals and a
 * faked clock. `ecouteurs` keeps what gets registered on `window`, and `appuyer` calls it as a
 * browser would: `pointerdown`, then `click`, refused if `preventDefault` was called. The place
 * last pressed outlives a test in its module, so a key clears it before each one.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { garderDoubleAppui, laisserLire } from "./doubleAppui";

class Controle {
  ariaLabel = "";
  childNodes: object[] = [];
  constructor(private readonly bascule = false) {}
  closest = (selecteur: string) => (selecteur === "label" ? null : this);
  /**
   * Passes for a button too, so that its label is compared; only a selector that names a switch
   * depends on `bascule`.
   */
  matches = (selecteur: string) => !selecteur.includes("switch") || this.bascule;
}

/**
 * One listener a name: registering again replaces the one before.
 */
const ecouteurs = new Map<string, (evenement: object) => void>();
/** What stands on the screen, but for the 100 px on the right. */
let ecran: Controle;
const voisin = new Controle();

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["performance", "setTimeout"] });
  vi.stubGlobal("Element", Controle);
  vi.stubGlobal("HTMLElement", class {});
  vi.stubGlobal("Text", class {});
  // Plain objects aren't instances of this, so the check for what has just moved is skipped until
  // a test stubs it otherwise.
  vi.stubGlobal("PointerEvent", class {});
  vi.stubGlobal(
    "MutationObserver",
    class {
      observe() {}
    },
  );
  // Frames run on the faked clock, so advancing it also runs the watch over the pressed place.
  vi.stubGlobal("requestAnimationFrame", (dessiner: () => void) => setTimeout(dessiner, 16));
  vi.stubGlobal("window", {
    addEventListener: (nom: string, ecouter: () => void) => ecouteurs.set(nom, ecouter),
  });
  vi.stubGlobal("document", { elementFromPoint: (x: number) => (x < 200 ? ecran : voisin) });
  garderDoubleAppui();
  // Whatever a test before this one has pressed.
  ecouteurs.get("keydown")!({});
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Whether a press, `pause` ms after the last event, reaches what it lands on. */
function appuyer(pause: number, x = 100): boolean {
  vi.advanceTimersByTime(pause);
  const preventDefault = vi.fn();
  ecouteurs.get("pointerdown")!({ timeStamp: performance.now() });
  const target = document.elementFromPoint(x, 100);
  ecouteurs.get("click")!({
    target,
    detail: 1,
    pointerType: "touch",
    timeStamp: performance.now(),
    clientX: x,
    clientY: 100,
    preventDefault,
    stopImmediatePropagation: () => {},
  });
  return preventDefault.mock.calls.length === 0;
}

test("what comes up where one has pressed takes a press once there was time to see it, and only after a pause", () => {
  const [encaisser, valider] = [new Controle(), new Controle()];
  ecran = encaisser;
  expect([appuyer(1_000), appuyer(80), appuyer(80)]).toEqual([true, true, true]);
  // However long it takes to come.
  vi.advanceTimersByTime(3_000);
  ecran = valider;
  // Each refused press prolongs the wait: the third is refused 600 ms after the first, the fourth
  // passes after 450 ms of quiet.
  expect([appuyer(0), appuyer(300, 90), appuyer(300), appuyer(450)]).toEqual([false, false, false, true]);
  // Beside it at once.
  ecran = encaisser;
  expect([appuyer(50, 300), appuyer(50)]).toEqual([true, true]);
  // Who hasn't pressed again meanwhile has seen it.
  vi.advanceTimersByTime(100);
  ecran = valider;
  // The watch saw the change by itself, so the time to read ran without any press.
  expect([appuyer(650), appuyer(50)]).toEqual([true, true]);
});

test("a key, a scan or a scroll in between asks for what comes up", () => {
  for (const geste of ["keydown", "beforeinput", "wheel", "pointercancel", "popstate"]) {
    ecran = new Controle();
    appuyer(1_000);
    ecran = new Controle();
    ecouteurs.get(geste)!({});
    expect([geste, appuyer(50)]).toEqual([geste, true]);
  }
});

test("a button that says other words is another one; counts, amounts and having been busy change nothing", () => {
  ecran = new Controle();
  const bouton = ecran;
  ecran.ariaLabel = "Encaisser 1 500 F";
  expect(appuyer(1_000)).toBe(true);
  // Only letters are compared: both labels come down to "Encaisser F".
  ecran.ariaLabel = "Encaisser 20 000 F";
  expect(appuyer(100)).toBe(true);
  ecran.ariaLabel = "Départ";
  expect([appuyer(100), appuyer(600)]).toEqual([false, true]);
  // Presses go through a busy one to what lies behind.
  ecran = new Controle();
  vi.advanceTimersByTime(200);
  ecran = bouton;
  // Compared with what was pressed, not with what was seen there last.
  expect(appuyer(50)).toBe(true);
});

test("a second press undoes nothing on a switch", () => {
  ecran = new Controle(true);
  // The third is timed from the refused press, not from the first.
  expect([appuyer(1_000), appuyer(100), appuyer(450)]).toEqual([true, false, true]);
});

test("what must be read stays as long as it takes", () => {
  ecran = new Controle();
  appuyer(1_000);
  // Needs a place already pressed; from here on even the same control counts as something new.
  laisserLire();
  expect([appuyer(300), appuyer(600)]).toEqual([false, true]);
  laisserLire(2_000);
  ecran = new Controle();
  expect([appuyer(1_000), appuyer(700), appuyer(50, 300)]).toEqual([false, false, true]);
  vi.advanceTimersByTime(2_000);
  expect(appuyer(0)).toBe(true);
});

test("on a slow device the page makes room late for what a finger adds, and goes on taking its presses", () => {
  ecran = new Controle();
  const liste = { contains: () => true };
  const place = { startTime: 0, hadRecentInput: false, sources: [{ node: liste }] };
  // Makes the plain objects of `appuyer` pass for pointer events, hence for a finger.
  vi.stubGlobal("PointerEvent", Object);
  vi.stubGlobal(
    "PerformanceObserver",
    class {
      observe() {}
      takeRecords = () => [place];
    },
  );
  garderDoubleAppui();
  expect(appuyer(1_000)).toBe(true);
  // The shift comes 700 ms after the first press, 50 ms before the second. `takeRecords` gives
  // this same object, so the new time is seen.
  place.startTime = performance.now() + 700;
  expect(appuyer(750)).toBe(true);
});
