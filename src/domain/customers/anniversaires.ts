/*
 * Works on birthdays written "MM-DD", without a year, and turns them into day counts and phrases.
 * The wording functions build on joursAvantAnniversaire and pass its result on, with null for
 * nothing to show.
 */
import type { Jour } from "@/core/data/documents/formes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { enMs, formaterJour, type Instant } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";

/** Whole days to the next birthday, 0 on the day; one of 29 February falls on 1 March in common years. */
export function joursAvantAnniversaire(anniversaire: string, aujourdhui: Jour): number {
  const [annee = 0, mois = 1, jour = 1] = aujourdhui.split("-").map(Number);
  const [moisNe = 1, jourNe = 1] = anniversaire.split("-").map(Number);
  const ceJour = Date.UTC(annee, mois - 1, jour);
  const cetteAnnee = Date.UTC(annee, moisNe - 1, jourNe);
  // On 2024-12-30, "01-02" is already past in 2024, so 2025 is taken and 3 days remain. UTC days
  // all last 24 hours, which keeps the division whole.
  const prochain = cetteAnnee < ceJour ? Date.UTC(annee + 1, moisNe - 1, jourNe) : cetteAnnee;
  return (prochain - ceJour) / JOUR_MS;
}

/** "demain", "dans 3 jours"; null when the birthday is more than a week away. */
export function quandAnniversaire(anniversaire: string | undefined, aujourdhui: Jour): string | null {
  if (!anniversaire) return null;
  const jours = joursAvantAnniversaire(anniversaire, aujourdhui);
  if (jours > 7) return null;
  if (jours === 0) return traduire("aujourd’hui");
  return jours === 1 ? traduire("demain") : traduire("dans {n} jours", { n: jours });
}

export function libelleAnniversaire(anniversaire: string | undefined, aujourdhui: Jour): string | null {
  const quand = quandAnniversaire(anniversaire, aujourdhui);
  return quand && traduire("Anniversaire {quand}", { quand });
}

/**
 * 2000 is a leap year, so "02-29" keeps its own day.
 */
export const formaterAnniversaire = (anniversaire: string): string =>
  formaterJour(`2000-${anniversaire}` as Jour, { day: "numeric", month: "long" });

export function anniversaireValide(anniversaire: string): boolean {
  const lu = /^(\d\d)-(\d\d)$/.exec(anniversaire);
  if (!lu) return false;
  const date = new Date(Date.UTC(2000, Number(lu[1]) - 1, Number(lu[2])));
  // Date.UTC rolls impossible days over: "02-30" reads back as "03-01" and is refused.
  return date.toISOString().slice(5, 10) === anniversaire;
}

export function joursDepuis(instant: Instant, maintenant: Instant): string {
  // Counts spans of 24 hours, not dates: 23 hours ago is still today, even across midnight.
  const jours = Math.floor((enMs(maintenant) - enMs(instant)) / JOUR_MS);
  return jours <= 0 ? traduire("Aujourd'hui") : traduirePluriel(jours, "{n} jour", "{n} jours");
}
