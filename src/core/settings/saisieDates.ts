import { deuxChiffres } from "./nombres";

/** Two digits of a year, up to ten years ahead; the others belong to the century before. */
const anneeEntiere = (annee: string, courante: number): number => {
  if (annee.length === 4) return Number(annee);
  const siecle = courante - (courante % 100);
  const proche = siecle + Number(annee);
  return proche > courante + 10 ? proche - 100 : proche;
};

/**
 * The day `YYYY-MM-DD` that a text means, written as people do: 1/8/27, 01.08.2027, 010827; without a year, of the
 * current one. Nothing when there is no such day.
 */
export function lireJour(texte: string, aujourdhui: string): string | undefined {
  const propre = texte.trim();
  const ecrit =
    /^(?<jour>\d{1,2})[\s/.-]+(?<mois>\d{1,2})(?:[\s/.-]+(?<annee>\d{4}|\d{2}))?[\s/.-]*$/.exec(propre) ??
    /^(?<jour>\d\d)(?<mois>\d\d)(?<annee>\d{4}|\d{2})?$/.exec(propre) ??
    /^(?<annee>\d{4})-(?<mois>\d{1,2})-(?<jour>\d{1,2})$/.exec(propre);
  const { jour, mois, annee = aujourdhui.slice(0, 4) } = ecrit?.groups ?? {};
  if (!jour || !mois) return;
  const lu = `${anneeEntiere(annee, Number(aujourdhui.slice(0, 4)))}-${deuxChiffres(Number(mois))}-${deuxChiffres(Number(jour))}`;
  const instant = Date.parse(`${lu}T00:00:00Z`);
  return Number.isNaN(instant) || new Date(instant).toISOString().slice(0, 10) !== lu ? undefined : lu;
}

/** A day as fields show it, the same in the four languages. */
export const texteJour = (jour: string): string => jour.split("-").reverse().join("/");

/** The time `HH:MM` that a text means: 8, 8h30, 20:15, 2015. */
export function lireHeure(texte: string): string | undefined {
  const [, heures = "", minutes = "0"] =
    /^(\d{1,2})(?:\s*[h:.]?\s*(\d\d)|\s*[h:.])?$/i.exec(texte.trim()) ?? [];
  if (!heures || Number(heures) > 23 || Number(minutes) > 59) return;
  return `${deuxChiffres(Number(heures))}:${deuxChiffres(Number(minutes))}`;
}

/**
 * Puts the separators that a phone's numeric keypad doesn't have: after each pair of digits that ends at the caret, as
 * long as the text grows.
 */
export function completerSeparateurs(texte: string, avant: string, separateur: string): string {
  const paires = separateur === "/" ? /^(\d\d|\d\d\/\d\d)$/ : /^\d\d$/;
  return texte.length > avant.length && paires.test(texte) ? texte + separateur : texte;
}
