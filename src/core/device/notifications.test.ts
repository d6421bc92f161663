/*
 * Follows the list of notices on fake timers, through its limit of three, its two durations and
 * the clearing of successes.
 */
import { expect, it, vi } from "vitest";
import { notificationsEnCours, notifier, oublierReussites } from "./notifications";

it("shows three notices at most, those with something to press longer", () => {
  vi.useFakeTimers();
  const titres = () => notificationsEnCours.getState().liste.map(({ titre }) => titre);
  notifier("A");
  notifier("B", { ton: "erreur" });
  notifier("C", { lien: { libelle: "Voir", href: "https://exemple.test" } });
  notifier("D", { action: { libelle: "Annuler", onClick: () => {} } });
  expect(titres()).toEqual(["B", "C", "D"]);
  expect(notificationsEnCours.getState().liste.map(({ ton }) => ton)).toEqual(["erreur", "succes", "succes"]);
  // B expires here, error or not; C and D, with a link or an action, have 8 s.
  vi.advanceTimersByTime(3_800);
  notifier("E");
  expect(titres()).toEqual(["C", "D", "E"]);
  oublierReussites();
  expect(titres()).toEqual(["C", "D"]);
  // 3,800 + 4,200 reaches those 8,000 ms.
  vi.advanceTimersByTime(4_200);
  expect(titres()).toEqual([]);
  vi.useRealTimers();
});
