import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { Pointage } from "@/core/data/documents/personnel";
import { dernierChangement, indexer, memoriserParDocument } from "@/core/data/listes";
import { dateFuseau, jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour, type Periode, veille } from "@/core/settings/jours";
import type { EmployeCourant } from "./donneesPersonnel";
import { employeActif } from "./employes";
import { jourDeService } from "./plannings";

const HEURE_MS = 3_600_000;
/** An arrival older than this no longer waits for its departure. */
const DUREE_MAX_PRESENCE = 16 * HEURE_MS;
/** From this age on, an arrival of another day may have been left without its departure. */
const DUREE_DOUTEUSE = 10 * HEURE_MS;
/** Whoever punches again sooner may only have wondered whether the first time counted. */
const REPETITION = 3 * 60_000;
/** Whoever comes back sooner was on a break. */
const PAUSE_MAX = 3 * HEURE_MS;

/** Without `depart` the person is still there, or left without a punch; without `arrivee` the departure stands alone. */
export interface PeriodePresence {
  /** The day that it counts for: the one that was planned, or after a break the one that the person had begun. */
  jour: Jour;
  arrivee?: string;
  depart?: string;
  /** No punch came after its arrival. */
  ouverte?: boolean;
}

type Pointages = readonly Pointage[];

const dureeMs = (debut: string, fin: string): number => Date.parse(fin) - Date.parse(debut);

/** Oldest first, as the list of the store is. */
const pointagesDe = (pointages: Pointages, employeId: string): Pointages =>
  indexer(pointages, "employeId").get(employeId) ?? [];

/** The last one that was made, whatever the clock of its device said. */
const dernierPointage = memoriserParDocument((siens: Pointages) => dernierChangement(siens));

/** Rank of the first punch from an instant on. */
function rangDepuis(pointages: Pointages, instant: string): number {
  let [bas, haut] = [0, pointages.length];
  while (bas < haut) {
    const milieu = (bas + haut) >> 1;
    if ((pointages[milieu]?.creeLe ?? "") < instant) bas = milieu + 1;
    else haut = milieu;
  }
  return bas;
}

/** A person's periods of these days, in time order. */
export function periodesPresence(
  { pointages, plannings }: Pick<Collections, "pointages" | "plannings">,
  employeId: string,
  { du, au }: Periode,
  fuseau: string,
): PeriodePresence[] {
  const siens = pointagesDe(pointages, employeId);
  const periodes: PeriodePresence[] = [];
  const lendemain = decalerJour(au);
  let journee: { jour: Jour; debut: string; fin?: string } | undefined;
  for (let rang = rangDepuis(siens, decalerJour(du, -2)); rang < siens.length; rang++) {
    const { sens, creeLe } = siens[rang] as Pointage;
    const jour = jourDansFuseau(creeLe, fuseau);
    if (jour > lendemain) break;
    if (sens === "depart") {
      periodes.push({ jour, depart: creeLe });
      continue;
    }
    const enPause =
      journee?.fin &&
      dureeMs(journee.fin, creeLe) < PAUSE_MAX &&
      dureeMs(journee.debut, creeLe) < DUREE_MAX_PRESENCE;
    if (!journee || !enPause)
      journee = { jour: jourDeService(plannings, employeId, dateFuseau(creeLe, fuseau)), debut: creeLe };
    const suivant = siens[rang + 1];
    const ferme = suivant?.sens === "depart" && dureeMs(creeLe, suivant.creeLe) <= DUREE_MAX_PRESENCE;
    journee.fin = ferme ? suivant.creeLe : undefined;
    periodes.push({ jour: journee.jour, arrivee: creeLe, depart: journee.fin, ouverte: !suivant });
    if (ferme) rang++;
  }
  return periodes.filter((periode) => periode.jour >= du && periode.jour <= au);
}

/** Since when the person is there, if they are. */
export function arriveeOuverte(pointages: Pointages, employeId: string, instant: string): string | undefined {
  const dernier = dernierPointage(pointagesDe(pointages, employeId));
  if (dernier?.sens === "arrivee" && dureeMs(dernier.creeLe, instant) <= DUREE_MAX_PRESENCE)
    return dernier.creeLe;
}

/** Whether the clock is for the person. Whoever leaves after their last night has still to clock it. */
export const peutPointer = (
  pointages: Pointages,
  employe: EmployeCourant,
  jour: Jour,
  instant: string,
): boolean =>
  employeActif(employe, jour) ||
  (employeActif(employe, veille(jour)) && !!arriveeOuverte(pointages, employe.id, instant));

/** `doute` is the open arrival about which only the person can tell whether they leave or come back. */
export type SensPointage = { sens: Pointage["sens"]; doute?: undefined } | { doute: string };

/** What the person's next punch is. */
export function sensPointage(
  pointages: Pointages,
  employeId: string,
  instant: string,
  fuseau: string,
): SensPointage {
  const arrivee = arriveeOuverte(pointages, employeId, instant);
  if (!arrivee) return { sens: "arrivee" };
  const duree = dureeMs(arrivee, instant);
  const autreJour = jourDansFuseau(arrivee, fuseau) !== jourDansFuseau(instant, fuseau);
  const douteux = duree < REPETITION || (autreJour && duree > DUREE_DOUTEUSE);
  return douteux ? { doute: arrivee } : { sens: "depart" };
}

/** First arrival and last departure of a person's day. */
export interface PresenceJour {
  arrivee?: string;
  depart?: string;
}

/** Nothing for a day without a punch. */
export const presencesParJour = (periodes: readonly PeriodePresence[]): Map<Jour, PresenceJour> => {
  const jours = new Map<Jour, PresenceJour>();
  for (const { jour, arrivee, depart } of periodes) {
    const connue = jours.get(jour);
    jours.set(jour, { arrivee: connue?.arrivee ?? arrivee, depart: depart ?? connue?.depart });
  }
  return jours;
};

export interface HeuresTravaillees {
  /** Minutes by day. */
  parJour: ReadonlyMap<Jour, number>;
  minutes: number;
  /** Days with an arrival. */
  jours: number;
  /** Arrivals whose departure nobody clocked: they count no time. */
  departsManquants: readonly string[];
}

export function heuresTravaillees(
  periodes: readonly PeriodePresence[],
  maintenant: string,
): HeuresTravaillees {
  const parJour = new Map<Jour, number>();
  const departsManquants: string[] = [];
  let minutes = 0;
  for (const { jour, arrivee, depart, ouverte } of periodes) {
    if (!arrivee) continue;
    const perdue = !depart && dureeMs(arrivee, maintenant) > DUREE_MAX_PRESENCE;
    if (perdue) departsManquants.push(arrivee);
    const fin = depart ?? (ouverte && !perdue ? maintenant : arrivee);
    const siennes = Math.max(0, Math.round(dureeMs(arrivee, fin) / 60_000));
    parJour.set(jour, (parJour.get(jour) ?? 0) + siennes);
    minutes += siennes;
  }
  return { parJour, minutes, jours: parJour.size, departsManquants };
}
