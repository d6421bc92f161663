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

export interface Terrain {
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

/** Median time of `essais` runs, in ms. */
export async function chronometrer(essais: number, faire: () => unknown): Promise<number> {
  const temps: number[] = [];
  for (let i = 0; i < essais; i++) {
    const debut = performance.now();
    await faire();
    temps.push(performance.now() - debut);
  }
  return mediane(temps);
}
