import { menerEnDouceur } from "@/core/data/cadence";

/** Lets a slow device finish drawing. */
const REPIT_MS = 20;
/** Frames stop where nobody looks. */
const ATTENTE_MAX_MS = 1_000;

/** Once the screen shows what a gesture asked for: the moment for work that may come after it. */
export const apresAffichage = (): Promise<void> =>
  new Promise((suite) => {
    if (!globalThis.requestAnimationFrame) return suite();
    requestAnimationFrame(() => setTimeout(suite, REPIT_MS));
    setTimeout(suite, ATTENTE_MAX_MS);
  });

/** When the device has nothing else to do. */
export const auRepos = (agir: () => void): unknown => (globalThis.requestIdleCallback ?? setTimeout)(agir);

/** Long work that begins once the screen shows what was asked for. */
export async function parTranches<R>(
  travail: Iterator<unknown, R>,
  abandonne: () => boolean,
): Promise<R | undefined> {
  await apresAffichage();
  return menerEnDouceur(travail, abandonne);
}
