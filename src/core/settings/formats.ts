import { localeCourante, texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "./devises";
import { dateLongue } from "./fuseaux";
import { espacesInsecables, formaterMontantDevise, formaterNombreDevise } from "./montants";
import { formaterPourcentage } from "./nombres";
import { deviseEtablissement } from "./reglagesEtablissement";
import type { changementDe } from "./valeursDatees";

/** Every amount is a whole number of the currency's minor units. */
export const formaterMontant = (montant: number): string =>
  formaterMontantDevise(montant, deviseEtablissement());

export function formaterMontantSansSymbole(montant: number): string {
  const devise = deviseEtablissement();
  return formaterNombreDevise(
    Math.round(montant) / facteurDevise(devise),
    devise.decimales,
    localeCourante(),
  );
}

export const formaterEntier = (nombre: number): string =>
  formaterNombreDevise(Math.round(nombre), 0, localeCourante());

/** "1 200 étiquettes" */
export const compterEntiers = (n: number, singulier: string, pluriel: string): string =>
  traduirePluriel(n, singulier, pluriel, { n: formaterEntier(n) });

/** For spreadsheets: a number, or a text with the decimal separator that the language's spreadsheets expect. */
export function montantPourExport(montant: number, devise: Devise = deviseEtablissement()): number | string {
  const entier = Math.round(montant);
  return devise.decimales === 0
    ? entier
    : texteDecimal((entier / facteurDevise(devise)).toFixed(devise.decimales));
}

/** The currency inside a sentence: "francs CFA" in French, its code elsewhere. */
export function nomDevise(): string {
  const { lettres, code } = deviseEtablissement();
  return (localeCourante().startsWith("fr") && lettres?.unite[1]) || code;
}

/** Suffix of money fields. */
export function symboleDevise(): string {
  const { code, symbole } = deviseEtablissement();
  return code === "XAF" || code === "XOF" ? "F CFA" : symbole;
}

/**
 * A text as it shows: no amount breaks over two lines, and none of the signs before which French puts a space begins a
 * line.
 */
export const sansCoupure = (texte: string): string =>
  texte.replace(/(?<=\d) (?=\d{3}\b|\p{Lu}|\p{Sc})| (?=[:;!?»%])|(?<=«) /gu, "\u00a0");

/** An amount inside a sentence on the screen, never broken over two lines. */
export const montantDansPhrase = (montant: number): string => espacesInsecables(formaterMontant(montant));

const avecSigne = (montant: number): string =>
  `${montant < 0 ? "−" : "+"} ${formaterMontant(Math.abs(montant))}`;

/** "+ 500 F" or "− 500 F", never broken over two lines. */
export const montantSigne = (montant: number): string => espacesInsecables(avecSigne(montant));

/** A variance: signed, except when there is none. */
export const formaterEcart = (montant: number): string =>
  montant === 0 ? formaterMontant(0) : avecSigne(montant);

export { formaterPourcentage };

/** Ends the help of a setting: from which day on it holds, and what did before. */
export function texteDepuis(
  changement: ReturnType<typeof changementDe>,
  ecrire: (valeur: number) => string = formaterPourcentage,
): string {
  if (!changement) return "";
  const { le, avant } = changement;
  return ` ${traduire("À partir du {date} ; avant : {valeur}.", { date: dateLongue(le), valeur: ecrire(avant) })}`;
}

export const pourcentUneDecimale = (nombre: number): string =>
  formaterPourcentage(Math.round(nombre * 10) / 10);
