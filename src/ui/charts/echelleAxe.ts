import { localeCourante } from "@/core/i18n/traduire";
import { facteurDevise } from "@/core/settings/devises";
import { espacesSimples } from "@/core/settings/montants";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";

export const COULEUR_LAITON = "#B5872A";

/** Blue, orange, green, amber, pink, dark green, violet, red. */
const paletteGraphiques = [
  "#3987e5",
  "#d95926",
  "#199e70",
  "#c98500",
  "#d55181",
  "#008300",
  "#9085e9",
  "#e66767",
] as const;

export const couleurSerie = (rang: number): string => paletteGraphiques[rang] ?? "#807A8C";

export const couleursModes: Readonly<Record<string, string>> = {
  especes: couleurSerie(0),
  momo: couleurSerie(1),
  carte: couleurSerie(2),
  ardoise: couleurSerie(3),
  virement: couleurSerie(4),
  cheque: couleurSerie(6),
};

/** Step and top of an axis that holds `maximum` in about `graduations` round steps. */
export function echelleAxe(maximum: number, graduations = 4, entiers = false): { pas: number; haut: number } {
  if (maximum <= 0) return { pas: 1, haut: graduations };
  const brut = maximum / graduations;
  const grandeur = 10 ** Math.floor(Math.log10(brut));
  const reste = brut / grandeur;
  const rond = [1, 2, ...(entiers ? [] : [2.5]), 5].find((candidat) => reste <= candidat) ?? 10;
  const pas = entiers ? Math.max(1, rond * grandeur) : rond * grandeur;
  return { pas, haut: Math.ceil(maximum / pas) * pas };
}

/** 0, one step, two steps… up to the top. */
export const graduationsDe = (pas: number, haut: number, bas = 0): number[] =>
  Array.from({ length: Math.round((haut - bas) / pas) + 1 }, (_, rang) => bas + rang * pas);

let formatCompact: { locale: string; format: Intl.NumberFormat } | undefined;

export function nombreCompact(nombre: number): string {
  const locale = localeCourante();
  if (formatCompact?.locale !== locale)
    formatCompact = {
      locale,
      format: new Intl.NumberFormat(locale, { notation: "compact", maximumFractionDigits: 1 }),
    };
  return espacesSimples(formatCompact.format.format(nombre));
}

/** An amount as an axis writes it: in whole units of the currency, where the rest of the application counts in minor ones. */
export const montantCompact = (montant: number): string =>
  nombreCompact(montant / facteurDevise(deviseEtablissement()));

/** One label out of how many is written under a row of points. */
export function pasLibelles(nombre: number): number {
  if (nombre > 14) return 3;
  return nombre > 9 ? 2 : 1;
}
