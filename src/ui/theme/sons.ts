interface Note {
  frequence: number;
  /** Seconds after the call. */
  debut?: number;
  volume: number;
  /** Seconds until the volume has fallen to `silence`, then until the note stops. */
  chute: number;
  fin: number;
  /** Seconds in which the volume rises from nothing; without it the note starts at full volume. */
  montee?: number;
  silence?: number;
  onde?: OscillatorType;
}

let contexte: AudioContext | undefined;

/** The one audio context of the application, made by the first sound. */
function contexteAudio(): AudioContext {
  contexte ??= new AudioContext();
  // A page that played nothing since the last touch starts asleep.
  if (contexte.state === "suspended") void contexte.resume().catch(() => {});
  return contexte;
}

/** A device without sound, or that refuses to play, stays silent. */
function jouer(notes: readonly Note[]): void {
  try {
    const audio = contexteAudio();
    for (const {
      frequence,
      debut = 0,
      volume,
      chute,
      fin,
      montee,
      silence = 0.0001,
      onde = "sine",
    } of notes) {
      const depart = audio.currentTime + debut;
      const oscillateur = audio.createOscillator();
      const gain = audio.createGain();
      oscillateur.type = onde;
      oscillateur.frequency.value = frequence;
      gain.gain.setValueAtTime(montee ? silence : volume, depart);
      if (montee) gain.gain.exponentialRampToValueAtTime(volume, depart + montee);
      gain.gain.exponentialRampToValueAtTime(silence, depart + chute);
      oscillateur.connect(gain).connect(audio.destination);
      oscillateur.start(depart);
      oscillateur.stop(depart + fin);
    }
  } catch {
    // See above.
  }
}

/** Orders and sends that reach a waiter or the till. */
export const carillon = () =>
  jouer([
    { frequence: 880, volume: 0.16, montee: 0.02, chute: 0.45, fin: 0.5 },
    { frequence: 1320, debut: 0.16, volume: 0.16, montee: 0.02, chute: 0.45, fin: 0.5 },
  ]);

/** New tickets at a preparation station. */
export const bipStation = () =>
  jouer([{ frequence: 880, volume: 0.25, silence: 0.001, chute: 0.5, fin: 0.5 }]);

/** Orders and calls that customers send from their table. */
export const bipAppel = () =>
  jouer([
    { frequence: 880, volume: 0.12, chute: 0.3, fin: 0.32 },
    { frequence: 1320, debut: 0.18, volume: 0.12, chute: 0.3, fin: 0.32 },
  ]);

/** Answer to a scanned code, whatever the hardware settings say. */
export const sonLecture = (trouve: boolean) =>
  jouer([
    trouve
      ? { frequence: 1760, volume: 0.12, chute: 0.09, fin: 0.11 }
      : { frequence: 196, onde: "square", volume: 0.05, chute: 0.28, fin: 0.3 },
  ]);
