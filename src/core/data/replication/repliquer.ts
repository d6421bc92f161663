import type { Base } from "../bases";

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

export type EtatCopie = "en-cours" | "coupee" | "refusee";

const ATTENTE_MIN = 1_000;
const ATTENTE_MAX = 30_000;
const ATTENTE_REFUS = 60_000;

/** Copies what the target lacks and whatever comes, through every failure, until the returned operation is called. */
export function repliquerEnContinu(
  source: Base,
  cible: Base,
  options: Options,
  surEtat: (etat: EtatCopie) => void,
): () => void {
  let attente = ATTENTE_MIN;
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  let copie: Copie;
  let arretee = false;

  const avancer = () => {
    if (arretee) return;
    attente = ATTENTE_MIN;
    surEtat("en-cours");
  };
  const relancer = (delai: number) => {
    clearTimeout(minuterie);
    // Not all devices of the room at the same moment.
    minuterie = setTimeout(lancer, delai * (0.75 + Math.random() / 2));
  };
  const lancer = () => {
    minuterie = undefined;
    copie = copier(source, cible, { ...options, live: true });
    copie
      .on("active", avancer)
      .on("paused", avancer)
      .on("error", (erreur) => {
        if (arretee) return;
        const { status } = erreur as { status?: number };
        const refusee = status === 401 || status === 403;
        surEtat(refusee ? "refusee" : "coupee");
        relancer(refusee ? ATTENTE_REFUS : attente);
        attente = Math.min(ATTENTE_MAX, attente * 2);
      });
  };
  /** The wait has grown with the cut: what a waiter took meanwhile must not go through the rest of it. */
  const surRetourReseau = () => {
    attente = ATTENTE_MIN;
    if (minuterie) relancer(attente);
  };
  addEventListener("online", surRetourReseau);
  lancer();
  return () => {
    arretee = true;
    removeEventListener("online", surRetourReseau);
    clearTimeout(minuterie);
    copie.cancel();
  };
}
