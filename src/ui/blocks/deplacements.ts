/** A finger that comes down on something else than it aimed at does so in less, in ms. */
const REACTION = 300;

/** What a browser tells of things that a frame shows elsewhere than the one before. */
interface Deplacement extends PerformanceEntry {
  /** Right after a press or a key, which asked for it. */
  hadRecentInput: boolean;
  /** The largest of them, without what lies in them. */
  sources: readonly { node: Node | null }[];
}

let recents: Deplacement[] = [];
let observateur: PerformanceObserver | undefined;

function retenir(entrees: PerformanceEntryList): void {
  const nouveaux = (entrees as Deplacement[]).filter(({ hadRecentInput }) => !hadRecentInput);
  const limite = performance.now() - 2 * REACTION;
  recents = [...recents, ...nouveaux].filter(({ startTime }) => startTime > limite);
}

/** When what has come into the page was first drawn. */
const parutions = new WeakMap<Node, { instant: number }>();

/** To call once, before `vientDeBouger` and `estParuApres`. */
export function suivreDeplacements(): void {
  observateur = new PerformanceObserver((liste) => retenir(liste.getEntries()));
  observateur.observe({ type: "layout-shift" });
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

/** What follows something that has moved, in the same list, has moved too; what has come before it has taken its place. */
const entraine = (deplace: Node, cible: Node, instant: number): boolean =>
  deplace.contains(cible) ||
  (!!deplace.parentNode?.contains(cible) &&
    (!!(deplace.compareDocumentPosition(cible) & Node.DOCUMENT_POSITION_FOLLOWING) ||
      estParuApres(cible, instant - REACTION)));

/**
 * Whether something else stood there as the finger came down, at `instant`, or just before: a row of a list that another
 * device has changed, what lies under a notice that has come or gone.
 */
export function vientDeBouger(cible: Node, instant: number): boolean {
  retenir(observateur?.takeRecords() ?? []);
  return recents.some(
    ({ startTime, sources }) =>
      instant < startTime + REACTION && sources.some(({ node }) => node && entraine(node, cible, startTime)),
  );
}
