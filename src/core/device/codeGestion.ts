import { ErreurApi } from "./appelServeur";

let demanderCode: (() => Promise<void>) | undefined;
let question: Promise<void> | undefined;

/** Whoever can ask the signed-in person for their code, and open a management session with it, until this is called back. */
export function surCodeRequis(demander: () => Promise<void>): () => void {
  demanderCode = demander;
  return () => {
    if (demanderCode === demander) demanderCode = undefined;
  };
}

/**
 * Runs a management call. When the server first wants the person's code, they are asked for it, once for all that waits,
 * and the call runs a second and last time.
 */
export async function sousCodeGestion<R>(appeler: () => Promise<R>): Promise<R> {
  try {
    return await appeler();
  } catch (erreur) {
    if (!demanderCode || !(erreur instanceof ErreurApi && erreur.code === "session_requise")) throw erreur;
    question ??= demanderCode().finally(() => {
      question = undefined;
    });
    await question;
    return appeler();
  }
}
