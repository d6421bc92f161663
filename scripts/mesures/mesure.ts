import type { BrowserContext } from "playwright-core";

/** One line of the report. */
export interface Figure {
  quoi: string;
  valeur: number;
  unite: string;
  /** The run fails beyond these. */
  auPlus?: number;
  auMoins?: number;
}

/** Default export of a file `*.page.ts`: runs in a page whose store holds the month. */
export type MesurePage = () => Promise<Figure[]>;

interface Terrain {
  /** The built application, on a device paired with the restaurant whose databases hold the month. */
  adresse: string;
  /** The page that `page.ts` runs in. */
  adressePage: string;
  contexte: BrowserContext;
}

/** Default export of a file `*.navigateur.ts`: drives the browser from outside. */
export type MesureNavigateur = (terrain: Terrain) => Promise<Figure[]>;

/** Opens the session of anyone in the month's team. */
export const PIN_MESURES = "270583";

export const mediane = (valeurs: readonly number[]): number =>
  [...valeurs].sort((a, b) => a - b)[Math.floor(valeurs.length / 2)] ?? 0;

/** Until the screen shows what was just drawn. */
export const peinture = () =>
  new Promise<number>((suite) => requestAnimationFrame(() => setTimeout(() => suite(performance.now()))));
