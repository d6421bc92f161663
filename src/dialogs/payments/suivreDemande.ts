import { type DemandeMomo, lireDemandeMomo } from "./demandeMomo";

const INTERVALLE_MS = 2_500;

interface Suivi {
  /** Whole seconds since the request is followed, and whether the last reading failed. */
  surLecture: (secondes: number, connexionPerdue: boolean) => void;
  /** The customer has paid, or the request has failed: told once. */
  surFin: (demande: DemandeMomo) => void;
}

/** Reads a request until it ends; returns what stops it. Its state at creation counts as the first reading. */
export function suivreDemande(demande: DemandeMomo, { surLecture, surFin }: Suivi): () => void {
  let minuterie: ReturnType<typeof setInterval> | undefined;
  let finie = false;
  const arreter = () => {
    finie = true;
    clearInterval(minuterie);
  };
  const recevoir = (etat: DemandeMomo) => {
    if (finie || etat.statut === "en_attente") return;
    arreter();
    surFin(etat);
  };

  const debut = Date.now();
  let perdue = false;
  const lire = async () => {
    const secondes = Math.round((Date.now() - debut) / 1000);
    surLecture(secondes, perdue);
    const etat = await lireDemandeMomo(demande.id).catch(() => undefined);
    if (finie) return;
    perdue = !etat;
    surLecture(secondes, perdue);
    if (etat) recevoir(etat);
  };
  if (demande.statut === "en_attente") minuterie = setInterval(lire, INTERVALLE_MS);
  else queueMicrotask(() => recevoir(demande));
  return arreter;
}
