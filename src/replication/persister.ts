/** `a-jour`: nothing is left to copy for the moment. */
export type EtatCopie = "en-cours" | "a-jour" | "coupee" | "refusee";

const ATTENTE_MIN = 1_000;
const ATTENTE_MAX = 30_000;
const ATTENTE_REFUS = 60_000;

interface Suivi {
  avancer: (etat?: EtatCopie) => void;
  echouer: (erreur: unknown) => void;
}

/**
 * Starts a copy again after every failure, until the returned operation is called. `lancer` starts it and returns what
 * stops it.
 */
export function persister(
  lancer: (suivi: Suivi) => () => void,
  surEtat: (etat: EtatCopie) => void,
): () => void {
  let attente = ATTENTE_MIN;
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  let arreter: () => void;
  let arretee = false;

  const avancer = (etat: EtatCopie = "en-cours") => {
    if (arretee) return;
    attente = ATTENTE_MIN;
    surEtat(etat);
  };
  const relancer = (delai: number) => {
    clearTimeout(minuterie);
    // Not all devices of the room at the same moment.
    minuterie = setTimeout(partir, delai * (0.75 + Math.random() / 2));
  };
  const echouer = (erreur: unknown) => {
    if (arretee) return;
    const { status } = (erreur ?? {}) as { status?: number };
    const refusee = status === 401 || status === 403;
    surEtat(refusee ? "refusee" : "coupee");
    relancer(refusee ? ATTENTE_REFUS : attente);
    attente = Math.min(ATTENTE_MAX, attente * 2);
  };
  const partir = () => {
    minuterie = undefined;
    arreter = lancer({ avancer, echouer });
  };
  /** The wait has grown with the cut: what a waiter took meanwhile must not go through the rest of it. */
  const surRetourReseau = () => {
    attente = ATTENTE_MIN;
    if (minuterie) relancer(attente);
  };
  addEventListener("online", surRetourReseau);
  partir();
  return () => {
    arretee = true;
    removeEventListener("online", surRetourReseau);
    clearTimeout(minuterie);
    arreter();
  };
}
