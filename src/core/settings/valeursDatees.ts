/** Settings that count money or time: what happened stays under the values of its day. */

import type { Jour } from "@/core/data/documents/formes";
import { decalerJour, veille } from "./jours";

interface Ancienne {
  jusquau: string;
  le?: Jour;
}

/** The values that hold now; those that held before stand in `avant`, as `anciennes` stores them. */
interface Datee {
  avant?: Ancienne[];
}

/** When a setting is changed. */
export interface MomentReglage {
  aujourdhui: Jour;
  /** The last day that was closed. */
  clos?: string;
  /** Until when the former value held: yesterday, unless this one counts from an instant on. */
  jusquici?: string;
}

const DE_TOUT_TEMPS: Jour = "1970-01-01";

/** From which day on a value holds, and the one before it; nothing for one that always has. */
export function changementDe<C extends string>(
  groupe: Datee & { [K in C]?: number },
  champ: C,
): { le: Jour; avant: number } | undefined {
  const derniere = groupe.avant?.findLast((une) => champ in une) as
    | ({ jusquau: Jour } & { [K in C]: number })
    | undefined;
  if (!derniere || derniere.jusquau === DE_TOUT_TEMPS || derniere[champ] === (groupe[champ] ?? 0))
    return undefined;
  return { le: decalerJour(derniere.jusquau), avant: derniere[champ] };
}

/** The values of a day, or of an instant. */
export function valeurLe<G extends Datee>({ avant = [], ...valeurs }: G, moment: string): Omit<G, "avant"> {
  for (const { jusquau, le, ...anciennes } of [...avant].reverse())
    if (moment.slice(0, jusquau.length) <= jusquau) Object.assign(valeurs, anciennes);
  return valeurs;
}

/**
 * A group with new values, which hold from today on, or from tomorrow once today is closed. The first one that isn't 0 also
 * counts for the days that nobody has closed: whoever enters a rate late has paid it all along. It can be corrected on the
 * day on which it was entered (`le`). Of several changes in one day the last one stays.
 */
export function changerLe<G extends Datee>(
  actuel: G,
  voulu: G,
  champs: readonly (keyof G)[],
  { aujourdhui, clos = DE_TOUT_TEMPS, jusquici = veille(aujourdhui) }: MomentReglage,
): G {
  const avant = [...(actuel.avant ?? [])];
  for (const champ of champs) {
    const rien = typeof (actuel[champ] ?? voulu[champ]) === "string" ? "" : 0;
    const ancien = actuel[champ] ?? rien;
    if (ancien === (voulu[champ] ?? rien)) continue;
    const derniere = avant.findLast((une) => champ in une);
    const premier = derniere ? derniere.le === aujourdhui : !ancien;
    const jusquau = premier || clos > jusquici ? clos : jusquici;
    if (!derniere || derniere.jusquau < jusquau)
      avant.push({ [champ]: ancien, jusquau, ...(premier && { le: aujourdhui }) });
  }
  const { avant: _, ...valeurs } = voulu;
  return { ...valeurs, ...(avant.length && { avant }) } as G;
}
