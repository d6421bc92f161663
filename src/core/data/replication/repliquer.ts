import type { Base } from "../bases";
import { dernierEchange } from "./baseDistante";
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

/** A live copy asks for changes again and again; the longest search for them is shorter. */
const SILENCE = 15 * 60_000;

/** Copies what the target lacks and whatever comes, through every failure, until the returned operation is called. */
export const repliquerEnContinu = (
  source: Base,
  cible: Base,
  options: Options,
  surEtat: (etat: EtatCopie) => void,
): (() => void) =>
  persister(({ avancer, echouer }) => {
    const depart = performance.now();
    const copie = copier(source, cible, { ...options, live: true });
    const arreter = () => {
      clearInterval(veille);
      copie.cancel();
    };
    const abandonner = (erreur: unknown) => {
      arreter();
      echouer(erreur);
    };
    const veille = setInterval(() => {
      if (performance.now() - Math.max(depart, dernierEchange(source)) > SILENCE)
        abandonner(new Error("The copy has stopped without a word."));
    }, SILENCE / 10);
    copie.on("active", avancer).on("paused", avancer).on("error", abandonner);
    return arreter;
  }, surEtat);
