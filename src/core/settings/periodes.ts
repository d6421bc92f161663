/*
 * Turns a chosen period into its first and last day, and finds the earlier period to compare it
 * with. A named shortcut is worked out again from the business day passed in; only a free choice
 * uses its stored days. Days are handled as `YYYY-MM-DD` text, whose alphabetical order is also
 * that of the calendar.
 */
import { traduire } from "@/core/i18n/traduire";
import { decalerJour, decalerMois, finDeMois, listeJours, lundiSemaine, moisDe, veille } from "./jours";

/** Days `YYYY-MM-DD`, both included. */
export interface Periode {
  du: string;
  au: string;
}

const debutMois = (jour: string) => `${moisDe(jour)}-01`;
const moisEntier = (mois: string): Periode => ({ du: `${mois}-01`, au: finDeMois(mois) });
/**
 * August is (8 − 1) / 3, floored to 2, hence "07": 2027-08-15 gives 2027-07-01.
 */
const trimestre = (jour: string) =>
  `${jour.slice(0, 5)}${["01", "04", "07", "10"][Math.floor((Number(jour.slice(5, 7)) - 1) / 3)]}-01`;
const annee = (jour: string) => Number(jour.slice(0, 4));

/** Usual periods, from today's business day: those under way end today. */
const RACCOURCIS = {
  jour: { libelle: traduire("Aujourd’hui"), jours: (au: string) => ({ du: au, au }) },
  hier: { libelle: traduire("Hier"), jours: (jour: string) => ({ du: veille(jour), au: veille(jour) }) },
  "7": { libelle: traduire("7 jours"), jours: (au: string) => ({ du: decalerJour(au, -6), au }) },
  "30": { libelle: traduire("30 jours"), jours: (au: string) => ({ du: decalerJour(au, -29), au }) },
  semaine: { libelle: traduire("Cette semaine"), jours: (au: string) => ({ du: lundiSemaine(au), au }) },
  semaineDerniere: {
    libelle: traduire("Semaine dernière"),
    jours: (jour: string) => ({ du: decalerJour(lundiSemaine(jour), -7), au: veille(lundiSemaine(jour)) }),
  },
  mois: { libelle: traduire("Ce mois"), jours: (au: string) => ({ du: debutMois(au), au }) },
  moisDernier: {
    libelle: traduire("Mois dernier"),
    jours: (jour: string) => moisEntier(decalerMois(moisDe(jour), -1)),
  },
  trimestre: { libelle: traduire("Ce trimestre"), jours: (au: string) => ({ du: trimestre(au), au }) },
  annee: { libelle: traduire("Cette année"), jours: (au: string) => ({ du: `${annee(au)}-01-01`, au }) },
  anneeDerniere: {
    libelle: traduire("Année dernière"),
    jours: (jour: string) => ({ du: `${annee(jour) - 1}-01-01`, au: `${annee(jour) - 1}-12-31` }),
  },
} as const satisfies Record<string, { libelle: string; jours: (aujourdhui: string) => Periode }>;

/**
 * Taken from the keys of the table, so a new shortcut extends the type by itself. None may be
 * called "libre", which marks a free choice.
 */
export type RaccourciPeriode = keyof typeof RACCOURCIS;

/** What a screen keeps: a period under way moves on with the days. */
export interface PeriodeChoisie extends Periode {
  /**
   * With a shortcut, the inherited `du` and `au` are ignored by joursChoisis.
   */
  raccourci: RaccourciPeriode | "libre";
}

export const libelleRaccourci = (raccourci: RaccourciPeriode): string => RACCOURCIS[raccourci].libelle;

export const periodeRaccourci = (raccourci: RaccourciPeriode, aujourdhui: string): Periode =>
  RACCOURCIS[raccourci].jours(aujourdhui);

/** The days that a choice means today; free ones are put in order. */
export function joursChoisis({ raccourci, du, au }: PeriodeChoisie, aujourdhui: string): Periode {
  if (raccourci !== "libre") return periodeRaccourci(raccourci, aujourdhui);
  return du <= au ? { du, au } : { du: au, au: du };
}

/** What a period is compared with: the whole one before it, or as many days. */
export function periodePrecedente(raccourci: PeriodeChoisie["raccourci"], { du, au }: Periode): Periode {
  // The day before the period starts closes the earlier one in each case; for months, it also
  // tells which month to take.
  const fin = veille(du);
  switch (raccourci) {
    case "semaine":
      return { du: decalerJour(du, -7), au: fin };
    case "mois":
    case "moisDernier":
      // 1 to 10 March 2027 gives 28 February, hence the whole of February, not its first ten days.
      return moisEntier(moisDe(fin));
    case "trimestre":
      return { du: `${decalerMois(moisDe(du), -3)}-01`, au: fin };
    case "annee":
    case "anneeDerniere":
      return { du: `${fin.slice(0, 4)}-01-01`, au: fin };
    default:
      // Seven days from the 10th to the 16th are compared with the 3rd to the 9th. Last week comes
      // here too, and gets the week before it.
      return { du: decalerJour(du, -listeJours(du, au).length), au: fin };
  }
}
