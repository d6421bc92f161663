import { heureMinutes } from "@/core/settings/fuseaux";
import type { Pas } from "./Piste";

const QUART = 15;

/** The quarters of an hour between two times of a day, in minutes since midnight: the steps of a grid, by `HH:MM`. */
export const quartsHeure = (debut: number, fin: number): Pas[] =>
  Array.from({ length: Math.ceil((fin - debut) / QUART) }, (_, i) => {
    const minutes = debut + i * QUART;
    const id = heureMinutes(minutes);
    if (minutes % 60 === 0) return { id, titre: id };
    return { id, trait: minutes % 30 === 0 ? "pointille" : "aucun" };
  });

/** Where a time stands in these steps. */
export const rangQuart = (minutes: number, debut: number): number => (minutes - debut) / QUART;
