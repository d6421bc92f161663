import type { Base } from "../bases";
import { type EtatCopie, persister } from "./persister";

type Options = PouchDB.Replication.ReplicateOptions;
type Copie = PouchDB.Replication.Replication<object>;

/**
 * The library's replication goes on after a failure, past the changes that it had queued, and remembers them as done:
 * whoever pulls would never see them. It has to be cancelled in the very moment it fails, hence no `retry` either.
 */
function copier(source: Base, cible: Base, options: Options): Copie {
  const copie = source.replicate.to(cible, { ...options, retry: false }) as Copie;
  copie.on("error", () => copie.cancel());
  return copie;
}

/** Copies what the target lacks, once. */
export async function repliquer(source: Base, cible: Base, options: Options = {}): Promise<void> {
  await copier(source, cible, options);
}

/** Copies what the target lacks and whatever comes, through every failure, until the returned operation is called. */
export const repliquerEnContinu = (
  source: Base,
  cible: Base,
  options: Options,
  surEtat: (etat: EtatCopie) => void,
): (() => void) =>
  persister(({ avancer, echouer }) => {
    const copie = copier(source, cible, { ...options, live: true });
    copie.on("active", avancer).on("paused", avancer).on("error", echouer);
    return () => copie.cancel();
  }, surEtat);
