import { expect, it, vi } from "vitest";
import { notificationsEnCours, notifier } from "./notifications";

it("shows three notices at most, those with something to press longer", () => {
  vi.useFakeTimers();
  const titres = () => notificationsEnCours.getState().liste.map(({ titre }) => titre);
  notifier("A");
  notifier("B", { ton: "erreur" });
  notifier("C", { lien: { libelle: "Voir", href: "https://exemple.test" } });
  notifier("D", { action: { libelle: "Annuler", onClick: () => {} } });
  expect(titres()).toEqual(["B", "C", "D"]);
  expect(notificationsEnCours.getState().liste.map(({ ton }) => ton)).toEqual(["erreur", "succes", "succes"]);
  vi.advanceTimersByTime(3_800);
  expect(titres()).toEqual(["C", "D"]);
  vi.advanceTimersByTime(4_200);
  expect(titres()).toEqual([]);
  vi.useRealTimers();
});
