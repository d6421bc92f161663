/** What a hand can do: in ms, and in px. */

/** Nobody sees what comes up, and decides to press it, in less. */
export const REACTION = 500;
/** A finger on its way to what has just moved can't be held back in less. */
export const RETENUE = 300;
/** Presses that follow each other faster go on meaning what the first one did. */
export const DOUBLE_APPUI = 400;
/** Whoever comes back to a spot later has looked. */
export const OUBLI = 10_000;
/** A hand that presses one spot again comes down at most this far from it. */
export const ECART_DOIGT = 24;
