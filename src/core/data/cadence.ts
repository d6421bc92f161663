/** Less than anybody feels between a key and its letter. */
const TRANCHE_MS = 24;

/** At once after what the browser has to do for the person: a timer would wait some ms each time. */
const ceder = () =>
  new Promise<void>((reprendre) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      reprendre();
    };
    port2.postMessage(undefined);
  });

/** For long work: what it returns is awaited between two small pieces, and gives way once they have taken a while. */
export function cadencer(): () => Promise<void> | undefined {
  let fin = performance.now() + TRANCHE_MS;
  return () => {
    if (performance.now() < fin) return;
    return ceder().then(() => {
      fin = performance.now() + TRANCHE_MS;
    });
  };
}

/**
 * Carries out long work that stops now and then, and leaves the device to whoever uses it in between. Nothing comes of what
 * was given up.
 */
export async function menerEnDouceur<R>(
  travail: Iterator<unknown, R>,
  abandonne = () => false,
): Promise<R | undefined> {
  const pause = cadencer();
  while (!abandonne()) {
    const { done, value } = travail.next();
    if (done) return value;
    await pause();
  }
}

/** A list in pieces that are done in a moment. */
export function* morceaux<T>(liste: readonly T[], taille = 250): Generator<readonly T[]> {
  for (let debut = 0; debut < liste.length; debut += taille) yield liste.slice(debut, debut + taille);
}
