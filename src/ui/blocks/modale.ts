import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import { noterFermeture } from "./doubleAppui";
import { fermerAuRetour } from "./retour";

const ATTEIGNABLES =
  'a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), summary, [tabindex]:not([tabindex="-1"])';

/** Where the focus goes back when a window closes, kept by window for those that open from one already closed. */
const retours = new WeakMap<Element, Element | null>();

const dialogues = () => document.querySelectorAll<HTMLElement>('[role="dialog"]');

/** The dialog above all others: the last one attached to the document. */
export const dialogueDuDessus = (): HTMLElement | undefined => [...dialogues()].at(-1);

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
export function useModale(refDialogue: RefObject<HTMLElement | null>, onFermer: () => void): void {
  // Read while drawing for the first time: a field that asks for the focus has it before any effect runs.
  const [origine] = useState(() => document.activeElement);
  const fermer = useRef(onFermer);
  useEffect(() => {
    fermer.current = onFermer;
  });

  // Forgotten together with the window: a Back just after it closed must leave the screen.
  useLayoutEffect(() => {
    const fenetre = refDialogue.current;
    const oublier = fermerAuRetour(() => fermer.current());
    return () => {
      oublier();
      noterFermeture(fenetre);
    };
  }, [refDialogue]);

  useEffect(() => {
    const dialogue = refDialogue.current;
    if (!dialogue) return;
    retours.set(dialogue, origine);
    if (!dialogue.contains(document.activeElement)) dialogue.focus({ preventScroll: true });

    const toucher = (evenement: KeyboardEvent) => {
      if (evenement.defaultPrevented || dialogueDuDessus() !== dialogue) return;
      if (evenement.key === "Escape") {
        // Marks the key as used: the window below must not take it for itself.
        evenement.preventDefault();
        fermer.current();
      } else if (evenement.key === "Tab") garderFocus(dialogue, evenement);
    };
    document.addEventListener("keydown", toucher);
    return () => {
      document.removeEventListener("keydown", toucher);
      // Strict mode runs the effects of a window twice while it stays open.
      if (dialogue.isConnected) return;
      const actif = document.activeElement;
      if (!actif || actif === document.body || dialogue.contains(actif)) rendreFocus(origine);
    };
  }, [refDialogue, origine]);
}

function garderFocus(dialogue: HTMLElement, evenement: KeyboardEvent): void {
  const controles = [...dialogue.querySelectorAll<HTMLElement>(ATTEIGNABLES)].filter(
    (c) => c.tabIndex >= 0 && c.checkVisibility(),
  );
  const actif = document.activeElement;
  const dehors = !dialogue.contains(actif);
  const bout = evenement.shiftKey ? controles[0] : controles.at(-1);
  if (!dehors && actif !== bout && !(evenement.shiftKey && actif === dialogue)) return;
  evenement.preventDefault();
  (evenement.shiftKey ? controles.at(-1) : controles[0])?.focus();
}
