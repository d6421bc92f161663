import { RETENUE } from "./delaisMain";
import { estParuApres } from "./parutions";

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
  const limite = performance.now() - 2 * RETENUE;
  recents = [...recents, ...nouveaux].filter(({ startTime }) => startTime > limite);
}

/** To call once, before `vientDeBouger`. */
export function suivreDeplacements(): void {
  observateur = new PerformanceObserver((liste) => retenir(liste.getEntries()));
  observateur.observe({ type: "layout-shift" });
}

/** What follows something that has moved, in the same list, has moved too; what has come before it has taken its place. */
const entraine = (deplace: Node, cible: Node, instant: number): boolean =>
  deplace.contains(cible) ||
  (!!deplace.parentNode?.contains(cible) &&
    (!!(deplace.compareDocumentPosition(cible) & Node.DOCUMENT_POSITION_FOLLOWING) ||
      estParuApres(cible, instant - RETENUE)));

/**
 * Whether something else stood there as the finger came down, at `instant`, or just before: a row of a list that another
 * device has changed, what lies under a notice that has come or gone.
 */
export function vientDeBouger(cible: Node | null, instant: number): boolean {
  if (!cible) return false;
  retenir(observateur?.takeRecords() ?? []);
  return recents.some(
    ({ startTime, sources }) =>
      instant < startTime + RETENUE && sources.some(({ node }) => node && entraine(node, cible, startTime)),
  );
}
