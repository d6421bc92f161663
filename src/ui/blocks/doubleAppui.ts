/** The second half of a double tap comes at most this long after the first, in ms. */
export const DOUBLE_APPUI = 400;
/** And at most this far from it, in px. */
const ECART_DOIGT = 24;

/** Nobody sees that a window has gone and presses something else in less, in ms. */
const REACTION = 300;

let fermee: { fenetre: Pick<Node, "contains"> | null; instant: number } | undefined;
/** To call when a window goes: whoever was still pressing its button presses what lies below. */
export const noterFermeture = (fenetre: Pick<Node, "contains"> | null): void => {
  fermee = { fenetre, instant: performance.now() };
};

/** A second press would only undo what the first one did. `data-bascule`: on a button that says the opposite after a press. */
const BASCULES = '[role="switch"], [aria-pressed], [aria-expanded], [data-bascule], input[type="checkbox"]';

/** The control that a press on this element works. */
function controlePresse(cible: EventTarget | null): Element | null {
  if (!(cible instanceof Element)) return null;
  return (
    cible.closest("label")?.control ?? cible.closest("button, a, input, select, textarea, [role]") ?? cible
  );
}

/**
 * Many people press everything twice, as they open a file on a desktop. Their second press does nothing on a switch, nor
 * on whatever took the place of what they pressed: a PIN pad, the row below the removed one, a button of the window
 * that just opened. Pressing the same control several times goes on counting.
 */
export function garderDoubleAppui(): void {
  let premier: { controle: Element | null; x: number; y: number; instant: number } | undefined;
  const toucher = (evenement: MouseEvent) => {
    const { detail, clientX: x, clientY: y, timeStamp: instant } = evenement;
    // From the keyboard, or from a script.
    if (!detail) return;
    const controle = controlePresse(evenement.target);
    // Browsers count the presses of a mouse; those of a finger not everywhere.
    const auDoigt = evenement instanceof PointerEvent && evenement.pointerType !== "mouse";
    const disparu = premier?.controle?.isConnected === false;
    const avecSaFenetre =
      disparu && fermee?.fenetre?.contains(premier!.controle) && instant - fermee.instant < REACTION;
    const surPlace = premier !== undefined && Math.hypot(x - premier.x, y - premier.y) < ECART_DOIGT;
    const repete =
      detail > 1 ||
      (surPlace && auDoigt && instant - premier!.instant < DOUBLE_APPUI) ||
      (surPlace && avecSaFenetre);
    const detourne = repete && controle !== premier?.controle;
    if (detourne || (repete && controle?.matches(BASCULES))) {
      evenement.preventDefault();
      evenement.stopImmediatePropagation();
    }
    // A third press of the same finger still means what the first one did.
    premier = { controle: detourne && premier ? premier.controle : controle, x, y, instant };
  };
  window.addEventListener("click", toucher, { capture: true });
}
