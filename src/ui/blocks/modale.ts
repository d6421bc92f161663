import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import { fermerAuRetour } from "./retour";

const ATTEIGNABLES =
  'a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), summary, [tabindex]:not([tabindex="-1"])';

/** Where the focus goes back when a window closes, kept by window for those that open from one already closed. */
const retours = new WeakMap<Element, Element | null>();

const fenetres = () => document.querySelectorAll<HTMLElement>('[role="dialog"]');

/** The dialog above all others: the last one attached to the document. */
export const fenetreDuDessus = (): HTMLElement | undefined => [...fenetres()].at(-1);

function rendreFocus(origine: Element | null): void {
  let cible = origine;
  while (cible && !cible.isConnected) {
    const ferme = cible.closest('[role="dialog"]');
    cible = (ferme && retours.get(ferme)) ?? null;
  }
  if (cible instanceof HTMLElement && cible !== document.body) cible.focus({ preventScroll: true });
}

/**
 * Keyboard of a modal layer with the role `dialog`, attached to the end of the document: it takes the focus when no
 * field of its own asked for it, keeps the Tab key inside, gives the focus back when it closes, and closes on Escape
 * or on the phone's Back button while no other dialog lies above it.
 */
export function useModale(refFenetre: RefObject<HTMLElement | null>, onFermer: () => void): void {
  // Read while drawing for the first time: a field that asks for the focus has it before any effect runs.
  const [origine] = useState(() => document.activeElement);
  const fermer = useRef(onFermer);
  useEffect(() => {
    fermer.current = onFermer;
  });

  // Forgotten together with the window: a Back just after it closed must leave the screen.
  useLayoutEffect(() => fermerAuRetour(() => fermer.current()), []);

  useEffect(() => {
    const fenetre = refFenetre.current;
    if (!fenetre) return;
    retours.set(fenetre, origine);
    if (!fenetre.contains(document.activeElement)) fenetre.focus({ preventScroll: true });

    const toucher = (evenement: KeyboardEvent) => {
      if (evenement.defaultPrevented || fenetreDuDessus() !== fenetre) return;
      if (evenement.key === "Escape") {
        // Marks the key as used: the window below must not take it for itself.
        evenement.preventDefault();
        fermer.current();
      } else if (evenement.key === "Tab") garderFocus(fenetre, evenement);
    };
    document.addEventListener("keydown", toucher);
    return () => {
      document.removeEventListener("keydown", toucher);
      // Strict mode runs the effects of a window twice while it stays open.
      if (fenetre.isConnected) return;
      const actif = document.activeElement;
      if (!actif || actif === document.body || fenetre.contains(actif)) rendreFocus(origine);
    };
  }, [refFenetre, origine]);
}

/** What the Tab key reaches inside, in its order. */
export const controlesAtteignables = (cadre: HTMLElement): HTMLElement[] =>
  [...cadre.querySelectorAll<HTMLElement>(ATTEIGNABLES)].filter(
    (c) => c.tabIndex >= 0 && c.checkVisibility(),
  );

function garderFocus(fenetre: HTMLElement, evenement: KeyboardEvent): void {
  const controles = controlesAtteignables(fenetre);
  const actif = document.activeElement;
  const dehors = !fenetre.contains(actif);
  const bout = evenement.shiftKey ? controles[0] : controles.at(-1);
  if (!dehors && actif !== bout && !(evenement.shiftKey && actif === fenetre)) return;
  evenement.preventDefault();
  (evenement.shiftKey ? controles.at(-1) : controles[0])?.focus();
}
