const ATTENTE_REPONSE = 45_000;
/** On the slowest network that still carries data, 2 kB per second. */
const MS_PAR_CARACTERE = 0.5;

/**
 * Gives up a request that gets no answer, or whose answer stops on the way: not a byte within `attente` ms. A network
 * that vanished without a word, as behind a box that has lost its line, would otherwise hold it for a quarter of an
 * hour, and whatever waits behind it.
 */
export async function avecDelai(
  options: RequestInit,
  envoyer: (options: RequestInit) => Promise<Response>,
  attente = ATTENTE_REPONSE,
): Promise<Response> {
  const arret = new AbortController();
  const { signal, body } = options;
  if (signal?.aborted) arret.abort(signal.reason);
  signal?.addEventListener("abort", () => arret.abort(signal.reason));
  const taille = typeof body === "string" ? body.length : 0;

  const abandonner = () => arret.abort();
  let minuterie = setTimeout(abandonner, attente + taille * MS_PAR_CARACTERE);
  const cesser = () => clearTimeout(minuterie);
  const prolonger = () => {
    cesser();
    minuterie = setTimeout(abandonner, attente);
  };
  const reponse = await envoyer({ ...options, signal: arret.signal }).finally(cesser);
  if (!reponse.body) return reponse;
  prolonger();
  const suivi = new TransformStream<Uint8Array, Uint8Array>({
    transform(morceau, sortie) {
      prolonger();
      sortie.enqueue(morceau);
    },
    flush: cesser,
  });
  return new Response(reponse.body.pipeThrough(suivi), reponse);
}
