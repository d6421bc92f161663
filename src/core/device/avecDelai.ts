const ATTENTE_REPONSE = 45_000;
/** On the slowest network that still carries data, 2 kB per second. */
const MS_PAR_CARACTERE = 0.5;

/**
 * Gives up a request that gets no answer. A network that vanished without a word, as behind a box that has lost its
 * line, would otherwise hold it for a quarter of an hour, and whatever waits behind it. An answer that has begun may take
 * its time.
 */
export async function avecDelai(
  options: RequestInit,
  envoyer: (options: RequestInit) => Promise<Response>,
): Promise<Response> {
  const arret = new AbortController();
  const { signal, body } = options;
  if (signal?.aborted) arret.abort(signal.reason);
  signal?.addEventListener("abort", () => arret.abort(signal.reason));
  const taille = typeof body === "string" ? body.length : 0;
  const minuterie = setTimeout(() => arret.abort(), ATTENTE_REPONSE + taille * MS_PAR_CARACTERE);
  try {
    return await envoyer({ ...options, signal: arret.signal });
  } finally {
    clearTimeout(minuterie);
  }
}
