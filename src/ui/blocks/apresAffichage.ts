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

/** Between two frames, however slow the device. */
const TRANCHE_MS = 20;

/**
 * Carries out a calculation that stops now and then, and leaves the device to whoever uses it in between. Nothing comes of
 * one that was given up.
 */
export async function parTranches<R>(
  calcul: Iterator<unknown, R>,
  abandonne: () => boolean,
): Promise<R | undefined> {
  await apresAffichage();
  while (!abandonne()) {
    const fin = performance.now() + TRANCHE_MS;
    do {
      const { done, value } = calcul.next();
      if (done) return value;
    } while (performance.now() < fin);
    await new Promise((suite) => setTimeout(suite));
  }
}
