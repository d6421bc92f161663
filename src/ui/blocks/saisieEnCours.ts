import { createContext, use, useEffect } from "react";

/** Tells whether something typed would be lost, or is being written: closing no longer holds that back. */
export type SaisieEnCours = () => boolean | "ecrite";

interface FenetreAutour {
  /** Id of the element that holds its title. */
  idTitre: string;
  /** Asks this before the window closes; `abandonner` forgets what was typed, once somebody agreed. */
  suivre: (saisie: SaisieEnCours, abandonner?: () => void) => () => void;
  /** Does what leaves the window: closes it, or goes back in it. */
  quitter: (suite: () => void) => void;
}

/** Of the window around a form. */
export const ContexteSaisie = createContext<FenetreAutour | undefined>(undefined);

/** Keeps what is typed in the window around the caller from being lost without a question. */
export function useSaisieEnCours(saisie: SaisieEnCours, abandonner?: () => void): void {
  const fenetre = use(ContexteSaisie);
  useEffect(() => fenetre?.suivre(saisie, abandonner), [fenetre, saisie, abandonner]);
}
