import { obtenirJetonPoste, oublierJetonPoste } from "./appelServeur";
import { ecartHorloges, noterHeure, SAUT_HORLOGE } from "./horloge";

const INTERVALLE = 2_000;
const ATTENTE_APRES_ECHEC = 30_000;
const PERIODE_NOTE = 60_000;

/**
 * Asks the server for the time again when the device's clock was set, or the device woke up. An old PC that starts in
 * 2015 and is put right by the network would otherwise date its sales years ahead until its token ends.
 */
export function suivreHorloge(): () => void {
  let connu = ecartHorloges();
  let pasAvant = 0;
  const minuterie = setInterval(() => {
    const actuel = ecartHorloges();
    if (Math.abs(actuel - connu) < SAUT_HORLOGE || performance.now() < pasAvant) return;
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
  const notes = setInterval(noterHeure, PERIODE_NOTE);
  return () => {
    clearInterval(minuterie);
    clearInterval(notes);
  };
}
