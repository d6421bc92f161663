import { beforeEach, expect, test, vi } from "vitest";
import { garderDoubleAppui, noterFermeture } from "./doubleAppui";

class Controle {
  isConnected = true;
  constructor(private readonly bascule = false) {}
  closest = (selecteur: string) => (selecteur === "label" ? null : this);
  matches = () => this.bascule;
}

let ecouter: (appui: object) => void = () => {};
beforeEach(() => {
  vi.useFakeTimers({ toFake: ["performance"] });
  vi.stubGlobal("Element", Controle);
  vi.stubGlobal("PointerEvent", class {});
  vi.stubGlobal("window", { addEventListener: (_: string, toucher: typeof ecouter) => (ecouter = toucher) });
  garderDoubleAppui();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Whether a press of the mouse, `pause` ms after the one before, reaches what it lands on. */
function appuyer(target: Controle, pause: number, { x = 100, detail = 1 } = {}): boolean {
  vi.advanceTimersByTime(pause);
  const preventDefault = vi.fn();
  const ou = { clientX: x, clientY: 100, timeStamp: performance.now() };
  ecouter({ target, detail, ...ou, preventDefault, stopImmediatePropagation: () => {} });
  return preventDefault.mock.calls.length === 0;
}

test("whoever keeps pressing a button whose window closes touches nothing of what lay below", () => {
  const [valider, article] = [new Controle(), new Controle()];
  expect([appuyer(valider, 1_000), appuyer(valider, 600)]).toEqual([true, true]);
  vi.advanceTimersByTime(400);
  valider.isConnected = false;
  noterFermeture({ contains: (controle) => Object.is(controle, valider) });
  expect([appuyer(article, 200), appuyer(article, 150, { detail: 2 })]).toEqual([false, false]);
  expect([appuyer(article, 50, { x: 200 }), appuyer(article, 600)]).toEqual([true, true]);
  // What was pressed went by itself, beside the window.
  article.isConnected = false;
  noterFermeture({ contains: () => false });
  expect(appuyer(valider, 100)).toBe(true);
});

test("whoever presses three times to open a window presses nothing in it", () => {
  const [encaisser, valider] = [new Controle(), new Controle()];
  const appuis = [1, 2, 3].map((detail) => appuyer(detail === 1 ? encaisser : valider, 150, { detail }));
  expect(appuis).toEqual([true, false, false]);
  expect(appuyer(valider, 600)).toBe(true);
});

test("a second press counts on a button, and undoes nothing on a switch", () => {
  const [plus, interrupteur] = [new Controle(), new Controle(true)];
  expect([appuyer(plus, 1_000), appuyer(plus, 100, { detail: 2 })]).toEqual([true, true]);
  expect([appuyer(interrupteur, 1_000), appuyer(interrupteur, 100, { detail: 2 })]).toEqual([true, false]);
});
