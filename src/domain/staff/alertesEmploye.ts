/*
 * Works out what a manager should look at, from contract dates, a missing `cnps`, birthdays and
 * departures that were not clocked. `alertesEmploye` compares one record with a given day;
 * `pointsASurveiller` runs it over the employees passed in, then appends birthdays and the missing
 * departures of the month so far. Nothing is stored: the caller supplies the day, the time and the
 * time zone.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import {
  decalerJour,
  joursEcoules,
  listeJours,
  moisDe,
  moisEcoules,
  type Periode,
  plusMois,
} from "@/core/settings/jours";
import type { EmployeCourant } from "./donneesPersonnel";
import { employeActif } from "./employes";
import { heuresTravaillees, periodesPresence } from "./presences";

/** `jours`: until the date in question, below 0 once it has passed. */
export type AlerteEmploye =
  | { nature: "essai" | "cdd"; jours: number }
  | { nature: "cnps" }
  | { nature: "anniversaire"; jours: number; annees: number };

/**
 * How many days ahead an alert begins, the last one included: a trial that ends in 15 days is
 * told, one that ends in 16 is not.
 */
const JOURS_ESSAI = 15;
const JOURS_CDD = 30;
const JOURS_ANNIVERSAIRE = 7;

/** What a manager has to see to on somebody's record. */
export function alertesEmploye(
  fiche: Pick<EmployeCourant, "contrat" | "sortie" | "cnps">,
  jour: Jour,
): AlerteEmploye[] {
  if (!employeActif(fiche, jour)) return [];
  const { type, debut, fin, essaiFin } = fiche.contrat;
  const alertes: AlerteEmploye[] = [];
  // Without a trial, -1 falls outside the range tested below, just as a trial already over does.
  const essai = essaiFin ? joursEcoules(jour, essaiFin) : -1;
  if (essai >= 0 && essai <= JOURS_ESSAI) alertes.push({ nature: "essai", jours: essai });
  // Infinity keeps out a contract without an end. There is no lower bound, so a fixed term that
  // has run out stays listed, with `jours` below 0.
  const cdd = type === "cdd" && fin ? joursEcoules(jour, fin) : Number.POSITIVE_INFINITY;
  if (cdd <= JOURS_CDD) alertes.push({ nature: "cdd", jours: cdd });
  if ((type === "cdi" || type === "cdd") && !fiche.cnps?.trim()) alertes.push({ nature: "cnps" });
  // Counting from seven days ahead includes the year about to be completed. For a start on
  // 2020-06-10 seen on 2026-06-05, it counts up to 06-12: 72 months, so 6 years, with 5 days to
  // go. On 06-11 the difference is -1 and nothing is told.
  const annees = Math.floor(moisEcoules(debut, decalerJour(jour, JOURS_ANNIVERSAIRE)) / 12);
  const jours = annees >= 1 ? joursEcoules(jour, plusMois(debut, annees * 12)) : -1;
  if (jours >= 0) alertes.push({ nature: "anniversaire", jours, annees });
  return alertes;
}

export interface PointASurveiller {
  employe: EmployeCourant;
  alerte:
    | AlerteEmploye
    | { nature: "naissance"; jour: Jour; jours: number }
    | { nature: "departs"; nombre: number };
}

/** Everything that a manager has to see to, contracts first. `employes`: those under contract. */
export function pointsASurveiller(
  donnees: Pick<Collections, "pointages" | "plannings">,
  employes: readonly EmployeCourant[],
  { jour, maintenant, fuseau }: { jour: Jour; maintenant: string; fuseau: string },
): PointASurveiller[] {
  const semaine = listeJours(jour, decalerJour(jour, JOURS_ANNIVERSAIRE));
  const depuis: Periode = { du: `${moisDe(jour)}-01`, au: jour };
  return [
    ...employes.flatMap((employe) => alertesEmploye(employe, jour).map((alerte) => ({ employe, alerte }))),
    ...employes.flatMap((employe) => {
      // Month and day alone are compared. No match gives -1, and `semaine[-1]` is undefined, so no
      // point is made.
      const jours = semaine.findIndex((un) => un.slice(5) === employe.naissance?.slice(5));
      const fete = semaine[jours];
      return fete ? [{ employe, alerte: { nature: "naissance", jour: fete, jours } as const }] : [];
    }),
    ...employes.flatMap((employe) => {
      const periodes = periodesPresence(donnees, employe.id, depuis, fuseau);
      const nombre = heuresTravaillees(periodes, maintenant).departsManquants.length;
      return nombre ? [{ employe, alerte: { nature: "departs", nombre } as const }] : [];
    }),
  ];
}
