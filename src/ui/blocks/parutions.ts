import { REACTION } from "./delaisMain";

/** A window, and what lies around it and closes it. */
const FENETRE = '[role="dialog"], .bg-voile';

/** When what has come into the page was first drawn. */
const parutions = new WeakMap<Node, { instant: number }>();

/** To call once, before `estParuApres` and `estAveugle`. */
export function suivreParutions(): void {
  new MutationObserver((changements) => {
    const parution = { instant: Number.POSITIVE_INFINITY };
    for (const { addedNodes } of changements) for (const noeud of addedNodes) parutions.set(noeud, parution);
    requestAnimationFrame((instant) => {
      parution.instant = instant;
    });
  }).observe(document, { childList: true, subtree: true });
}

/** Whether nobody could see something at `instant`: it, or what holds it, came into the page later. */
export const estParuApres = (cible: Node | null, instant: number): boolean =>
  !!cible && ((parutions.get(cible)?.instant ?? 0) > instant || estParuApres(cible.parentNode, instant));

/** A hand that knows the way is ahead of what a slow device shows. */
const A_VENIR = Number.POSITIVE_INFINITY;

/** Until it pauses, a hand goes on by the screen that it has in mind: as it was at `vu`. */
let suite = { vu: A_VENIR, jusqua: REACTION };

/** To call after each press that counted, key or scroll. */
export function apresGeste(instant: number): void {
  suite = { vu: A_VENIR, jusqua: instant + REACTION };
}

/** Whether a finger that came down at `instant` lands on what came up while the page kept it waiting. */
export function estAveugle(controle: Element | null, instant: number): boolean {
  let vu = instant < suite.jusqua ? suite.vu : instant;
  // Whoever presses nothing in a window that has just opened, or beside it, meant what it hides.
  if (controle?.matches(FENETRE)) vu = Math.min(vu, instant - REACTION);
  if (!estParuApres(controle, vu)) return false;
  suite = { vu, jusqua: instant + REACTION };
  return true;
}
