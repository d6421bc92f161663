import { obtenirJetonPoste, oublierJetonPoste } from "./appelServeur";

const INTERVALLE = 2_000;
/** Below it, the clock was only adjusted. */
const SAUT = 5_000;
const ATTENTE_APRES_ECHEC = 30_000;

/**
 * Asks the server for the time again when the device's clock was set, or the device woke up. An old PC that starts in
 * 2015 and is put right by the network would otherwise date its sales years ahead until its token ends.
 */
export function suivreHorloge(): () => void {
  const ecart = () => Date.now() - performance.now();
  let connu = ecart();
  let pasAvant = 0;
  const minuterie = setInterval(() => {
    const actuel = ecart();
    if (Math.abs(actuel - connu) < SAUT || performance.now() < pasAvant) return;
    pasAvant = performance.now() + ATTENTE_APRES_ECHEC;
    oublierJetonPoste();
    obtenirJetonPoste().then(
      () => {
        connu = actuel;
        pasAvant = 0;
      },
      () => {},
    );
  }, INTERVALLE);
  return () => clearInterval(minuterie);
}
