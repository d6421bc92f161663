/*
 * Holds the currencies an establishment can use and turns a chosen code into the record that its
 * amounts are written with. Amounts are whole numbers of minor units while notes and coins are
 * listed in major units, so `decimales` is what links the two. `resoudreDevise` picks a row by its
 * code or builds a bare one, then lays the owner's format over it. `facteurDevise` and
 * `billetsEtPieces` work from that result, so a changed number of decimals also changes which
 * coins can be counted. The accounting plans at the end stand apart and are chosen by country.
 */
import type { FormatDevise } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import type { Pays } from "./pays";

export interface Devise {
  code: string;
  nom: string;
  symbole: string;
  position: "avant" | "apres";
  /** Digits of the sub-unit: an amount counts units of 10 to the minus `decimales`. */
  decimales: number;
  /** French words of the unit and sub-unit, singular and plural. */
  lettres?: { unite: [string, string]; centime?: [string, string] };
  /** Notes and coins in major units, largest first. */
  billets: readonly number[];
  /**
   * Parts of the unit are fractions: 0.25 is 25 minor units when `decimales` is 2. A value may
   * also be among the notes, as 500 is for the CFA francs, and the list may be empty.
   */
  pieces: readonly number[];
}

/**
 * What the two CFA francs share. Their coins stay out because they differ: XOF also has 250 and
 * 200. With no decimals, an amount of 12500 is 12,500 francs.
 */
const FRANC_CFA: Pick<Devise, "symbole" | "position" | "decimales" | "lettres" | "billets"> = {
  symbole: "F",
  position: "apres",
  decimales: 0,
  lettres: { unite: ["franc CFA", "francs CFA"] },
  billets: [10000, 5000, 2000, 1000, 500],
};

/**
 * Has its own name because it is both the first row of `DEVISES` and what `resoudreDevise` falls
 * back on; the two must remain the same record.
 */
const XAF: Devise = {
  code: "XAF",
  nom: traduire("Franc CFA BEAC (XAF)"),
  ...FRANC_CFA,
  pieces: [500, 100, 50, 25, 10, 5],
};

/** The first row is the currency of an establishment that chose none. */
export const DEVISES: readonly Devise[] = [
  XAF,
  {
    code: "XOF",
    nom: traduire("Franc CFA BCEAO (XOF)"),
    ...FRANC_CFA,
    pieces: [500, 250, 200, 100, 50, 25, 10, 5],
  },
  {
    code: "AOA",
    nom: traduire("Kwanza (AOA)"),
    symbole: "Kz",
    position: "apres",
    decimales: 2,
    lettres: { unite: ["kwanza", "kwanzas"], centime: ["cêntimo", "cêntimos"] },
    billets: [5000, 2000, 1000, 500, 200],
    pieces: [200, 100, 50, 20, 10, 5, 1],
  },
  {
    code: "MZN",
    nom: traduire("Metical (MZN)"),
    symbole: "MT",
    position: "apres",
    decimales: 2,
    lettres: { unite: ["metical", "meticais"], centime: ["centavo", "centavos"] },
    billets: [1000, 500, 200, 100, 50, 20],
    pieces: [10, 5, 2, 1, 0.5, 0.1],
  },
  {
    code: "EUR",
    nom: traduire("Euro (EUR)"),
    symbole: "€",
    position: "apres",
    decimales: 2,
    lettres: { unite: ["euro", "euros"], centime: ["centime", "centimes"] },
    billets: [500, 200, 100, 50, 20, 10, 5],
    pieces: [2, 1, 0.5, 0.2, 0.1, 0.05, 0.02, 0.01],
  },
  {
    code: "USD",
    nom: traduire("Dollar américain (USD)"),
    symbole: "$",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["dollar", "dollars"], centime: ["cent", "cents"] },
    billets: [100, 50, 20, 10, 5, 2, 1],
    pieces: [1, 0.5, 0.25, 0.1, 0.05, 0.01],
  },
  {
    code: "AED",
    nom: traduire("Dirham des Émirats (AED)"),
    symbole: "AED",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["dirham", "dirhams"], centime: ["fils", "fils"] },
    billets: [1000, 500, 200, 100, 50, 20, 10, 5],
    pieces: [1, 0.5, 0.25],
  },
  {
    code: "SAR",
    nom: traduire("Riyal saoudien (SAR)"),
    symbole: "SAR",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["riyal", "riyals"], centime: ["halala", "halalas"] },
    billets: [500, 200, 100, 50, 10, 5],
    pieces: [2, 1, 0.5, 0.25, 0.1, 0.05],
  },
  {
    code: "GBP",
    nom: traduire("Livre sterling (GBP)"),
    symbole: "£",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["livre", "livres"], centime: ["penny", "pence"] },
    billets: [50, 20, 10, 5],
    pieces: [2, 1, 0.5, 0.2, 0.1, 0.05, 0.02, 0.01],
  },
  {
    code: "CHF",
    nom: traduire("Franc suisse (CHF)"),
    symbole: "CHF",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["franc suisse", "francs suisses"], centime: ["centime", "centimes"] },
    billets: [1000, 200, 100, 50, 20, 10],
    pieces: [5, 2, 1, 0.5, 0.2, 0.1, 0.05],
  },
  {
    code: "CAD",
    nom: traduire("Dollar canadien (CAD)"),
    symbole: "$ CA",
    position: "apres",
    decimales: 2,
    lettres: { unite: ["dollar canadien", "dollars canadiens"], centime: ["cent", "cents"] },
    billets: [100, 50, 20, 10, 5],
    pieces: [2, 1, 0.25, 0.1, 0.05],
  },
  {
    code: "NGN",
    nom: traduire("Naira (NGN)"),
    symbole: "₦",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["naira", "nairas"], centime: ["kobo", "kobos"] },
    billets: [1000, 500, 200, 100, 50, 20, 10, 5],
    pieces: [2, 1],
  },
  {
    code: "GHS",
    nom: traduire("Cedi (GHS)"),
    symbole: "GH₵",
    position: "avant",
    decimales: 2,
    lettres: { unite: ["cedi", "cedis"], centime: ["pesewa", "pesewas"] },
    billets: [200, 100, 50, 20, 10, 5, 2, 1],
    pieces: [2, 1, 0.5, 0.2, 0.1],
  },
  {
    code: "CDF",
    nom: traduire("Franc congolais (CDF)"),
    symbole: "FC",
    position: "apres",
    decimales: 0,
    lettres: { unite: ["franc congolais", "francs congolais"] },
    billets: [20000, 10000, 5000, 1000, 500, 200, 100, 50],
    pieces: [],
  },
  {
    code: "GNF",
    nom: traduire("Franc guinéen (GNF)"),
    symbole: "FG",
    position: "apres",
    decimales: 0,
    lettres: { unite: ["franc guinéen", "francs guinéens"] },
    billets: [20000, 10000, 5000, 2000, 1000, 500],
    pieces: [100, 50, 25],
  },
  {
    code: "MAD",
    nom: traduire("Dirham marocain (MAD)"),
    symbole: "DH",
    position: "apres",
    decimales: 2,
    lettres: { unite: ["dirham", "dirhams"], centime: ["centime", "centimes"] },
    billets: [200, 100, 50, 20],
    pieces: [10, 5, 2, 1, 0.5, 0.2, 0.1],
  },
  {
    code: "TND",
    nom: traduire("Dinar tunisien (TND)"),
    symbole: "DT",
    position: "apres",
    decimales: 3,
    lettres: { unite: ["dinar", "dinars"], centime: ["millime", "millimes"] },
    billets: [50, 20, 10, 5],
    pieces: [5, 2, 1, 0.5, 0.2, 0.1],
  },
];

/**
 * Checks the form only, three capital letters, not that such a currency exists: "JPY" passes,
 * "eur" and "EURO" don't.
 */
export const estCodeDevise = (code: unknown): code is string =>
  typeof code === "string" && /^[A-Z]{3}$/.test(code);

/**
 * Stands in for a well-formed code that has no row. Without `lettres`, sentences name the currency
 * by its code, and with no notes or coins `billetsEtPieces` gives an empty list.
 */
const deviseGenerique = (code: string): Devise => ({
  code,
  nom: code,
  symbole: code,
  position: "avant",
  decimales: 2,
  billets: [],
  pieces: [],
});

/** The record that every amount is written with; a code that is no currency gives the first row, without the owner's changes. */
export function resoudreDevise(code?: string, format?: FormatDevise | null): Devise {
  // The table comes first, so that a listed currency keeps its own symbol, decimals and coins.
  // "JPY" has no row and gets the generic record; "eur" or a missing code gets neither and leaves
  // `base` undefined.
  const base =
    DEVISES.find((devise) => devise.code === code) ??
    (estCodeDevise(code) ? deviseGenerique(code) : undefined);
  if (!base) return XAF;
  if (!format) return base;
  // A copy, since the rows of `DEVISES` are shared by all callers. The symbol is trimmed before it
  // is cut to six characters, and a blank one falls back through `||`. Decimals are checked
  // against a list because 0 is a valid choice that `||` would discard; -1 stands for a missing
  // value, and a 1 or a 4 keeps the currency's own number.
  return {
    ...base,
    symbole: format.symbole?.trim().slice(0, 6) || base.symbole,
    position: format.position ?? base.position,
    decimales: [0, 2, 3].includes(format.decimales ?? -1) ? (format.decimales as number) : base.decimales,
  };
}

/** Minor units per major unit. */
export const facteurDevise = ({ decimales }: Pick<Devise, "decimales">): number => 10 ** decimales;

/**
 * One note or coin of a cash count, in the same unit as amounts, so that value times quantity adds
 * up without conversion.
 */
export interface Coupure {
  /** In minor units. */
  valeur: number;
  /**
   * Tells apart a note and a coin of equal value: XAF gives 500 twice, once as each.
   */
  nature: "billet" | "piece";
}

/** Notes then coins; a coin smaller than the minor unit is left out. */
export function billetsEtPieces(devise: Devise): Coupure[] {
  const facteur = facteurDevise(devise);
  // Scales the values to minor units. `toFixed(6)` removes binary noise before the integer test:
  // 0.29 × 100 gives 28.999999999999996, which would otherwise be dropped instead of counting as
  // 29. For euros 0.05 becomes 5; if the owner sets 0 decimals the factor is 1, and 0.5 is left
  // out as no whole unit. The set drops repeats but keeps the order, largest first.
  const coupures = (valeurs: readonly number[], nature: Coupure["nature"]): Coupure[] =>
    [...new Set(valeurs.map((valeur) => Number((valeur * facteur).toFixed(6))))]
      .filter((valeur) => Number.isInteger(valeur) && valeur >= 1)
      .map((valeur) => ({ valeur, nature }));
  // Repeats are removed within notes and within coins separately, so a value that exists as both
  // stays in both.
  return [...coupures(devise.billets, "billet"), ...coupures(devise.pieces, "piece")];
}

/**
 * `satisfies` checks that the names are texts without widening the keys, so `PlanComptable`
 * follows this table: a new entry here extends the type.
 */
export const PLANS_COMPTABLES = {
  syscohada: traduire("SYSCOHADA révisé"),
  "pgc-ao": "Plano Geral de Contabilidade (Decreto 82/01)",
  "pgc-mz": "PGC-PE (Decreto 70/2009)",
} as const satisfies Record<string, string>;

export type PlanComptable = keyof typeof PLANS_COMPTABLES;

/**
 * A country without a plan of its own gets SYSCOHADA.
 */
export const planComptablePays = (pays: Pick<Pays, "plan">): PlanComptable => pays.plan ?? "syscohada";
