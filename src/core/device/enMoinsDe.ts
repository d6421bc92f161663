/** What comes of some work, or a failure once it has taken longer than anybody waits. */
export function enMoinsDe<R>(ms: number, travail: Promise<R>, enRetard: () => Error): Promise<R> {
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  const silence = new Promise<never>((_, echouer) => {
    minuterie = setTimeout(() => echouer(enRetard()), ms);
  });
  return Promise.race([travail, silence]).finally(() => clearTimeout(minuterie));
}
