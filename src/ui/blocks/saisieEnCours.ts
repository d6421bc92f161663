import { createContext, use, useEffect } from "react";

/** Tells whether something typed would be lost, or is being written: closing no longer holds that back. */
export type SaisieEnCours = () => boolean | "ecrite";

/** What a window asks before it closes by Escape, the Back button or a press beside it; gives what forgets it. */
export const ContexteSaisie = createContext<((saisie: SaisieEnCours) => () => void) | undefined>(undefined);

/** Keeps what is typed in the window around the caller from being lost without a question. */
export function useSaisieEnCours(saisie: SaisieEnCours): void {
  const suivre = use(ContexteSaisie);
  useEffect(() => suivre?.(saisie), [suivre, saisie]);
}
