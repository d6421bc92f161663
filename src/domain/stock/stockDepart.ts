import { JOUR_MS } from "@/core/settings/jours";
import type { Fait } from "./suiviArticle";

/** Source of a level that no document tells: this device has forgotten older sales. */
export const DEDUIT = "";

/**
 * Tells of what happened to an article, in its order, whether it says what the shelf held before anything was followed: an
 * import, the first count, and what puts them right: a count within a day, or a cost as long as nothing else came in. Later
 * counts tell what was used or lost, all that some houses ever enter.
 */
export function suivreDepart() {
  let [compte, recu] = [false, false];
  let correction = "";
  return ({ type, source, initial, creeLe }: Fait): boolean => {
    const inventaire = type === "inventaire" && source !== DEDUIT;
    const premier = initial || (inventaire && !compte);
    if (premier) correction = new Date(Date.parse(creeLe) + JOUR_MS).toISOString();
    compte ||= inventaire;
    recu ||= type === "entree" && !initial;
    return premier || (inventaire && creeLe < correction) || (type === "cout" && !recu);
  };
}
