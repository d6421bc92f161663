import { suivreDeplacements, vientDeBouger } from "./deplacements";
import { estDeTrop, oublierEndroit, retenirEndroit, viser } from "./endroitPresse";
import { apresGeste, estAveugle, suivreParutions } from "./parutions";

export { laisserLire } from "./endroitPresse";

/**
 * Nobody presses what they haven't seen. Many people press everything twice, and again when nothing happens yet: where they
 * have just pressed, only what stood there counts, and what comes up at that very spot (a window, another screen, the next
 * row) takes a press once there was time to see it. Whatever stands beside it works at once, unless it came while the page
 * kept a later press waiting; a key, a scan or a scroll ends the watch. Nor does a finger press what has just moved by itself.
 */
export function garderDoubleAppui(): void {
  /** When the last finger came down: what it decided to press is older than that. */
  let descente = 0;
  const poser = ({ timeStamp }: Event) => {
    descente = timeStamp;
  };
  const toucher = (evenement: MouseEvent) => {
    const { detail, clientX: x, clientY: y, target } = evenement;
    // From the keyboard, or from a script.
    if (!detail) return;
    // A page that was busy hears of several fingers before it hears what each of them pressed.
    const instant = Math.min(descente, evenement.timeStamp);
    const vise = viser(target);
    const appui = { x, y, instant, vise };
    const auDoigt = evenement instanceof PointerEvent && evenement.pointerType === "touch";
    if (
      // Where one has just pressed, this tells also what has moved there.
      estDeTrop(appui) ??
      (estAveugle(vise.controle, instant) || (auDoigt && vientDeBouger(vise.controle, instant)))
    ) {
      evenement.preventDefault();
      evenement.stopImmediatePropagation();
      return;
    }
    apresGeste(instant);
    retenirEndroit(appui);
  };
  const oublier = ({ timeStamp }: Event) => {
    oublierEndroit();
    apresGeste(timeStamp);
  };
  suivreParutions();
  suivreDeplacements();
  window.addEventListener("pointerdown", poser, { capture: true, passive: true });
  window.addEventListener("click", toucher, { capture: true });
  // A finger that begins to scroll cancels its press; whoever goes back has asked for what was there.
  for (const autre of ["keydown", "beforeinput", "wheel", "pointercancel", "popstate"])
    window.addEventListener(autre, oublier, { capture: true, passive: true });
}
