import { JOUR_MS } from "@/core/settings/jours";
import { TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import type { Fait } from "./suiviArticle";

/** Source of a level that no document tells: this device has forgotten older sales. */
export const DEDUIT = "";

/**
 * Tells of what happened to an article, in its order, whether it says what the shelf held before anything was followed: an
 * import, the first count, and what puts them right: a count within a day, or a cost before anything else. Later counts tell
 * what was used or lost, all that some houses ever enter.
 */
export function suivreDepart() {
  let [compte, autre] = [false, false];
  let correction = "";
  let niveau = 0;
  return ({ type, source, initial, creeLe, quantite, theorique = 0 }: Fait): boolean => {
    const deduit = source === DEDUIT;
    const inventaire = type === "inventaire" && !deduit;
    const premier = initial || (inventaire && !compte);
    if (premier) correction = new Date(Date.parse(creeLe) + JOUR_MS).toISOString();
    const depart = premier || (inventaire && creeLe < correction) || (type === "cout" && !autre);
    // Sales that this device has forgotten show in the level that was there.
    const attendu = deduit ? quantite : theorique;
    const oublie = (deduit || (inventaire && premier)) && Math.abs(attendu - niveau) > TOLERANCE_QUANTITE;
    compte ||= inventaire;
    autre ||= oublie || !(depart || deduit);
    if (type === "inventaire") niveau = quantite;
    else niveau += type === "sortie" ? -quantite : quantite;
    return depart;
  };
}
