import { localeCourante, texteDecimal, traduirePluriel } from "@/core/i18n/traduire";
import { espacesSimples } from "./montants";

/** A quantity at or below it is nil: sums of decimals don't come out exact. */
export const TOLERANCE_QUANTITE = 1e-9;

/** Quantities are kept to thousandths, halves upwards. */
export const arrondiQuantite = (quantite: number): number => Math.round(quantite * 1000) / 1000;

let formateur: Intl.NumberFormat | undefined;

/** With the three decimals that quantities are kept to, in the language of the interface. */
export function formaterNombre(nombre: number): string {
  formateur ??= new Intl.NumberFormat(localeCourante(), { maximumFractionDigits: 3 });
  return espacesSimples(formateur.format(nombre));
}

/** "3 articles" */
export const compterArticles = (nombre: number): string =>
  traduirePluriel(nombre, "{n} article", "{n} articles", { n: formaterNombre(nombre) });

export const formaterPourcentage = (taux: number): string =>
  localeCourante().startsWith("en") ? `${taux}%` : `${texteDecimal(taux)} %`;

/** Reads "1 234,5"; null when the text is no number. */
export function lireNombre(texte: string): number | null {
  const propre = texte.replace(/\s/g, "").replace(",", ".");
  const nombre = Number(propre);
  return propre && Number.isFinite(nombre) ? nombre : null;
}

/** A typed quantity or rate, never negative: anything but digits and the separator is passed over. */
export const lireDecimalSaisi = (texte: string): number =>
  Number(texte.replace(",", ".").replace(/[^\d.]/g, "")) || 0;

/** One of the parts, as equal as can be, that add up to an amount. */
export const partEgale = (montant: number, parts: number, rang: number): number =>
  Math.round((montant * (rang + 1)) / parts) - Math.round((montant * rang) / parts);

export const deuxChiffres = (nombre: number) => String(nombre).padStart(2, "0") as `${number}`;

/** Change in whole percent; null when there was nothing to compare with. */
export const variationPourcent = (valeur: number, precedente: number): number | null =>
  precedente > 0 ? Math.round(((valeur - precedente) / precedente) * 100) : null;
